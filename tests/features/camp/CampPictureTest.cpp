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
#include "features/role/RoleController.h"
#include "gameserver/Barracks.h"

using enum FacilityType::Value;
using enum FacilityState::Value;
using enum VisitorType::Value;

namespace {
const Shown screens[] = {
	Shown([] {
		CampInvestUI::Screen::showDlg(BarracksInvestment{1}, DATA_CAMP_VISITOR{1, VISITOR_TYPE_MERCHANT, 2});
	}),
	Shown([] {
		CampGambleUI::showDlg(DATA_CAMP_VISITOR{1, VISITOR_TYPE_SOLDIER});
	}),
	Shown([] { CampGrownPanel::showOn(*the<GameMgr>().getGameScene()); }),
};

class CampPictureTest : public Grown<WindowPictureTest> {
protected:
	CampPictureTest() : Grown(45, 500000) {}

	Barracks &barracks() { return barracksOf(player()); }
	void openBarracks()
	{
		CampUI::showDlg();
		ASSERT_TRUE(wait([] { return CampUI::getBuiltInstance(); }));
		tick(1);
	}
	void setUpBarracks(int level, std::vector<DATA_CAMP_FACILITY> facilities)
	{
		barracks().level = level;
		barracks().facilities.clear();
		for(auto &facility : facilities)
			barracks().facilities.push_back({facility, facility.cd ? the<WallClock>().now() + facility.cd : 0, 1});
	}
	std::string addVisitor(VisitorType::Value type, int color = 0)
	{
		::addVisitor(player(), type, color);
		tick(3); // the visitor walks in
		return "visitor" + std::to_string(barracks().visitors.rbegin()->first);
	}
};
}
INSTANTIATE_TEST_SUITE_P(Windows, CampPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));

TEST_P(CampPictureTest, YardWithFacilitiesAndVisitors)
{
	setUpBarracks(5, {{1, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_CD, 432},
					  {2, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_CLEAN_REQUIRED},
					  {3, FACILITY_TYPE_FIELD, CAMP_FACILITY_STATE_NOT_OPENED},
					  {1, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_CD, 220},
					  {2, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_NORMAL},
					  {3, FACILITY_TYPE_STABLE, CAMP_FACILITY_STATE_CLEAN_REQUIRED}});
	barracks().exp = 340;
	for(auto type : {VISITOR_TYPE_OFFICE, VISITOR_TYPE_SOLDIER, VISITOR_TYPE_MERCHANT})
		::addVisitor(player(), type, 2);
	openBarracks();
	savePictureWithWidth("barracks");

	auto &view = *static_cast<ScrollView *>(findVisibleNode("layerMovable"));
	view.setOffset(view.minOffset());
	tick(0.1);
	savePictureWithWidth("barracks_end");
}

TEST_P(CampPictureTest, DialogsOfMerchantManagerAndShop)
{
	openBarracks();
	const int merchant = std::stoi(addVisitor(VISITOR_TYPE_MERCHANT, 2).substr(7));
	CampInvestUI::showDlg({uint8_t(merchant)});
	tick(1);
	savePictureWithWidth("invest");

	CampInvestUI::closeDlg();
	tick(1);
	CampInvestUI::showDlg({uint8_t(merchant), 1, 685, 8000});
	tick(1);
	savePictureWithWidth("invest_running");

	CampInvestUI::closeDlg();
	tick(1);
	CampManagerUI::showDlg();
	tick(1);
	savePictureWithWidth("manager");

	for(int i = 0; i < 10; i++)
		barracks().managerEarnings.push_back(
			{i, VisitorType::Value(1 + i % 6), uint8_t(i % 5), {{RewardType::eCoin, 1000 * (i + 1)}}});
	barracks().managerEarnings.push_back(
		{11, VISITOR_TYPE_RIDER, 3, {{RewardType::eCoin, 700}, {RewardType::eGoods, 3, 88050001}}});
	camp().employ_manager();
	tick(1);
	CampManagerUI::showDlg();
	tick(1);
	savePictureWithWidth("manager_works");

	CampManagerUI::closeDlg();
	tick(1);
	CampBusinessUI::showDlg();
	tick(1);
	savePictureWithWidth("pedlar");

	CampBusinessUI::closeDlg();
	CampUpgradeUI::showDlg();
	tick(1);
	savePictureWithWidth("camp_next");

	CampUpgradeUI::closeDlg();
	tick(1);
	CampAboutUI::showDlg();
	tick(1);
	savePictureWithWidth("camp_help");
}

TEST_P(CampPictureTest, SoldierPlaysDice)
{
	openBarracks();
	tap(addVisitor(VISITOR_TYPE_SOLDIER, 1));
	tick(1);
	savePictureWithWidth("dice");
	tap("btnBig");
	tick(3.4);
	savePictureWithWidth("dice_lie");
}

TEST_P(CampPictureTest, LevelUpOfTheBarracks)
{
	openBarracks();
	barracks().level = 2;
	barracks().exp = 149;
	camp().query_camp_info();
	tick(0.5);
	tap(addVisitor(VISITOR_TYPE_VAGRANT));
	tick(4);
	savePictureWithWidth("camp_grown");
	EXPECT_TRUE(findVisibleNode("ttfRewardVisitorNum"));

	tap(Vec2{300, 300});
	tick(1);
	EXPECT_FALSE(findVisibleNode("ttfRewardVisitorNum"));
}
