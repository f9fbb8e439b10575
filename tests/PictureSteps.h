#pragma once
#include "ScreenState.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "features/team/TeamRoom.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"

// What picture tests do until there is something to see. If it doesn't appear in time, an exception ends the test: an
// ASSERT would only leave the function here, and the test would go on with a screen that isn't there.
template <class Base> class PictureSteps : public Base {
protected:
	using Base::Base;

	template <class Shown, class... Args> void openScreen(Args &&...args)
	{
		Shown::showDlg(std::forward<Args>(args)...);
		waitForScreen<Shown>();
	}
	void openScreen(const std::string &name, const ScreenArg &arg = {})
	{
		the<Screens>().show(name, arg);
		waitForScreen(name);
	}

	// Waits until the screen is built and its opening animation is over.
	template <class Shown> void waitForScreen(double maxSeconds = 10) { waitForScreen(Shown::NAME, maxSeconds); }
	void waitForScreen(const std::string &name, double maxSeconds = 10)
	{
		constexpr double SECONDS_FOR_EFFECTS = 0.5; // some begin when the screen has opened
		const auto isOpen = [&] { return hasOpened(name); };
		waitOrThrow("the screen " + name, isOpen, maxSeconds);
		this->tick(SECONDS_FOR_EFFECTS);
	}

	// What the player has gained is shown in the middle of the screen for a moment, and would cover the picture.
	void waitForMessages()
	{
		constexpr double SECONDS_TO_APPEAR = 0.5;
		this->tick(SECONDS_TO_APPEAR);
		waitOrThrow("the end of all announcements", areAnnouncementsOver);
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
		const auto areBothReady = [&] { return isReady(2) && isReady(3); };
		waitOrThrow("two teammates", areBothReady, 30);
		this->tick(SECONDS_TO_APPEAR);
	}

	// Waits for the start of the fight, and lets the hero fight automatically until somebody has been hit.
	void fightUntilFirstHit()
	{
		const auto hasBegun = [] {
			return !the<Game>().isTown() && the<Scene>().hero() && !the<ScreenLock>().isLocked();
		};
		waitOrThrow("the start of the fight", hasBegun, 30);
		the<Scene>().hero()->AIStart();

		const auto isAnybodyHurt = [] {
			const auto isHurt = [](const Obj *fighter) { return fighter->attr.hp < fighter->attr.hpLim; };
			const auto areAnyHurt = [&](ObjType::Value type) {
				return std::ranges::any_of(the<Scene>().findObjsByType(type), isHurt);
			};
			return areAnyHurt(ObjType::eMainRole) || areAnyHurt(ObjType::eRole) || areAnyHurt(ObjType::eMonster);
		};
		waitOrThrow("the first hit", isAnybodyHurt, 60);
	}

private:
	void waitOrThrow(const std::string &event, const std::function<bool()> &hasHappened, double maxSeconds = 10)
	{
		if(!this->wait(hasHappened, maxSeconds))
			throw std::runtime_error("The test has waited in vain for " + event);
	}
};
