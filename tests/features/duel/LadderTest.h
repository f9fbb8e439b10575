#pragma once
#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/duel/Duel.h"
#include "features/login/LoginEvents.h"
#include "gameserver/Ladders.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

// Fights on a ladder, from its screen and back to it. `function` is the ladder's.
template <class UI, class Result, int function> class LadderTest : public Grown<GameTest> {
protected:
	void open()
	{
		UI::showDlg();
		ASSERT_TRUE(wait([] { return UI::standing(); }));
		tick(0.5);
	}
	virtual void challenge() = 0; // the first of the list
	void fight()
	{
		challenge();
		ASSERT_TRUE(wait([this] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }, 20));
	}
	Duel *duel() { return the<SceneFeatures>().current<Duel>(); }
	MainRole &hero() { return *the<Game>().getMainRole(); }
	Ladder ladder() { return {player(), function}; }

	struct Moment {
		const char *when;
		bool decided; // the opponent has fallen
		std::function<bool()> reached;
	};
	// Whenever his line is cut he stands in town afterwards, and the next fight is like the first.
	void cutLineAt(const std::vector<Moment> &moments)
	{
		for(auto &moment : moments) {
			SCOPED_TRACE(moment.when);
			open();
			if(moment.decided) {
				fight();
				duel()->opponent()->forceDeath();
			} else
				challenge();
			ASSERT_TRUE(wait(moment.reached, 20));
			the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
			backInTown();
			expectClean();
			ladder().calm();
			player().template today<ModeTimes>() = {};
		}
	}
	void expectClean()
	{
		EXPECT_FALSE(duel());
		EXPECT_FALSE(isAlertActive());
		EXPECT_FALSE(the<ScreenLock>().locked());
		EXPECT_FALSE(hero().superBodyOverride || hero().isAIActive());
		EXPECT_EQ(the<MapView>().getMapMode(), MapMode::eNormal);
		tick(0.1);
		the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = {-60, 0}});
		tick(0.2);
		EXPECT_EQ(hero().getState(), ObjState::eWALK) << "he doesn't heed the player's hand";
	}

private:
	// The server places him there, as after every new login.
	void backInTown()
	{
		constexpr int64_t TOWN = 40010001;
		player().push(SCMD12002{.scene = ObjId(TOWN), .self = DATA_SCENE_SELF{480, 120}});
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return UI::standing(); }));
		UI::closeDlg();
		tick(0.5);
	}
};
