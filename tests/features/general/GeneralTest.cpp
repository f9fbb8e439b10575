/*
 * Tests the generals from both ends: what the controller says about possible upgrades, and what
 * the screens show after taps, server messages and events. Tests prepare the player's generals and
 * bag on the server, fetch the data where the controller needs it, and then act. Time passes only
 * through tick and wait, so each request or change needs one of them before its result can be
 * checked. Some tests send the events of the screens themselves, to check one screen without the
 * others.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "engine/Sprite.h"
#include "features/GrownTest.h"
#include "features/expedition/ExpeditionUI.h"
#include "features/general/GeneralDetailUI.h"
#include "features/general/GeneralGoods.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralMaterialNumUI.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "features/general/GeneralUI.h"
#include "features/general/GeneralUpgradeUI.h"
#include "features/pack/GetSpecialShowUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "gameserver/Generals.h"
#include "hud/NoticeEvents.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/brains/Brain.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
const Shown detail([] { GeneralDetailUI::showDlg(*the<GeneralCfg>().get(LIU)); });
const Shown skillInfo([] { GeneralSkillInfoUI::showDlg(*the<SkillCfg>().getSkillLevel(31001, 2)); });
const Shown upgrade([] { GeneralUpgradeUI::showDlg(GeneralInfo{.base_id = YAN, .lv = 3, .star_lv = 1}); });
const Shown material([] { GeneralMaterialNumUI::showDlg(1, DATA_GOODS_BRIEF{.goods_id = BOOK, .num = 7}); });

class GeneralTest : public Grown<GameTest> {
protected:
	static GeneralController &generals() { return the<GeneralController>(); }

	// Hands the arguments to the screen's showDlg and waits until the screen is built. The further
	// half second lets it settle before a test taps on it.
	template <class Screen, class... Args> void open(Args &&...args)
	{
		Screen::showDlg(std::forward<Args>(args)...);
		EXPECT_TRUE(wait([] { return Screen::getBuiltInstance(); }));
		tick(0.5);
	}

	// Several of these screens can be open at once, with buttons of the same name.
	template <class Screen> void tapOnScreen(const char *button)
	{
		// The screen has to be open already, since its instance is used without a check.
		tap(Screen::getBuiltInstance()->node(button));
		tick(0.3);
	}

	// Fetches the server's data.
	void queryGenerals()
	{
		// A test that changes a general on the server calls this before it asks the controller,
		// which answers from the data it fetched last.
		generals().query_info();
		tick(0.2);
	}

	// Makes the bag hold exactly this many of the item.
	void setBagCount(int goods, int num)
	{
		// Only the difference is moved. With 5 in the bag, a wanted 7 puts in 2 and a wanted 0
		// takes out 5; an equal number changes nothing.
		const int oldNum = player().data<Bag>().count(goods);
		if(num > oldNum)
			putIntoBag(player(), goods, num - oldNum);
		else
			takeFromBag(player(), goods, oldNum - num);
		tick(0.2);
	}
};
using GeneralNewcomerTest = NewcomerTest;
}

TEST_F(GeneralNewcomerTest, FirstGoodsArriveAtLevelTen)
{
	// The bag is checked before each portion of experience, so spirits that come at any level
	// passed below 10 fail the test.
	while(player->role.ga.lv < 10) {
		EXPECT_EQ(player->data<Bag>().count(SPIRIT), 0);
		giveRewards(*player, {{RewardType::eExp, 100}});
	}
	EXPECT_GT(player->data<Bag>().count(SPIRIT), 0);
}

TEST_F(GeneralTest, StarsChangeTheirColourEveryFiveLevels)
{
	// Five levels share a colour, and after three colours the first returns: level 6 lights one
	// star in the second colour, level 15 all five in the third, and level 16 one in the first
	// again. Level 0 lights no star, so its colour is never used.
	const struct {
		int starLevel, litStars;
		const char *colour; // in the names of the pictures
	} cases[] = {{0, 0, ""}, {1, 1, "lv"}, {5, 5, "lv"}, {6, 1, "lan"}, {11, 1, "zi"}, {15, 5, "zi"}, {16, 1, "lv"}};
	for(const bool hidesOtherStars : {false, true})
		for(auto &testCase : cases) {
			const auto layout = Layout::load("ui/mingjiang_xing");
			render_general_starlv(*layout->root(), testCase.starLevel, hidesOtherStars);
			for(int i = 1; i <= 5; i++) {
				const auto &star = dynamic_cast<Sprite &>(*layout->root()->findChild(i));
				const bool isLit = i <= testCase.litStars;
				// An unlit star has the same dim frame whether it is shown or hidden;
				// hidesOtherStars only changes its visibility.
				const std::string frame = std::string("common_xingxing") + (isLit ? testCase.colour : "di");
				EXPECT_EQ(star.frame(), the<Frames>().find(frame + ".png")) << testCase.starLevel << " " << i;
				EXPECT_EQ(star.visible(), isLit || !hidesOtherStars) << testCase.starLevel << " " << i;
			}
		}
}

TEST_F(GeneralTest, BadgesShowWhichUpgradesArePossible)
{
	auto &role = the<RoleController>().getRoleInfo();
	const GeneralRow &guan = *the<GeneralCfg>().get(GUAN);
	// One spirit too few for recruiting, to check the limit from below.
	setBagCount(SPIRIT, guan.active_spirit_need - 1);
	EXPECT_FALSE(generals().isGeneralCanUpStar(GUAN));

	setBagCount(SPIRIT, guan.active_spirit_need);
	role.coin = 0;
	EXPECT_TRUE(generals().isGeneralCanUpStar(GUAN)) << "recruiting a general costs no coins";
	// A general who hasn't been recruited can't gain levels.
	EXPECT_FALSE(generals().isGeneralCanUpLv(GUAN));

	giveGeneral(player(), GUAN, 29);
	queryGenerals();
	// Guan starts with one star, so the row for the second one holds the price.
	const GeneralUpstarRow &nextStar = *the<GeneralCfg>().get_base_upstar(2);
	setBagCount(SPIRIT, nextStar.spirit_required);
	// The badge for a star wants more coins than the price, so the exact sum leaves it off and the
	// single coin added below turns it on. The badge for a level is content with the exact 300
	// coins of a book.
	role.coin = nextStar.coin_required;
	EXPECT_FALSE(generals().isGeneralCanUpStar(GUAN));

	role.coin++;
	EXPECT_TRUE(generals().isGeneralCanUpStar(GUAN));

	setBagCount(SCRAP, 0);
	setBagCount(BOOK, 1); // brings 800 experience and costs 300 coins
	const int expOfNextLevel = the<GeneralCfg>().get_base_upgrade(30)->exp_required;
	// Whether a general can be upgraded who lacks this much experience for the next level.
	const auto canUpgrade = [&](int level, int missingExp, int coins) {
		// This is the server's own record, so the experience has to be set before the data is
		// fetched. A call with level 29 and 800 missing leaves Guan exactly one book short of the
		// experience required for level 30.
		auto &info = giveGeneral(player(), GUAN, level);
		info.upgrade_exp = the<GeneralCfg>().get_base_upgrade(level + 1)->exp_required - missingExp;
		queryGenerals();
		role.coin = coins;
		return generals().isGeneralCanUpLv(GUAN);
	};

	EXPECT_TRUE(canUpgrade(29, 800, 300))
		<< "a general can reach the hero's level with this experience: " << expOfNextLevel;
	EXPECT_FALSE(canUpgrade(29, 800, 299));
	// The book would fill the 800 missing for level 31, which is above the hero's 30, so it can't
	// be used.
	EXPECT_FALSE(canUpgrade(30, 800, 300)) << "a general can't exceed the hero's level";
	// With 801 missing, the book leaves Guan one point short of level 31. She stays at 30, and the
	// book is allowed.
	EXPECT_TRUE(canUpgrade(30, 801, 300)) << "a general of the hero's level can still gain experience";

	// The highest level is set up without canUpgrade, because that reads the row of the following
	// level.
	giveGeneral(player(), GUAN, the<GeneralCfg>().get_max_upgrade_lv());
	queryGenerals();
	EXPECT_FALSE(generals().isGeneralCanUpLv(GUAN)) << "the general has the highest level";
}

TEST_F(GeneralTest, BadgeDisappearsAfterTheLastPossibleUpgrade)
{
	// Without scraps and books no level can be gained, so the mark depends on the spirits alone.
	setBagCount(SCRAP, 0);
	setBagCount(BOOK, 0);
	const auto id = giveGeneral(player(), GUAN).id;
	queryGenerals();
	// Enough for the second star, and then half of the third.
	setBagCount(SPIRIT, the<GeneralCfg>().get_base_upstar(2)->spirit_required * 2);
	bool isMarked = false;
	// The mark is only computed anew when the event arrives. The last check therefore also proves
	// that the event is sent again after the upgrade, since nothing else could clear the mark.
	const auto subscription =
		the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [&] { isMarked = generals().isGeneralAnyCanDo(); });
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_TRUE(isMarked);

	generals().general_upstar(id);
	tick(0.2);
	EXPECT_EQ(generals().get_general_info(GUAN)->star_lv, 2);
	EXPECT_FALSE(isMarked);
}

TEST_F(GeneralTest, EmptySuccessReplyShowsNoGeneral)
{
	open<GeneralUI>();
	// The message is left empty, and the player owns no general, so the screen has to keep showing
	// that there is nobody.
	player().push(GeneralStarUpgraded{});
	tick(0.2);
	EXPECT_TRUE(findVisibleNode("nodeNobody"));
}

TEST_F(GeneralTest, OnlyOneGeneralFightsAtATime)
{
	std::string events; // u: updated, r: ready
	// Both subscriptions begin before the screen opens. The expected "ur" thus means one update
	// followed by one ready event, and none from opening the screen or selecting a row.
	const auto updateSubscription = the<Event>().Register(ON_GENERAL_INFO_UPDATE, [&] { events += "u"; });
	const auto readySubscription = the<Event>().Register(ON_GENERAL_GETREADY_SUCCESS, [&] { events += "r"; });
	for(int id : {GUAN, YAN})
		giveGeneral(player(), id);
	open<GeneralUI>();
	EXPECT_EQ(readLabel("ttfGeneralName"), "关山雪");

	tapRow("nodeMyGeneralList", 2);
	EXPECT_EQ(readLabel("ttfGeneralName"), "燕无归");

	tap("btnGetReady");
	tick(0.2);
	EXPECT_EQ(events, "ur");
	// The fighting general moves to the top of the list, and the selection moves along, so Yan is
	// now in row 1 instead of row 2.
	EXPECT_EQ(findList("nodeMyGeneralList").get_item(1)->layout().node<Label>("ttfName").text(), "燕无归");
	EXPECT_EQ(selectedRows("nodeMyGeneralList"), std::vector{1});
	EXPECT_EQ(readLabel("ttfGetReady"), text("general.rest"));
	EXPECT_EQ(generals().get_on_camp_general()->base_id, YAN);

	// Guan has slipped to the second row. Sending her to the fight has to bring Yan back without a
	// separate request.
	tapRow("nodeMyGeneralList", 2);
	tap("btnGetReady");
	tick(0.2);
	EXPECT_EQ(generals().get_general_info(YAN)->fight, 0);
	EXPECT_EQ(generals().get_general_info(GUAN)->fight, 1);

	tick(0.5);
	tap("btnGetReady"); // The general now rests, so the first row is selected.
	tick(0.2);
	EXPECT_EQ(readLabel("ttfGeneralName"), "关山雪");
	EXPECT_FALSE(generals().get_on_camp_general());
}

TEST_F(GeneralTest, GeneralCanBeActivatedAndUpgraded)
{
	// The spirits have to pay for recruiting as well as for the second star. The seven books cost
	// 300 coins each, which makes the 2100 expected below.
	setBagCount(SPIRIT, 50);
	setBagCount(SCRAP, 20);
	setBagCount(BOOK, 7);
	open<GeneralUI>();
	EXPECT_FALSE(findVisibleNode("btnGetReady")) << "the player has no general yet";

	tapOnScreen<GeneralUI>("btnOpenGeneralList");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfGeneralNum"), "0/" + std::to_string(the<GeneralCfg>().get_general_count()));

	tap(*GeneralListUI::getBuiltInstance()->node("nodeGeneralList").find("ttfName")); // the name of the first general
	ASSERT_TRUE(wait([] { return GeneralDetailUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfLv"), "1");
	const auto &detail = *GeneralDetailUI::getBuiltInstance();
	EXPECT_FALSE(detail.node("btnUpgrade").visible());
	EXPECT_EQ(readLabel("ttfUpStar"), text("general.activate"));

	tapOnScreen<GeneralDetailUI>("btnUpStar");
	// Later lines use this general without a check, so the test can't go on if recruiting failed.
	ASSERT_TRUE(generals().get_general_info(GUAN));
	EXPECT_TRUE(detail.node("btnUpgrade").visible());

	tick(0.4);
	tapOnScreen<GeneralDetailUI>("btnUpStar"); // A star costs spirits and coins, so the player has to confirm.
	const GeneralUpstarRow &nextStar = *the<GeneralCfg>().get_base_upstar(2);
	EXPECT_EQ(alertText(), text("general.general_upstar_confirm", nextStar.spirit_required, nextStar.coin_required));

	tapAlertButton("btnOk");
	tick(0.3);
	EXPECT_EQ(generals().get_general_info(GUAN)->star_lv, 2);

	// Read after the second star has been gained, so that only the books can account for the rise
	// in power.
	const int powerBefore = generals().get_general_info(GUAN)->power;
	tapOnScreen<GeneralDetailUI>("btnUpgrade");
	ASSERT_TRUE(wait([] { return GeneralUpgradeUI::getBuiltInstance(); }));
	tick(0.5);
	tapOnScreen<GeneralUpgradeUI>("btnUpgrade");
	EXPECT_EQ(server().countReceived<FeedGeneral>(), 0) << "no request is sent without books";

	tapRow("nodeMaterialList", 2);
	ASSERT_TRUE(wait([] { return GeneralMaterialNumUI::getBuiltInstance(); }));
	tick(0.5);
	tapOnScreen<GeneralMaterialNumUI>("btnConfirm"); // all seven books
	tick(0.5);
	EXPECT_EQ(readLabel("ttfRequiredCoin"), text("general.upgrade_required_coin", 2100));
	EXPECT_FALSE(readLabel("ttfUpLv").empty());

	// The preview must be kept before the tap, because the upgrade empties it. It carries an arrow
	// that the plain level lacks, so the comparison adds one.
	const std::string expectedLevel = readLabel("ttfUpLv");
	tapOnScreen<GeneralUpgradeUI>("btnUpgrade");
	EXPECT_EQ("↑" + readLabel("ttfLv"), expectedLevel);
	EXPECT_EQ(readLabel("ttfUpLv"), "");
	// The books are used up and their row is gone; only the scraps remain.
	EXPECT_EQ(findList("nodeMaterialList").get_total_cell(), 1);
	EXPECT_GT(generals().get_general_info(GUAN)->power, powerBefore);
}

TEST_F(GeneralTest, OpenScreensCountNewItemsAtOnce)
{
	setBagCount(SCRAP, 0);
	setBagCount(BOOK, 0);
	giveGeneral(player(), GUAN);
	open<GeneralUI>();
	setBagCount(SPIRIT, 7);
	// The screen stays open while the spirits arrive, so this number can only be right if the
	// label follows the bag. The part after the slash is the required number, which doesn't matter
	// here.
	EXPECT_EQ(readLabel("ttfSpiritProgress").substr(0, 2), "7/");

	open<GeneralUpgradeUI>(*generals().get_general_info(GUAN));
	// The bag already holds seven spirits, but they don't count as material for levels.
	EXPECT_EQ(findList("nodeMaterialList").get_total_cell(), 0);
	setBagCount(BOOK, 3);
	EXPECT_EQ(findList("nodeMaterialList").get_total_cell(), 1);
}

TEST_F(GeneralTest, AnnouncementOfSpiritsLeadsToTheirGeneral)
{
	constexpr int LAST = 6; // on the second page of the list
	for(int id = GUAN; id <= LAST; id++)
		giveGeneral(player(), id, 10);
	// The generals have to be known before the spirits arrive, since the announcement should lead
	// to one the player owns.
	queryGenerals();
	setBagCount(the<GeneralCfg>().get(LAST)->spirit_id, 99);
	ASSERT_TRUE(wait([] { return GetSpecialShowUI::getBuiltInstance(); }));
	tick(0.5);
	tapOnScreen<GetSpecialShowUI>("ttfBtnName");
	ASSERT_TRUE(wait([] { return GeneralUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfGeneralName"), the<GeneralCfg>().get(LAST)->name);
	// Selecting the general isn't enough: the list also has to turn to the page where the selected
	// row can be seen.
	EXPECT_EQ(findList("nodeMyGeneralList").get_cur_page(), 2);
}

// A sweep in the background may bring spirits while the player looks at his generals.
TEST_F(GeneralTest, ListOfGeneralsCanBeReopenedAfterAnAnnouncement)
{
	open<GeneralUI>();
	open<GeneralListUI>();
	setBagCount(SPIRIT, 99);
	ASSERT_TRUE(wait([] { return GetSpecialShowUI::getBuiltInstance(); }));
	tick(0.5);
	tapOnScreen<GetSpecialShowUI>("ttfBtnName");
	ASSERT_TRUE(wait([] { return GeneralUI::getBuiltInstance(); }));
	tick(0.5);
	tapOnScreen<GeneralUI>("btnOpenGeneralList");
	// The last dialog is the one in front. The list had been opened before the announcement, so it
	// isn't enough that it exists; the button has to bring it above the generals' screen.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), GeneralListUI::getBuiltInstance()->dialog());
}

// The player came to the expedition by a link on the generals' screen, which is still open below.
TEST_F(GeneralTest, ExpeditionButtonBringsTheOpenGeneralsScreenToTheFront)
{
	open<GeneralUI>();
	the<Screens>().show("ExpeditionUI");
	tick(1);
	tapOnScreen<ExpeditionUI>("btnGenerals");
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), GeneralUI::getBuiltInstance()->dialog());
}

TEST_F(GeneralTest, UpgradePreviewShowsTheLevelReachedWithTheSelectedBooks)
{
	const auto expForLevel = [](int level) { return the<GeneralCfg>().get_base_upgrade(level)->exp_required; };
	setBagCount(SCRAP, 300); // 100 experience each
	setBagCount(BOOK, 0);
	// This refers to the server's record, so changes to it reach the screen only after a fetch and
	// an update event.
	auto &general = giveGeneral(player(), GUAN, 10);
	queryGenerals();
	open<GeneralUpgradeUI>(*generals().get_general_info(GUAN));
	// Stands in for the number dialog by sending the event it sends on confirmation. Slot 1 holds
	// the scraps, as there are no books.
	const auto selectScraps = [&](int num) { the<Event>().Trigger(ON_GENERAL_MATERIAL_NUM_CHANGE, 1, num); };
	// Guan lacks 300 for level 11. Three scraps bring exactly 300 and show no new level; the
	// fourth makes 400 and does.
	general.upgrade_exp = expForLevel(11) - 300;
	queryGenerals();
	the<Event>().Trigger(ON_GENERAL_INFO_UPDATE);
	selectScraps(3);
	EXPECT_EQ(readLabel("ttfUpLv"), "") << "the exact amount isn't enough for the next level";

	selectScraps(4);
	EXPECT_EQ(readLabel("ttfUpLv"), "↑11级");
	selectScraps(0);
	EXPECT_EQ(readLabel("ttfRequiredCoin"), text("general.upgrade_required_coin", 0));

	general = giveGeneral(player(), GUAN, 30); // the hero's level, which no general can exceed
	general.upgrade_exp = 40;
	queryGenerals();
	the<Event>().Trigger(ON_GENERAL_INFO_UPDATE);
	selectScraps(1);
	// The 40 experience Guan already has and the 100 of one scrap add up to 140. No price is shown
	// for material that can't be used.
	EXPECT_EQ(readLabel("ttfExpOutOfRange"), text("general.exp_out_of_range", 140));
	EXPECT_EQ(readLabel("ttfRequiredCoin"), "");
}

TEST_F(GeneralTest, AllBooksOfAStackAreSelectedAtFirst)
{
	int selectedSlot = 0, selectedNum = 0;
	const auto subscription = the<Event>().Register(ON_GENERAL_MATERIAL_NUM_CHANGE, [&](int slot, int num) {
		selectedSlot = slot;
		selectedNum = num;
	});
	const DATA_GOODS_BRIEF stack{.goods_id = BOOK, .num = 7};
	open<GeneralMaterialNumUI>(3, stack);
	// The count starts at the full 7 and goes to 6, 5 and back to 6, which is then confirmed.
	for(const char *button : {"btnDec", "btnDec", "btnInc", "btnConfirm"})
		tapOnScreen<GeneralMaterialNumUI>(button);
	EXPECT_EQ(selectedSlot, 3);
	EXPECT_EQ(selectedNum, 6);

	tick(0.5);
	open<GeneralMaterialNumUI>(3, stack);
	tapOnScreen<GeneralMaterialNumUI>("btnClose");
	EXPECT_EQ(selectedSlot, 3);
	EXPECT_EQ(selectedNum, 0) << "closing the dialog deselects the books";
}

TEST_F(GeneralTest, NoRequestIsSentForAGeneralWithAllStars)
{
	const int maxStars = 15;
	// Stops the test if the table ever gets a row for a further star, since this general would
	// then no longer be complete.
	ASSERT_FALSE(the<GeneralCfg>().get_base_upstar(maxStars + 1));

	giveGeneral(player(), GUAN, the<GeneralCfg>().get_max_upgrade_lv(), maxStars);
	queryGenerals();
	open<GeneralDetailUI>(*the<GeneralCfg>().get(GUAN));
	tap("btnUpStar");
	tick(0.2);
	EXPECT_FALSE(isAlertActive());
	EXPECT_EQ(server().countReceived<UpgradeGeneralStar>(), 0);

	GeneralDetailUI::closeDlg();
	tick(0.5);
	open<GeneralUpgradeUI>(*generals().get_general_info(GUAN));
	EXPECT_EQ(readLabel("ttfExpProgress"), "已达顶级");
}

// Every request is made twice: the server refuses the first, and the connection is cut before the second.
TEST_F(GeneralTest, FailedRequestsDoNotLockTheScreen)
{
	giveGeneral(player(), GUAN);
	// Without spirits and coins the server has to refuse the star, though the dialog still lets
	// the player confirm it.
	setBagCount(SPIRIT, 0);
	the<RoleController>().getRoleInfo().coin = 0;
	open<GeneralUI>();
	for(const bool cut : {false, true}) {
		if(cut)
			player().line->disconnect();
		tap("btnUpStar");
		tick(0.2);
		tapAlertButton("btnOk");
		// The first tap succeeds and sends Guan to the fight. After the cut the same button would
		// let her rest, but the request gets no answer, so she is still marked as fighting.
		tap("btnGetReady");
		tick(1);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_EQ(generals().get_general_info(GUAN)->star_lv, 1);
		EXPECT_EQ(generals().get_general_info(GUAN)->fight, 1) << "sending a general to the fight costs nothing";
	}
}

TEST_F(GeneralTest, ActiveGeneralAppearsInTheFirstMapOfALevel)
{
	constexpr int BARRIER = 41000201;
	giveGeneral(player(), YAN, 12, 2).fight = 1;
	sendActiveGeneral(player());
	tick(0.2);
	enterBarrier(BARRIER);
	const auto there = the<Scene>().findObjsByType(ObjType::eAssistNPC);
	ASSERT_EQ(there.size(), 1u);
	// In the level the general is an actor of its own, with three times the life that the
	// general's data states.
	const auto &ally = dynamic_cast<AssistNPC &>(*there[0]);
	const GeneralInfo &info = *generals().get_on_camp_general();
	EXPECT_EQ(ally.attr.hpLim, 3 * info.ba.hp);
	EXPECT_EQ(ally.getName(), "燕无归");
	EXPECT_EQ(ally.getSpecialSkillInfo()->id, 31002);
	EXPECT_EQ(ally.getSpecialSkillInfo()->level, 3);
	// The brain may be missing or idle at first, so both conditions are polled.
	EXPECT_TRUE(wait([&] { return ally.brain && ally.brain->isActive(); }));
}
