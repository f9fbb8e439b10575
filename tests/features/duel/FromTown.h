#pragma once
#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/duel/Duel.h"
#include "features/login/LoginEvents.h"
#include "gameserver/Modes.h"
#include "gameserver/Town.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

// For tests of fights that start from the screen `UI` in town and lead back to it.
template <class UI> class FromTown : public Grown<GameTest> {
protected:
	void openUI()
	{
		if(!UI::getInstance())
			UI::showDlg();
		ASSERT_TRUE(wait([] { return UI::getBuiltInstance(); }));
		tick(0.5);
		tick(weather().latency); // the screen ignores taps right after the server's reply
	}
	virtual void startFight() = 0; // starts a fight from the open screen
	virtual bool isFighting() { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }
	virtual void winFight() = 0;
	virtual void allowNextFight() {} // makes the next fight possible, for example by skipping the cooldown
	void startFightAndWait()
	{
		startFight();
		ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	}
	static Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
	static MainRole &hero() { return *the<Game>().getMainRole(); }

	struct Moment {
		const char *description;
		bool isAfterVictory;
		std::function<bool()> isReached;
	};
	// Disconnects once at each of these moments. The player must be back in town afterwards, and able to fight again.
	void disconnectAtEach(const std::vector<Moment> &moments)
	{
		for(auto &moment : moments) {
			SCOPED_TRACE(moment.description);
			openUI();
			if(moment.isAfterVictory) {
				startFightAndWait();
				winFight();
			} else
				startFight();
			ASSERT_TRUE(wait(moment.isReached, 30));
			the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
			enterScene(player(), TOWN); // as after every new login
			tick(0.1);
			waitForTownAndCloseScreen();
			expectFightCleanedUp();
			allowNextFight();
			player().template dailyData<ModeTimes>() = {};
		}
	}
	void waitForTownAndCloseScreen()
	{
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return UI::getBuiltInstance(); }));
		UI::closeDlg();
		tick(0.5);
	}
	void expectFightCleanedUp()
	{
		EXPECT_FALSE(duel());
		EXPECT_FALSE(isAlertActive());
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_FALSE(hero().superBodyOverride || hero().isAIActive() || hero().side.enemyType);
		EXPECT_EQ(hero().attr.hp, hero().attr.hpLim);
		EXPECT_EQ(the<MapView>().getMapMode(), MapMode::eNormal);
		const auto push = [this](Vec2 stick) {
			tick(0.1);
			the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = stick});
			tick(0.2);
		};
		push({-60, 0});
		EXPECT_EQ(hero().getState(), ObjState::eWALK) << "the joystick moves the hero again";
		push({});
	}
};
