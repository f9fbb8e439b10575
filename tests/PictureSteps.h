#pragma once
#include "ScreenState.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "features/team/TeamRoom.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"

// What picture tests do until there is something to see.
template <class Base> class PictureSteps : public Base {
protected:
	using Base::Base;

	template <class Shown, class... Args> void openScreen(Args &&...args)
	{
		Shown::showDlg(std::forward<Args>(args)...);
		waitForScreen<Shown>();
	}
	// Waits until the screen is built and its opening animation is over.
	template <class Shown> void waitForScreen(double maxSeconds = 10)
	{
		constexpr double SECONDS_FOR_EFFECTS = 0.5; // some begin when the screen has opened
		ASSERT_TRUE(this->wait(hasOpened<Shown>, maxSeconds)) << Shown::NAME;
		this->tick(SECONDS_FOR_EFFECTS);
	}

	// What the player has gained is shown in the middle of the screen for a moment, and would cover the picture.
	void waitForMessages()
	{
		constexpr double SECONDS_TO_APPEAR = 0.5;
		this->tick(SECONDS_TO_APPEAR);
		ASSERT_TRUE(this->wait(areAnnouncementsOver));
	}

	// The text of a label in a list. Rows are counted from 1.
	std::string readRow(const std::string &listParent, int rowNumber, const std::string &labelName)
	{
		return this->findList(listParent).get_item(rowNumber)->layout().template node<Label>(labelName).text();
	}

	// Waits until two other players have joined the player's room and are ready.
	void waitForTeammates(const TeamRoom &room)
	{
		constexpr double SECONDS_TO_APPEAR = 0.5;
		const auto isReady = [&](int slot) { return room.getMember(slot) && room.getMember(slot)->ready; };
		ASSERT_TRUE(this->wait([&] { return isReady(2) && isReady(3); }, 30));
		this->tick(SECONDS_TO_APPEAR);
	}

	// Waits for the start of the fight, and lets the hero fight automatically until somebody has been hit.
	void fightUntilFirstHit()
	{
		const auto hasBegun = [] {
			return !the<Game>().isTown() && the<Scene>().hero() && !the<ScreenLock>().isLocked();
		};
		ASSERT_TRUE(this->wait(hasBegun, 30));
		the<Scene>().hero()->AIStart();

		const auto isAnybodyHurt = [] {
			const auto isHurt = [](const Obj *fighter) { return fighter->attr.hp < fighter->attr.hpLim; };
			const auto areAnyHurt = [&](ObjType::Value type) {
				return std::ranges::any_of(the<Scene>().findObjsByType(type), isHurt);
			};
			return areAnyHurt(ObjType::eMainRole) || areAnyHurt(ObjType::eRole) || areAnyHurt(ObjType::eMonster);
		};
		ASSERT_TRUE(this->wait(isAnybodyHurt, 60));
	}
};
