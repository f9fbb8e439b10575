/*
 * Saves pictures of the town and of screens opened from it, and measures how many draw calls the
 * town needs. One fixture shows a new player's town, the other a grown player with several offers.
 * Screens are awaited and then given time to finish their animations, since a picture taken
 * earlier would show them halfway.
 */
#include "engine/Painter.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "gameserver/Town.h"
#include "hud/NoticeEvents.h"
#include "hud/OpenFunction.h"
#include "scene/Scene.h"
#include "ui/Functions.h"
#include "ui/Screen.h"

namespace {
class TownPictureTest : public GamePictureTest {
protected:
	TownPictureTest() { enterGame(); }

	static size_t countDrawCalls()
	{
		// Draws one more frame into a painter of its own; each batch in it counts as one draw
		// call.
		Painter painter;
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
		return painter.batches().size();
	}
};

// Every function and several offers are open.
class TownScreensPictureTest : public Grown<GamePictureTest> {
protected:
	TownScreensPictureTest() : Grown(42)
	{
		for(const int offer : {TownOffer::SmallRecharge, TownOffer::LimitedTime, TownOffer::OneYuan,
							   TownOffer::TeamDungeonInvite, TownOffer::FirstRecharge})
			the<Functions>().registerCallbacks(offer, {.isOpen = [] { return true; }});
		// The offers were registered after the HUD was built, so these events make it look at them
		// again.
		for(const auto event : {ON_ONE_YUAN_ACTIVITY_STATUS, ON_MAINUI_MISC_INFO_CHANGE})
			the<Event>().Trigger(event);
		tick(0.5);
	}
	void pictureScreen(const char *screen, const char *picture)
	{
		const auto isBuilt = [=] {
			const DialogUI *dialog = the<Screens>().findScreen(screen);
			return dialog && dialog->isBuilt();
		};
		the<Screens>().show(screen);
		// The name in the message tells which screen failed, as tests picture several in a row.
		ASSERT_TRUE(wait(isBuilt)) << screen;
		tick(1); // until the animations of the screen are over
		savePicture(picture);
	}
};
}

TEST_F(TownPictureTest, TownNeedsFewDrawCalls)
{
	constexpr size_t MOST_CALLS = 40;
	tick(2); // until everything is loaded
	EXPECT_LT(countDrawCalls(), MOST_CALLS);
}

TEST_F(TownPictureTest, CrowdedTown)
{
	constexpr int PLAYERS = 50;
	for(int i = 0; i < PLAYERS; i++) {
		// Mixes careers 1 to 3 and genders 1 to 2 in rows of eight heights: player 7 has career 2
		// and gender 2 and stands at (375, 160), while player 8 starts again at y = 90.
		const auto passerby = server().createRole("crowd", "路人" + std::to_string(i), 1 + i % 3, 1 + i % 2);
		enterScene(*passerby, TOWN, 200 + i * 25, 90 + i % 8 * 10);
	}
	tick(3);
	// The count equals the added players, so the hero isn't among these objects.
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), PLAYERS);
	savePicture("town_crowd");
	// Recorded without a limit, unlike the calls of the empty town.
	RecordProperty("calls with 50 players", std::to_string(countDrawCalls()));
}

TEST_F(TownScreensPictureTest, TownAndItsUnfoldedMenu)
{
	EXPECT_TRUE(findVisibleNode("menuItemOneYuanActivity"));
	savePicture("town_hud");

	tap("expanseBtn");
	tick(0.6);
	savePicture("town_ring");
}

TEST_F(TownScreensPictureTest, FunctionGridAndDuels)
{
	pictureScreen("MainUIEntry", "town_functions");
	pictureScreen("CombatEntry", "town_duels");
}

TEST_F(TownScreensPictureTest, SettingsAndSystemInformation)
{
	pictureScreen("SettingUI", "settings");
	tap("btnPush");
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("nodePushListBg"));
	savePicture("settings_push");

	tap("btnCustomerService");
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("nodeCustomerService"));
	savePicture("settings_service");

	pictureScreen("SystemUI", "system_info");
}

TEST_F(TownScreensPictureTest, NewFunction)
{
	const auto &opened = the<OpenFunction>();
	the<OpenFunction>().showOpenFunctionEffect(FunctionIDS::General);
	ASSERT_TRUE(wait([&] { return opened.getNewlyOpenFunctionsNum() == 1; }));
	tick(0.4); // until the banner has unfolded
	savePicture("town_new_function");
}
