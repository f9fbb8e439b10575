/*
 * Saves pictures of the camp's windows in several window sizes and checks a few labels, buttons
 * and lists on the way. The tests first shape the barracks on the server, then open the screen,
 * wait until figures and texts are in place, and save the picture. That order matters, because a
 * screen shows what the client has loaded and not later edits on the server. Some windows skip the
 * server's data and get a visitor or an investment made up by the test.
 */
#include "PictureSteps.h"
#include "Shown.h"
#include "WindowPictureTest.h"
#include "app/GameMgr.h"
#include "engine/ScrollView.h"
#include "features/GrownTest.h"
#include "features/camp/CampAboutUI.h"
#include "features/camp/CampBusinessUI.h"
#include "features/camp/CampController.h"
#include "features/camp/CampGambleUI.h"
#include "features/camp/CampGrownPanel.h"
#include "features/camp/CampInvestUI.h"
#include "features/camp/CampManagerUI.h"
#include "features/camp/CampUI.h"
#include "features/camp/CampUpgradeUI.h"
#include "gameserver/Barracks.h"

using enum FacilityType::Value;
using enum FacilityState::Value;
using enum VisitorType::Value;

namespace {
using GoodQuality::BLUE;

// The first two windows get hand-made visitors, so none has to exist in the barracks; the panel is
// placed on the current scene instead of opening as a dialog.
const Shown screens[] = {
	Shown([] {
		CampInvestUI::Screen::showDlg(BarracksInvestment{1}, DATA_CAMP_VISITOR{1, VISITOR_TYPE_MERCHANT, BLUE});
	}),
	Shown([] {
		CampGambleUI::showDlg(DATA_CAMP_VISITOR{1, VISITOR_TYPE_SOLDIER});
	}),
	Shown([] { CampGrownPanel::showOn(*the<GameMgr>().getGameScene()); }),
};

class CampPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	CampPictureTest() : Grown(45, 500000) {}

	Barracks &barracks() { return barracksOf(player()); }
	// Replaces all facilities on the server. The remaining seconds in cd become a point in time,
	// so 432 turns into now + 432, while 0 stays 0 and means that no work is running.
	void setFacilities(const std::vector<DATA_CAMP_FACILITY> &facilities)
	{
		constexpr uint8_t WORKER_COLOR = 1;
		barracks().facilities.clear();
		for(auto &facility : facilities) {
			const double workEnd = facility.cd ? the<WallClock>().now() + facility.cd : 0;
			barracks().facilities.push_back({facility, workEnd, WORKER_COLOR});
		}
	}

	// Returns the id of the new visitor.
	int letVisitorWalkIn(VisitorType::Value type, int color = 0)
	{
		// A visitor can be tapped only after the figure has arrived in the yard, so the id is
		// returned after this delay.
		constexpr double SECONDS_TO_WALK_IN = 3;
		addVisitor(player(), type, color);
		tick(SECONDS_TO_WALK_IN);
		return barracks().visitors.rbegin()->first;
	}
	void tapVisitor(int id) { tap("visitor" + std::to_string(id)); }
};
}
// Each TEST_P above this suite's name runs once for each size, so the tests find controls by name
// instead of relying on fixed places.
INSTANTIATE_TEST_SUITE_P(Windows, CampPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));

TEST_P(CampPictureTest, YardWithFacilitiesAndVisitors)
{
	barracks().level = 5;
	barracks().exp = 340;
	// The list mixes four states: at work, waiting to be cleaned, locked and free. The fourth
	// value is the remaining time and is given only for facilities at work.
	setFacilities({{1, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_CD, 432},
				   {2, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_CLEAN_REQUIRED},
				   {3, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_NOT_OPENED},
				   {1, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_CD, 220},
				   {2, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_NORMAL},
				   {3, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_CLEAN_REQUIRED}});
	for(const auto type : {VISITOR_TYPE_OFFICE, VISITOR_TYPE_SOLDIER, VISITOR_TYPE_MERCHANT})
		addVisitor(player(), type, BLUE);
	openScreen<CampUI>();
	savePictureWithWidth("barracks");
	// Goes through all visitors of the barracks, not just the three added above, so those who were
	// there from the start need a figure too.
	for(auto &[id, visitor] : barracks().visitors)
		EXPECT_TRUE(findVisibleNode("visitor" + std::to_string(id))) << visitor.info.type;

	// The right end of the yard.
	auto &map = dynamic_cast<ScrollView &>(*findVisibleNode("layerMovable"));
	// Offsets run from 0 at the left end down to a negative minimum, so the minimum shows the
	// right end.
	map.setOffset(map.minOffset());
	tick();
	savePictureWithWidth("barracks_end");
}

TEST_P(CampPictureTest, RulesOfTheBarracks)
{
	openScreen<CampUI>();
	openScreen<CampAboutUI>();
	savePictureWithWidth("camp_help");
}

// ---------------------------------------------------------------- visitors

TEST_P(CampPictureTest, InvestmentInAMerchant)
{
	openScreen<CampUI>();
	// The cast keeps the id only up to 255, which is enough for the few visitors of a test.
	const auto merchant = uint8_t(letVisitorWalkIn(VISITOR_TYPE_MERCHANT, BLUE));
	CampInvestUI::showDlg({.visitor_id = merchant});
	waitForScreen<CampInvestUI>();
	savePictureWithWidth("invest");
	EXPECT_TRUE(findVisibleNode("menuInvest"));
}

TEST_P(CampPictureTest, MerchantWithAnInvestment)
{
	constexpr int DUE_COINS = 8000;
	openScreen<CampUI>();
	const auto merchant = uint8_t(letVisitorWalkIn(VISITOR_TYPE_MERCHANT, BLUE));
	// These values go straight to the window and don't come from the server, so the label has to
	// show exactly the due income given here.
	CampInvestUI::showDlg({.visitor_id = merchant, .has_invest = 1, .remain_time = 685, .due_income = DUE_COINS});
	waitForScreen<CampInvestUI>();
	savePictureWithWidth("invest_running");
	EXPECT_EQ(readLabel("ttfDueIncome"), std::to_string(DUE_COINS));
}

TEST_P(CampPictureTest, DiceAgainstASoldier)
{
	openScreen<CampUI>();
	tapVisitor(letVisitorWalkIn(VISITOR_TYPE_SOLDIER, 1));
	waitForScreen<CampGambleUI>();
	savePictureWithWidth("dice");
	EXPECT_TRUE(isDialogButtonEnabled("btnBig"));

	tap("btnBig");
	// The outcome arrives some time after the bet. Its text is the first child of this node, so
	// waiting for a child is more reliable than a fixed delay.
	ASSERT_TRUE(wait([this] { return !findVisibleNode("nodeTips")->children().empty(); })) << "the outcome is missing";
	tick(0.3); // until the text has grown
	savePictureWithWidth("dice_lie");
}

TEST_P(CampPictureTest, PedlarsShop)
{
	openScreen<CampBusinessUI>();
	savePictureWithWidth("pedlar");
	EXPECT_GT(findList("nodeGoodList").get_total_cell(), 0);
}

// ---------------------------------------------------------------- the manager

TEST_P(CampPictureTest, ManagerWhoCanBeHired)
{
	openScreen<CampManagerUI>();
	savePictureWithWidth("manager");
	EXPECT_TRUE(findVisibleNode("btnEmploy"));
}

TEST_P(CampPictureTest, EarningsOfTheManager)
{
	constexpr int VISITORS = 10, VISITOR_TYPES = 6, COLORS = 5, GOODS = 88050001;
	// Types run from 1 to 6 and start again, colours from 0 to 4: the seventh visitor (i = 6) has
	// type 1, colour 1 and 7000 coins. The entry added after the loop shows a row with two
	// rewards.
	for(int i = 0; i < VISITORS; i++)
		barracks().managerEarnings.push_back({.id = i,
											  .type = VisitorType::Value(1 + i % VISITOR_TYPES),
											  .color = uint8_t(i % COLORS),
											  .rewards = {{RewardType::eCoin, 1000 * (i + 1)}}});
	barracks().managerEarnings.push_back({.id = VISITORS,
										  .type = VISITOR_TYPE_RIDER,
										  .color = 3,
										  .rewards = {{RewardType::eCoin, 700}, {RewardType::eGoods, 3, GOODS}}});
	camp().employ_manager();
	waitForMessages();
	openScreen<CampManagerUI>();
	savePictureWithWidth("manager_works");
	// The size is read after the manager has started, so earnings from visitors served in the
	// meantime are counted too.
	EXPECT_EQ(size_t(findList("nodeDetail").get_total_cell()), barracks().managerEarnings.size());
}

// ---------------------------------------------------------------- levels of the barracks

TEST_P(CampPictureTest, NextLevel)
{
	openScreen<CampUI>();
	openScreen<CampUpgradeUI>();
	savePictureWithWidth("camp_next");
	EXPECT_EQ(readLabel("ttfCurLv"), "Lv 1");
	EXPECT_EQ(readLabel("ttfNextLv"), "Lv 2");
}

TEST_P(CampPictureTest, VisitorWhoBringsTheNextLevel)
{
	barracks().level = 2;
	barracks().exp = 149; // one visitor is missing
	openScreen<CampUI>();
	// The label belongs to the panel, so its presence stands for the open panel, both when waiting
	// for it to appear and to go away.
	const auto isPanelOpen = [this] { return findVisibleNode("ttfRewardVisitorNum") != nullptr; };
	ASSERT_FALSE(isPanelOpen());
	tapVisitor(letVisitorWalkIn(VISITOR_TYPE_VAGRANT));
	ASSERT_TRUE(wait(isPanelOpen));
	waitForMessages();
	savePictureWithWidth("camp_grown");

	// This point lies inside both window sizes.
	tap(Vec2{300, 300});
	EXPECT_TRUE(wait([&] { return !isPanelOpen(); })) << "a tap closes the panel";
}
