#pragma once
#include "TextsIn.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "ui/AlertManager.h"

// A new player without money, whose requests are refused.
class RefusalTest : public NewcomerTest {
protected:
	RefusalTest() { player->role.ga.coin = player->role.ga.gold = 0; }

	// Checks that the player sees this text after the request, in a message or an alert.
	void expectRefusal(const std::function<void()> &sendRequest, const std::string &reason)
	{
		const auto isReasonShown = [&] { return collectTexts(*the<Theatre>().stage()).find(reason) != reason.npos; };
		ASSERT_FALSE(isReasonShown()) << reason;
		sendRequest();
		EXPECT_TRUE(wait(isReasonShown, 2)) << reason;
		hideAlert();
	}
};
