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

// Fights that begin on a screen in town and end there.
template <class UI> class FromTown : public Grown<GameTest> {
protected:
	void open()
	{
		if(!UI::getInstance())
			UI::showDlg();
		ASSERT_TRUE(wait([] { return UI::standing(); }));
		tick(0.5);
		tick(weather().line); // a tap right after an answer doesn't count
	}
	virtual void challenge() = 0; // whoever it is
	virtual bool fights() { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }
	virtual void win() = 0; // a fight that is on
	virtual void rest() {} // until he may fight again
	void fight()
	{
		challenge();
		ASSERT_TRUE(wait([this] { return fights(); }, 30));
	}
	static Duel *duel() { return the<SceneFeatures>().current<Duel>(); }
	static MainRole &hero() { return *the<Game>().getMainRole(); }

	struct Moment {
		const char *when;
		bool won;
		std::function<bool()> reached;
	};
	// Whenever his line is cut he stands in town afterwards, and the next fight is like the first.
	void cutLineAt(const std::vector<Moment> &moments)
	{
		for(auto &moment : moments) {
			SCOPED_TRACE(moment.when);
			open();
			if(moment.won) {
				fight();
				win();
			} else
				challenge();
			ASSERT_TRUE(wait(moment.reached, 30));
			the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
			enterScene(player(), TOWN); // as after every new login
			tick(0.1);
			backInTown();
			expectClean();
			rest();
			player().template today<ModeTimes>() = {};
		}
	}
	void backInTown()
	{
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return UI::standing(); }));
		UI::closeDlg();
		tick(0.5);
	}
	void expectClean()
	{
		EXPECT_FALSE(duel());
		EXPECT_FALSE(isAlertActive());
		EXPECT_FALSE(the<ScreenLock>().locked());
		EXPECT_FALSE(hero().superBodyOverride || hero().isAIActive() || hero().side.enemyType);
		EXPECT_EQ(hero().attr.hp, hero().attr.hpLim);
		EXPECT_EQ(the<MapView>().getMapMode(), MapMode::eNormal);
		const auto push = [this](Vec2 stick) {
			tick(0.1);
			the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = stick});
			tick(0.2);
		};
		push({-60, 0});
		EXPECT_EQ(hero().getState(), ObjState::eWALK) << "he doesn't heed the player's hand";
		push({});
	}
};
