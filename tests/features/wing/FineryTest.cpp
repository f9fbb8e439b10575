/*
 * Checks how client and server together handle wings, titles, lent mounts and the glow of weapons.
 * Some tests feed the client with single messages and watch its events and lists. Others change
 * the player on the server, or use the client's controllers and screens, and compare both sides
 * after the answers have had time to arrive. Several move the clock by days to test time limits,
 * or set a latency to place a second tap before, during or after the reply to the first. Logging
 * in again and restarting the server show what is kept.
 */
#include "gameserver/Finery.h"
#include "app/GameMgr.h"
#include "config/tables/MountCfg.h"
#include "config/tables/TitleCfg.h"
#include "engine/Input.h"
#include "features/GrownTest.h"
#include "features/mount/MountController.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponEvents.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "features/title/TitleController.h"
#include "features/title/TitleUI.h"
#include "features/wing/RemainingTime.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingController.h"
#include "features/wing/WingEvents.h"
#include "features/wing/WingUI.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Navigation.h"

namespace {
using FineryTest = NewcomerTest;
}

TEST_F(FineryTest, WeaponGlowReportsSuccessFailureAndLevelUp)
{
	// Collects the names in the order in which the events arrive, so a wrong order is noticed as
	// well as a missing or additional event.
	std::string events;
	auto &event = the<Event>();
	const Subscription subscriptions[] = {event.Register(SHINING_WEAPON_LEVEL_INFO_UPDATE, [&] { events += "level "; }),
										  event.Register(SHINING_WEAPON_UPSTAR_SUCCESS, [&] { events += "up "; }),
										  event.Register(SHINING_WEAPON_UPSTAR_FAIL, [&] { events += "fail "; })};
	sendToClient(WeaponGlowState{.star_lv = 19});
	// A level begins at every tenth star. From 19 to 20 the level rises too, while from 20 to 21
	// it stays. An unchanged number is a failure, and so is the loss of a star from 21 to 20,
	// which still leaves the same level.
	for(auto [newLevel, expectedEvents] : {std::pair(20, "level up "), {21, "up "}, {21, "fail "}, {20, "fail "}}) {
		events.clear();
		sendToClient(WeaponGlowUpgraded{0, newLevel});
		EXPECT_EQ(events, expectedEvents) << newLevel;
		EXPECT_EQ(the<ShiningWeaponController>().get_star_lv(), newLevel);
	}
}

TEST_F(FineryTest, RemainingTimeCountsDownWhileTheScreenIsOpen)
{
	// From one day on, just the full days are shown: 90000 seconds are 86400 + 3600, and the hour
	// is dropped. Below that it is a clock, as 3661 = 3600 + 60 + 1.
	EXPECT_EQ(formatRemainingTime(90000), "1天");
	EXPECT_EQ(formatRemainingTime(3661), "01:01:01");

	auto &wings = the<WingController>();
	giveWing(*player, 1);
	WingUI::showDlg();
	tick(1);
	const int secondsBefore = wings.getWingRemainTime(1);
	tick(5);
	EXPECT_NEAR(wings.getWingRemainTime(1), secondsBefore - 5, 1);

	WingUI::closeDlg();
	const int secondsAtClose = wings.getWingRemainTime(1);
	tick(3);
	// The client's countdown stands still while the screen is closed.
	EXPECT_EQ(wings.getWingRemainTime(1), secondsAtClose);
}

TEST_F(FineryTest, WingCardsAddTheirDaysAndUnneededOnesAreKept)
{
	constexpr int CROW = 90073201, PHOENIX = 90073202, DAY = 24 * 3600;
	// The cases build on each other. A CROW card lasts three days: two make 6, and the third makes
	// 9. A PHOENIX card gives the wings for ever, so of three used cards one is taken and two
	// stay, and a later attempt takes none.
	constexpr struct {
		int card, usedCards, cardsLeft;
		int days; // that the wings last afterwards, 0 for ever
	} CASES[] = {{CROW, 2, 1, 6}, {CROW, 1, 0, 9}, {PHOENIX, 3, 2, 0}, {PHOENIX, 1, 2, 0}};
	putIntoBag(*player, CROW, 3);
	putIntoBag(*player, PHOENIX, 3);
	for(auto &[card, usedCards, cardsLeft, days] : CASES) {
		// The client looks up the card in its own bag, which must first have followed the
		// server's.
		tick(0.2);
		the<PackController>().use_goods(the<PackController>().get_good_info_by_base_good_id(card)->id, usedCards);
		tick(0.2);
		EXPECT_EQ(player->data<Bag>().count(card), cardsLeft);
		const ItemTimeLimit &wings = player->data<Wings>().owned.at(card == CROW ? 1 : 2);
		// Wings without a time limit have an empty value here, which is compared as 0. The
		// tolerance of 60 seconds allows for the time that passes during the test.
		EXPECT_NEAR(wings ? wings->seconds() : 0, days * DAY, 60);
	}
}

TEST_F(FineryTest, CardDoesNotLimitWingsOfAnOldSave)
{
	player->role.ga.wing_id = 1; // `Wings` has no entry for them
	// A new entry would carry the card's time limit, and wings that were owned without one would
	// expire. The card is therefore refused.
	EXPECT_FALSE(giveWing(*player, 1));
}

TEST_F(FineryTest, WingsCountAsStepsOfStrengthening)
{
	constexpr int PHOENIX = 2, STEPS_FROM_PHOENIX = 3, TROUSERS = 81400101;
	const auto sumEquipmentAttributes = [this] {
		int sum = 0;
		for(auto &attribute : player->data<AttributeGains>().bySource["equip"])
			sum += attribute.value;
		return sum;
	};
	// The yardstick is measured first: trousers strengthened 13 times without wings. Trousers at
	// 10 together with the PHOENIX wings, which count as 3 steps, must reach the same sum.
	wearNewItem(*player, TROUSERS, 10 + STEPS_FROM_PHOENIX);
	const int expectedSum = sumEquipmentAttributes();

	wearNewItem(*player, TROUSERS, 10);
	EXPECT_LT(sumEquipmentAttributes(), expectedSum);
	giveWing(*player, PHOENIX);
	the<WingController>().changeState(PHOENIX);
	tick(0.3);
	EXPECT_EQ(sumEquipmentAttributes(), expectedSum);

	// The login below has to compute the attributes again from the trousers and wings that the
	// role still has.
	setAttributesFrom(*player, "equip", {}); // a role from an older server lacks these attributes
	player->line->disconnect();
	the<GameSocket>().connect();
	tick(1);
	EXPECT_EQ(sumEquipmentAttributes(), expectedSum);
}

TEST_F(FineryTest, WingTrialIsOfferedTakenAndEnded)
{
	auto &wings = the<WingController>();
	int iconUpdates = 0;
	const auto subscription = the<Event>().Register(ON_TRIED_WING_ICON, [&] { iconUpdates++; });
	EXPECT_EQ(wings.getTriedStatus(), TriedStatus::offered);

	player->role.ga.lv = 13;
	tick(0.2);
	EXPECT_TRUE(wings.getOpenWingUIFlag());

	TriedWingUI::showDlg();
	// The flag is cleared as soon as the screen is requested, even before it has been built.
	EXPECT_FALSE(wings.getOpenWingUIFlag());

	ASSERT_TRUE(wait([] { return TriedWingUI::getBuiltInstance(); }));
	TriedWingUI::closeDlg();
	tick(1);
	wings.query_wing_info(); // as the list of wings does when it opens
	tick(0.3);
	EXPECT_TRUE(wings.getOpenWingUIFlag()) << "players who close the offer find it again";

	TriedWingUI::showDlg();
	ASSERT_TRUE(wait([] { return TriedWingUI::getBuiltInstance(); }));
	tick(1);
	tap("btnAction");
	ASSERT_TRUE(wait([&] { return wings.getTriedStatus() == TriedStatus::taken; }));
	EXPECT_EQ(readLabel("ttfAction"), "永久羽翼");

	endWingTrial(*player);
	tick(1);
	EXPECT_EQ(wings.getTriedStatus(), TriedStatus::ended);
	EXPECT_TRUE(findVisibleNode("nodeEnded"));

	// An offer that arrives after the end must not open the trial again. The count of icon updates
	// covers the whole test, so it would also reveal a superfluous one.
	sendToClient(WingTrialOpen{});
	EXPECT_FALSE(wings.getOpenWingUIFlag());
	EXPECT_EQ(iconUpdates, 3);

	TriedWingUI::closeDlg();
	tick(2);
	EXPECT_FALSE(TriedWingUI::getInstance()) << "the end of the trial is announced only once";
}

TEST_F(FineryTest, WingsOfACardOutlastTheTrial)
{
	player->role.ga.lv = 13;
	the<WingController>().add_tried_wing();
	tick(0.5);
	ASSERT_EQ(player->role.ga.wing_id, 1);
	// The card gives the same wings that are on trial. When the trial ends, they must stay on,
	// because the player now owns them as well.
	giveWing(*player, 1);
	endWingTrial(*player);
	EXPECT_TRUE(player->data<Wings>().owned.contains(1));
	EXPECT_EQ(player->role.ga.wing_id, 1);
}

TEST_F(FineryTest, EndOfAWingTrialDuringAFightIsAnnouncedInTown)
{
	player->role.ga.lv = 13;
	the<WingController>().add_tried_wing();
	tick(0.5);
	enterBarrier(41000201);
	endWingTrial(*player);
	tick(2);
	// The announcement must not disturb the fight. It is kept until the hero is back in town.
	EXPECT_FALSE(TriedWingUI::getInstance());
	the<GameMgr>().returnToMainScene();
	EXPECT_TRUE(wait([this] { return TriedWingUI::getBuiltInstance() && findVisibleNode("nodeEnded"); }));
}

TEST_F(FineryTest, GlowUpgradeCostsTheShownPrice)
{
	giveRewards(*player, {{RewardType::eGold, 1000}});
	const int goldBefore = player->role.ga.gold;
	ShiningWeaponUI::showDlg();
	ASSERT_TRUE(wait([] { return ShiningWeaponUI::getBuiltInstance(); }));
	tick(1);
	EXPECT_EQ(readLabel("ttfPrices"), "砂3、符10元宝");

	// Protection and purchase are switched on before the upgrade is requested. The test puts
	// neither sand nor charms into the bag, so both are bought.
	for(const char *button : {"btnProtection", "btnAutoBuy", "btnUpstar"})
		tap(button);
	tick(0.3);
	// The label names 3 for the sand and 10 for the charm, so 13 gold must be gone.
	EXPECT_EQ(goldBefore - player->role.ga.gold, 3 + 10);
}

TEST_F(FineryTest, DoubleTapNeitherRemovesTheWingsNorPaysTwice)
{
	giveWing(*player, 1);
	giveRewards(*player, {{RewardType::eGold, 1000}});
	const int goldBefore = player->role.ga.gold;
	// No time passes between the two rounds, so the second requests go out before any reply to the
	// first. changeState also takes off worn wings, which is what a second request carried out
	// would do.
	for(int taps = 0; taps < 2; taps++) {
		the<WingController>().changeState(1);
		the<MountController>().train_mount_with_gold(1);
	}

	tick(0.5);
	EXPECT_EQ(player->role.ga.wing_id, 1);
	EXPECT_EQ(goldBefore - player->role.ga.gold, the<MountCfg>().getLucky(MOUNT_FODDER)->currency_value);
}

TEST_F(FineryTest, RepeatedTapOnASlowConnectionDoesNotRemoveTheWings)
{
	giveWing(*player, 1);
	WingUI::showDlg();
	tick(1);
	setLatency(0.4);
	tap("ttfAction");
	ASSERT_TRUE(wait([] { return the<WingController>().getCurWing() == 1; }));
	// The reply has just arrived, and the button now means taking the wings off. A tap so soon
	// after it was still meant for the first action and must be ignored.
	tick(0.1);
	tap("ttfAction");
	tick(2);
	EXPECT_EQ(player->role.ga.wing_id, 1);

	// After two more seconds the tap counts as a new decision, and the wings do come off.
	tap("ttfAction");
	tick(2);
	EXPECT_EQ(player->role.ga.wing_id, 0);
}

TEST_F(FineryTest, WingsCanBeChangedInQuickSuccession)
{
	giveWing(*player, 1);
	giveWing(*player, 2);
	WingUI::showDlg();
	tick(1);
	setLatency(0.05);
	// The wings differ from one round to the next, so the button puts them on in each round. The
	// protection against repeated taps must not swallow these, though they follow each other
	// within 0.45 seconds.
	for(int wing : {1, 2, 1, 2}) {
		tap(findList("nodeList").get_item(wing)->localToWorld({0, 0}));
		tick(0.15);
		tap("ttfAction");
		tick(0.3);
		EXPECT_EQ(player->role.ga.wing_id, wing);
	}
}

TEST_F(FineryTest, TouchHeldDuringTheReplyDoesNotRemoveTheWings)
{
	giveWing(*player, 1);
	WingUI::showDlg();
	tick(1);
	setLatency(0.3);
	const Node &button = *findVisibleNode("ttfAction");
	// The middle of the button is computed once in world coordinates, as the same point is touched
	// twice.
	const Vec2 buttonPosition = button.localToWorld({button.size().width / 2, button.size().height / 2});
	tap(buttonPosition);
	tick(0.5);
	// The finger goes down while the button still means putting the wings on, and is lifted when
	// it already means taking them off. Such a touch must have no effect.
	the<Input>().touchBegan(1, buttonPosition);
	ASSERT_TRUE(wait([] { return the<WingController>().getCurWing() == 1; }));
	the<Input>().touchEnded(1, buttonPosition);
	tick(1.5);
	EXPECT_EQ(player->role.ga.wing_id, 1);
}

TEST_F(FineryTest, WingsTitlesAndMountsSurviveAServerRestart)
{
	constexpr int LENT_MOUNT = 42000805, DAY = 86400;
	giveWing(*player, 2);
	giveTitle(*player, 2);
	lendMount(*player, LENT_MOUNT, 3 * DAY);
	the<MountController>().change_mount(42000803);
	tick(0.5);
	player->line->disconnect();
	const auto newServer = restartServer(server());
	// The day passes while the player is away and still counts: of the three days lent, two
	// remain.
	the<WallClock>().advance(DAY);
	the<GameSocket>().connect();
	tick(2);
	// `player` belongs to the old server, so the restored role is looked up anew.
	const auto restoredPlayer = newServer->findPlayerByName("灯影");
	EXPECT_TRUE(restoredPlayer->data<Wings>().owned.contains(2));
	EXPECT_TRUE(restoredPlayer->data<Titles>().owned.contains(2));
	EXPECT_TRUE(the<MountController>().isRidingMount(42000803))
		<< "the hero is still on the mount after the server restart";
	const auto &lentMounts = the<MountController>().getMountInfo().timing_mounts;
	ASSERT_EQ(lentMounts.size(), 1u);
	EXPECT_NEAR(lentMounts[0].remain_time, 2 * DAY, 60);
}

TEST_F(FineryTest, ExpiredMountAndTitleAreTakenOff)
{
	constexpr int LENT_MOUNT = 42000805, TITLE = 3, TWO_DAYS = 2 * 86400;
	lendMount(*player, LENT_MOUNT, 60);
	giveTitle(*player, TITLE);
	the<MountController>().change_mount(LENT_MOUNT);
	the<TitleController>().wearTitle(TITLE);
	tick(0.5);
	const MainRole &hero = *the<Game>().getMainRole();
	// Title and mount must be in use at this point. Otherwise the checks at the end would pass
	// without anything having been taken off.
	ASSERT_EQ(player->role.ga.title_id, TITLE);

	ASSERT_TRUE(wait([&] { return hero.riding.mount(); }));
	the<WallClock>().advance(TWO_DAYS);
	tick(0.5);
	EXPECT_FALSE(hero.riding.mount());
	EXPECT_FALSE(the<MountController>().ownsMount(LENT_MOUNT)) << "the expired mount is no longer owned";
	EXPECT_EQ(the<RoleController>().get_title_id(), 0);
}

TEST_F(FineryTest, NewTitleReplacesTheOldOne)
{
	auto &titles = the<TitleController>();
	int badgeUpdates = 0;
	const auto subscription = the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [&] { badgeUpdates++; });
	sendToClient(NewTitleCount{5});
	// The same count a second time is no news, so the badge is updated once.
	sendToClient(NewTitleCount{5});
	EXPECT_EQ(badgeUpdates, 1);

	sendToClient(TitleList{1, {{1, TitleState::WEARING}, {2, TitleState::HAD, 0, {}, 1}, {3, TitleState::NOT_HAVE}}});
	// Choosing title 2 moves the worn state over from title 1 and also clears the mark of a new
	// title, which was set to 1 in the list.
	sendToClient(TitleChosen{0, 2});
	EXPECT_EQ(titles.getTitleInfoById(1)->state, TitleState::HAD);
	EXPECT_EQ(titles.getTitleInfoById(2)->state, TitleState::WEARING);
	EXPECT_EQ(titles.getTitleInfoById(2)->new_flag, 0);

	sendToClient(TitleList{1, {{1, TitleState::WEARING}}});
	EXPECT_EQ(titles.getTitleInfos().size(), 1u) << "a new list replaces all earlier titles";
}

TEST_F(FineryTest, TitleUnknownToTheClientIsNotListed)
{
	TitleUI::showDlg();
	tick(1);
	// The unknown title comes first on purpose: it must neither take a row nor be selected. Title
	// 1 is then the first row, and as it is already worn, there is no button to wear it.
	sendToClient(TitleList{1, {{99, TitleState::HAD}, {1, TitleState::WEARING}, {2, TitleState::HAD}}});
	EXPECT_EQ(findList("nodeList").get_total_cell(), 2);
	EXPECT_EQ(readLabel("ttfCondition"), the<TitleCfg>().get(1)->desc) << "the first known title is selected";
	EXPECT_FALSE(findVisibleNode("btnWear"));
}

TEST_F(FineryTest, LinksOpenTheScreensOfMountsWingsTitlesAndGlows)
{
	giveRewards(*player, {{RewardType::eExp, 900000}});
	tick(1);
	for(auto [function, screen] : {std::pair(FunctionIDS::Mount, "ZuoqiUI"),
								   {FunctionIDS::Wing, "WingUI"},
								   {FunctionIDS::Title, "TitleUI"},
								   {FunctionIDS::ShiningWeapon, "ShiningWeaponUI"}}) {
		goToFunction(function);
		EXPECT_TRUE(wait([&] {
			// A screen can be found before it has been built, so both its presence and its state
			// are checked.
			const DialogUI *current = the<Screens>().findScreen(screen);
			return current && current->isBuilt();
		})) << screen;
	}
}
