/*
 * Drives the game with simulated gamepad buttons and checks how the highlight, the open screen and
 * the game's data respond. The base fixture sends each button as a press and a release, and finds
 * a target by trying directions until the target gains a highlight frame as an extra child. Most
 * tests open a screen, wait until it is built and past the moment in which it ignores the gamepad,
 * then move the highlight and press A. Derived fixtures begin with the tip of an item or with an
 * alert that counts its answers.
 */
#include "PhoneRecorder.h"
#include "config/GameCfg.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/main/MainUIEntry.h"
#include "features/pack/PackController.h"
#include "features/recharge/PurchaseUI.h"
#include "features/story/StoryMgr.h"
#include "gameserver/SacredWeapons.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "net/messages/pt_45.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/TipsManager.h"
#include <random>

// The direction buttons move a highlight from button to button, and A taps the highlighted one.
class GamepadTest : public NewcomerTest {
protected:
	GamepadTest() { setLatency(0); } // replies must arrive at once, since the highlight only moves on complete screens

	// Press and release fall into separate ticks, so the game sees the button held for one tick
	// and then let go. Each call moves game time on by two ticks.
	void press(const char *padButton)
	{
		the<Input>().padDown(padButton);
		tick();
		the<Input>().padUp(padButton);
		tick();
	}
	// Presses the direction buttons until this node is highlighted.
	void moveHighlightTo(const Node &node)
	{
		constexpr int MAX_STEPS = 12; // in one direction
		const size_t childCount = node.children().size();
		// The children are counted on entry, so the node must not be highlighted yet at that time;
		// otherwise the frame would already be part of the count.
		const auto isHighlighted = [&] { return node.children().size() > childCount; }; // the frame is a child
		// The condition is checked before each press, so the search stops on the target, after at
		// most 5 * 12 = 60 presses. Right comes a second time so that the row reached by up, left
		// and down is also searched to its other end.
		for(const char *direction : {"right", "up", "left", "down", "right"})
			for(int step = 0; step < MAX_STEPS && !isHighlighted(); step++)
				press(direction);
		// A failed assertion leaves only this helper; tapWithGamepad() still presses A afterwards,
		// but the test counts as failed.
		ASSERT_TRUE(isHighlighted()) << node.name;
	}
	void tapWithGamepad(const Node &node)
	{
		moveHighlightTo(node);
		press("buttonA");
	}

	void openScreen(const char *name)
	{
		the<Screens>().show(name);
		waitForScreen(name);
	}
	// Waits until the screen reacts to the gamepad.
	void waitForScreen(const char *name)
	{
		const auto isBuilt = [=] {
			const DialogUI *screen = the<Screens>().findScreen(name);
			return screen && screen->isBuilt();
		};
		ASSERT_TRUE(wait(isBuilt)) << name;
		tick(SECONDS_UNTIL_READY);
	}
	static constexpr double SECONDS_UNTIL_READY = 1; // a new screen or alert ignores the gamepad for a moment
};

// ---------------------------------------------------------------- in town

// On a phone, the native layer reports the gamepad's buttons, not the window.
TEST_F(GamepadTest, HeroWalksOnAPhone)
{
	const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
	Runtime::current()->provide<NativeLayer>(phone);

	// The first 0.2 seconds let the new button state take effect. Only the following 0.3 seconds
	// are measured, so movement left over from the previous call doesn't count.
	const auto walkedDistance = [&](const char *pressedButtons) {
		phone->returnValues["get_gamepad_state"] = pressedButtons;
		tick(0.2);
		const float startX = the<Game>().getMainRole()->position().x;
		tick(0.3);
		return the<Game>().getMainRole()->position().x - startX;
	};
	EXPECT_GT(walkedDistance("'right;'"), 0);
	// This comes after the walk to the right, so it also shows that the hero stops once no button
	// is reported.
	EXPECT_EQ(walkedDistance("''"), 0);
}

TEST_F(GamepadTest, ButtonXSelectsTheIconsOfTheTown)
{
	press("buttonX");
	tapWithGamepad(the<Huds>().get<MainUI>()->node("btnFunctions"));
	EXPECT_TRUE(wait([] { return MainUIEntry::getBuiltInstance(); }));
}

// ---------------------------------------------------------------- on screens

TEST_F(GamepadTest, SettingsOpenFromTheGridOfFunctions)
{
	openScreen("MainUIEntry");
	auto &entries = findList("nodeList_1");
	// The list numbers its items from 1, so the total number of cells is also the index of the
	// last item.
	const ListItem &lastEntry = *entries.get_item(entries.get_total_cell());
	tapWithGamepad(*lastEntry.children()[0]->children()[0]);
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("SettingUI"); }));
}

TEST_F(GamepadTest, DirectionButtonsMoveAHighlightedSlider)
{
	openScreen("SettingUI");
	auto &music = dynamic_cast<Slider &>(*findVisibleNode("nodeMusic"));
	moveHighlightTo(music);
	// Read only after the highlight has arrived, because the search itself presses "right" and the
	// comparison must cover just the one press below.
	const float oldVolume = music.value();
	press("right");
	EXPECT_GT(music.value(), oldVolume);
}

TEST_F(GamepadTest, HighlightMovesToTheNextPageOfAList)
{
	openScreen("MailUI");
	ListView &mails = findList("nodeList");
	ASSERT_GT(mails.get_total_page(), 1);
	const int rowsPerPage = mails.m_parameters().repeat_y;

	// With 4 rows per page, for example, four presses lead from mail 1 to mail 5, the first one of
	// the second page. Button A then selects it, and 5 > 4 holds.
	moveHighlightTo(*mails.get_item(1));
	for(int row = 0; row < rowsPerPage; row++)
		press("down");
	tick(0.5); // until the page has turned
	press("buttonA");
	EXPECT_GT(mails.get_selectedIndex(), rowsPerPage);
}

TEST_F(GamepadTest, EliteLevelCanBeSelected)
{
	constexpr int ROW = 3;
	openScreen("EliteDungeonUI");
	ListView &barriers = findList("nodeBarrierList");
	// If this row were selected from the start, the last check would pass without any tap.
	ASSERT_NE(barriers.get_selectedIndex(), ROW);
	tapWithGamepad(*barriers.get_item(ROW));
	EXPECT_EQ(barriers.get_selectedIndex(), ROW);
}

// The weapon's card and its materials can be tapped, but they aren't menu items.
TEST_F(GamepadTest, SacredWeaponAndItsMaterialsCanBeSelected)
{
	constexpr int BELL = 30901;
	activateSacredWeapon(*player, BELL);
	openScreen("SacredWeaponUI");
	auto &weapons = dynamic_cast<ScrollView &>(*findVisibleNode("nodeWeapons")->children()[0]);
	tapWithGamepad(*weapons.container().findChild(BELL));
	waitForScreen("SacredWeaponUpgradeUI");

	tapWithGamepad(*findVisibleNode("missing"));
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("SacredWeaponComposeUI"); }));
}

// The yard is wider than the screen.
TEST_F(GamepadTest, HighlightReachesEveryFarmFieldInTheBarracks)
{
	constexpr size_t FIELDS = 6;
	constexpr int MAX_STEPS = 300;
	openScreen("CampUI");
	std::set<const Node *> reachedFields;
	// Looks two levels down: a field holds its button as a MenuItem, and the button holds the
	// highlight. A button without the highlight must have no children for this to work.
	const auto hasHighlightedButton = [](const Node &field) {
		return std::ranges::any_of(field.children(), [](Node *child) {
			return dynamic_cast<MenuItem *>(child) && !child->children().empty(); // the highlight is a child
		});
	};

	std::mt19937 random; // the steps are random, but the same in each run
	// The random walk needs no knowledge of how the fields are arranged. It ends as soon as all
	// six have been seen; the set counts a field once, however often the highlight returns to it.
	for(int step = 0; step < MAX_STEPS && reachedFields.size() < FIELDS; step++) {
		press(std::array{"up", "down", "left", "right"}[random() % 4]);
		for(Node *field : findVisibleNode("nodeFacilities")->findChild(FacilityType::FACILITY_TYPE_FIELD)->children())
			if(hasHighlightedButton(*field))
				reachedFields.insert(field);
	}
	EXPECT_EQ(reachedFields.size(), FIELDS);
}

// On the first visit, a guide covers the bun-eating game.
TEST_F(GamepadTest, TutorialOfTheEatingGameCanBeSkipped)
{
	openScreen("EatingGameUI");
	ASSERT_TRUE(findVisibleNode("btnSkip"));
	tapWithGamepad(*findVisibleNode("btnSkip"));
	EXPECT_FALSE(findVisibleNode("btnSkip"));
}

// ---------------------------------------------------------------- above a screen: tips, alerts and tutorials

// The tip of an item in the bag.
class GamepadTipTest : public GamepadTest {
protected:
	// Leaves the tip open for the tests. The bag is emptied first so that the cakes are its item
	// 1, and the pack data is requested before the screen opens.
	GamepadTipTest()
	{
		player->data<Bag>().goods.clear();
		putIntoBag(*player, CAKE, CAKES);
		the<PackController>().requestPackData();
		openScreen("CharacterUI");

		auto &bag = dynamic_cast<ListView &>(*findVisibleNode("nodePackCell")->children()[0]);
		tapWithGamepad(*bag.get_item(1));
		tick(SECONDS_UNTIL_READY);
	}
	static Node *tip() { return the<TipsManager>().currentPanel(); }

	static constexpr int CAKE = 85100402, CAKES = 2;
};

TEST_F(GamepadTipTest, ButtonBClosesTheTipOfAnItem)
{
	// Without this check, the test would also pass if no tip had ever opened.
	ASSERT_TRUE(tip());
	press("buttonB");
	EXPECT_FALSE(tip());
	EXPECT_TRUE(the<Screens>().findScreen("CharacterUI"));
}

TEST_F(GamepadTipTest, ItemCanBeUsedFromItsTip)
{
	ASSERT_TRUE(tip());
	tapWithGamepad(*tip()->find("goodsTips.use"));
	EXPECT_TRUE(wait([this] { return player->data<Bag>().count(CAKE) == CAKES - 1; }));
}

// The same button is pressed twice: the first press may close only the alert, the second one the
// screen.
TEST_F(GamepadTest, BackButtonClosesAnAlertBeforeTheScreenBehindIt)
{
	openScreen("MailUI");
	showAlert(AlertOKCancel{.content = "?"});
	tick(SECONDS_UNTIL_READY);
	press("buttonBack");
	EXPECT_TRUE(wait([] { return !currentAlert(); }, 1));
	ASSERT_TRUE(the<Screens>().findScreen("MailUI"));

	tick(SECONDS_UNTIL_READY);
	press("buttonBack");
	EXPECT_TRUE(wait([] { return !the<Screens>().findScreen("MailUI"); }, 1));
}

TEST_F(GamepadTest, BackButtonClosesAScreenWithOnlyAConfirmButton)
{
	RechargeSuc::showDlg(GoldRecharged{.gold = 300});
	ASSERT_TRUE(wait([] { return RechargeSuc::getBuiltInstance(); }));
	tick(SECONDS_UNTIL_READY);
	press("buttonBack");
	EXPECT_TRUE(wait([] { return !RechargeSuc::getInstance(); }, 1));
}

class GamepadAlertTest : public GamepadTest {
protected:
	void showCountingAlert()
	{
		showAlert(AlertOK{.content = "?", .okCallback = [this] { answerCount++; }});
	}
	// A is pressed after a step to the left and again after a step to the right, so it doesn't
	// matter where the highlight starts. A result of 1 also shows that the second A doesn't answer
	// the alert again.
	void pressManyButtons()
	{
		for(const char *button : {"left", "buttonA", "right", "buttonA"})
			press(button);
	}
	int answerCount = 0;
};

TEST_F(GamepadAlertTest, NewAlertIgnoresTheGamepadForAMoment)
{
	showCountingAlert();
	pressManyButtons();
	EXPECT_EQ(answerCount, 0);

	tick(SECONDS_UNTIL_READY);
	pressManyButtons();
	EXPECT_EQ(answerCount, 1);
}

TEST_F(GamepadAlertTest, AlertCanBeAnsweredWhileTheGameIsPaused)
{
	the<GameSpeed>().pause(); // as the parkour game does when it asks something
	showCountingAlert();
	// The alert's waiting time has to pass even though the game's speed is paused, or the buttons
	// below would still be ignored.
	tick(SECONDS_UNTIL_READY);
	pressManyButtons();
	EXPECT_EQ(answerCount, 1);
}

TEST_F(GamepadTest, ButtonATapsWhereATutorialPoints)
{
	the<GameCfg>().tutorial = true;
	const auto &guides = the<GuideManager>();
	the<GuideManager>().showGuide(GuideId::GUIDE_GUARD_BARRIER);
	// Button A taps inside the guide's highlighted area, so the test waits until that area has a
	// width. No direction button is needed.
	ASSERT_TRUE(wait([&] { return guides.isCurGuideForce() && guides.getHighlightedArea().width > 0; }));
	tick(SECONDS_UNTIL_READY);

	press("buttonA");
	EXPECT_TRUE(wait([] { return MainUIEntry::getBuiltInstance(); }));
}

TEST_F(GamepadTest, ButtonAContinuesAStory)
{
	constexpr int BARRIER_WITH_STORY = 41000201, FIRST_MAP = 1, MOST_LINES = 60;
	const auto &stories = the<StoryMgr>();
	the<DungeonController>().enterDungeon(BARRIER_WITH_STORY, FIRST_MAP);
	for(int frame = 0; frame < 600 && !stories.isPlayingStory(); frame++)
		tick(); // `wait` would skip the story
	ASSERT_TRUE(stories.isPlayingStory());

	// The limit of 60 ends the loop even if A has no effect; the check below then fails because
	// the story is still playing.
	for(int line = 0; line < MOST_LINES && stories.isPlayingStory(); line++) {
		tick(0.5);
		press("buttonA");
	}
	EXPECT_FALSE(stories.isPlayingStory());
}
