#include "AlertHand.h"
#include "app/GameMgr.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "features/GrownTest.h"
#include "features/demon/DemonUI.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/pack/GetSpecialShowUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredGoods.h"
#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponSelectSkillUI.h"
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "features/task/TaskController.h"
#include "features/tower/TowerController.h"
#include "features/wing/TriedWingUI.h"
#include "gameserver/Demons.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Town.h"
#include "hud/OpenFunction.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_28.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/TownArrival.h"
#include "scene/actors/MainRole.h"
#include "ui/Navigation.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {

class SacredScreensTest : public Grown<GameTest> {
protected:
	SacredScreensTest()
	{
		for(int spirit : {89020001, 89020002})
			get(spirit, 99);
		for(int weapon : {BELL, PESTLE})
			its().up_star(weapon), tick(0.3);
		settle(); // closes the dialogs that announce new spirits and weapons
	}
	void tapIcon(const char *name)
	{
		const Node *icon = seen(name);
		ASSERT_TRUE(icon) << name;
		tap(*icon);
		tick(0.5);
	}
	void get(int goods, int num) { putIntoBag(player(), goods, num), tick(0.2); }
	static int held(int goods) { return the<PackController>().get_good_num_by_base_good_id(goods); }
	static SacredWeaponController &its() { return the<SacredWeaponController>(); }
	template <class Screen> Screen *comes()
	{
		EXPECT_TRUE(wait([] { return Screen::getBuiltInstance(); })) << Screen::NAME;
		tick(0.5);
		return Screen::getBuiltInstance();
	}
	void leaveASlotForItsMaterial()
	{
		SacredWeaponUpgradeUI::showDlg(BELL);
		comes<SacredWeaponUpgradeUI>();
		tapIcon("missing");
		its().save_return_info();
		enterBarrier(41000201);
	}
};
}

// The server may send the list of all weapons before or after the reply to the upgrade.
TEST_F(SacredScreensTest, AwakeningAndStarUpgradesAreDistinguished)
{
	for(const bool stateFirst : {true, false}) {
		std::string heard;
		const auto woken =
			the<Event>().Register(ON_SACRED_WEAPON_ACTIVATED_SUCCESS, [&](auto &) { heard += "woken "; });
		const auto raised = the<Event>().Register(ON_SACRED_WEAPON_UPSTAR_SUCCESS, [&](auto &now, auto &before) {
			heard += std::to_string(before.star) + ">" + std::to_string(now.star) + " ";
		});
		player().push(SCMD15050{});
		player().push(SCMD15050{});
		for(int star = 0; star < 3; star++) {
			const DATA_SACRED_WEAPON bell{.base_id = BELL, .star = star};
			if(stateFirst)
				player().push(SCMD15050{{bell}});
			player().push(SCMD15051{0, bell});
			if(!stateFirst)
				player().push(SCMD15050{{bell}});
		}
		player().push(SCMD15051{.ret = 2, .weapon = {.base_id = BELL, .star = 9}});
		tick(0.2);
		EXPECT_EQ(heard, "woken 0>1 1>2 ") << stateFirst;
		EXPECT_EQ(its().get_sacred_weapon_info(BELL)->star, 2) << "a refused upgrade changes nothing";
	}
}

// The draw sent the new list of weapons, and the client doesn't ask for it again.
TEST_F(SacredScreensTest, WeaponAwokenByADrawCanBeUpgradedAtOnce)
{
	get(MIRROR_SPIRIT, 99);
	SacredWeaponUI::showDlg();
	comes<SacredWeaponUI>();
	activateSacredWeapon(player(), MIRROR);
	tick(0.5);
	SacredWeaponUpgradeUI::showDlg(MIRROR);
	comes<SacredWeaponUpgradeUI>();
	tap("btnUpStar");
	tick(0.5);
	answerAlert("btnOk");
	EXPECT_TRUE(comes<SacredWeaponUpgradeSuccessUI>());
}

TEST_F(SacredScreensTest, NewSpiritDialogLeadsToItsWeaponFromAnyScreen)
{
	SacredWeaponUI::showDlg();
	comes<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	const auto goAndTap = [this](int weapon) {
		get(PESTLE_SPIRIT, 1);
		comes<GetSpecialShowUI>();
		tap("ttfBtnName");
		comes<SacredWeaponUI>();
		tap(*dynamic_cast<ScrollView &>(*seen("nodeWeapons")->children()[0]).container().findChild(weapon));
		tick(0.5);
	};
	goAndTap(PESTLE);
	EXPECT_EQ(label("ttfName"), "伏\n魔\n杵");

	SacredWeaponUpgradeUI::closeDlg();
	SacredWeaponActivateUI::showDlg(MIRROR);
	comes<SacredWeaponActivateUI>();
	goAndTap(MIRROR);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), SacredWeaponActivateUI::getBuiltInstance()->dialog());
}

TEST_F(SacredScreensTest, AnotherWeaponOpensAfterTheShopLeadsToTheList)
{
	SacredWeaponUI::showDlg();
	comes<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	the<Screens>().show("MallUI");
	tick(0.5);
	goToFunction(FunctionIDS::SacredWeapon);
	tick(0.5);
	tap(*dynamic_cast<ScrollView &>(*seen("nodeWeapons")->children()[0]).container().findChild(PESTLE));
	tick(0.5);
	EXPECT_EQ(label("ttfName"), "伏\n魔\n杵");
}

// The answer is slow, so the player taps again, and by then the awakening screen has opened under the finger.
TEST_F(SacredScreensTest, RepeatedTapDoesNotCloseTheAwakeningScreen)
{
	get(MIRROR_SPIRIT, 99);
	comes<GetSpecialShowUI>();
	SacredWeaponActivateUI::showDlg(MIRROR);
	comes<SacredWeaponActivateUI>();
	const Vec2 place = seen("btnActivate")->toWorld().apply(seen("btnActivate")->bounds()).middle();
	slowLine(0.3);
	tap(place);
	ASSERT_TRUE(wait([] { return SacredWeaponActivateSuccessUI::getBuiltInstance(); }));
	tick(0.25);
	tap(place);
	EXPECT_TRUE(SacredWeaponActivateSuccessUI::getBuiltInstance());
	tick(0.5);
	tap(place);
	EXPECT_FALSE(SacredWeaponActivateSuccessUI::getBuiltInstance());
}

TEST_F(SacredScreensTest, ReturnsToTheSlotAfterFetchingItsMaterial)
{
	SacredWeaponUI::showDlg();
	comes<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	tapIcon("missing"); // the first material, which can't be composed
	EXPECT_TRUE(comes<SacredWeaponComposeUI>());
	EXPECT_TRUE(SacredWeaponUI::getBuiltInstance()) << "the list stays open below the other screens";
	EXPECT_FALSE(its().get_return_info());
	tap(dynamic_cast<ListView &>(*seen("nodeList")->children()[0])
			.get_item(1)
			->localToWorld({0, 0})); // a barrier that is still closed
	tick(0.5);
	EXPECT_EQ(its().get_return_info().index, 1);
	the<UIMgr>().closeAllDlg();
	get(WICK, 1);
	its().check_return_to_ui();
	comes<SacredWeaponEquipMaterialUI>();
	EXPECT_FALSE(its().get_return_info());
	tap("btnEquip");
	ASSERT_TRUE(wait([] { return !SacredWeaponEquipMaterialUI::getInstance(); }));
	ASSERT_EQ(its().get_sacred_weapon_info(BELL)->materials.size(), 1u);
	EXPECT_EQ(its().get_sacred_weapon_info(BELL)->materials[0].index, 1);
	the<UIMgr>().closeAllDlg();
	tick(1);
	its().check_return_to_ui();
	EXPECT_FALSE(SacredWeaponUI::getInstance()) << "the player returns to the slot only once";
}

TEST_F(SacredScreensTest, ClosingTheUpgradeScreenCancelsTheReturn)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	comes<SacredWeaponComposeUI>();
	tap(dynamic_cast<ListView &>(*seen("nodeList")->children()[0]).get_item(1)->localToWorld({0, 0}));
	SacredWeaponComposeUI::closeDlg();
	tick(1);
	EXPECT_TRUE(its().get_return_info());
	tap("btnClose");
	EXPECT_FALSE(its().get_return_info());
}

TEST_F(SacredScreensTest, ClosingTheEliteScreenCancelsTheReturn)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	its().save_return_info();
	EliteDungeonUI::showDlg();
	comes<EliteDungeonUI>();
	tap("btnClose");
	EXPECT_FALSE(its().get_return_info());
}

TEST_F(SacredScreensTest, AnotherKindOfFightCancelsTheReturn)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	its().save_return_info();
	the<TowerController>().enterTowerBarrier(1);
	ASSERT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stTower; }));
	EXPECT_FALSE(its().get_return_info());
}

TEST_F(SacredScreensTest, FinishedTaskWaitsUntilTheReturnScreensClose)
{
	constexpr int MAIN = 43000107;
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	its().save_return_info();
	the<UIMgr>().closeAllDlg();
	for(const uint8_t status : {TaskStatus::eAccepted, TaskStatus::eDeliverable})
		player().push(SCMD30000{.accepted_tasks = {{MAIN, status, 1}}});
	tick(0.5);
	ASSERT_TRUE(the<TaskController>().isCompleteNewTask());
	onTownEntered(false);
	tick(2);
	const auto &path = the<Game>().getMainRole()->path;
	EXPECT_FALSE(path.isFindingPath());
	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([&] { return path.isFindingPath(); }));
}

TEST_F(SacredScreensTest, NewFunctionsWaitUntilTheReturnScreensClose)
{
	leaveASlotForItsMaterial();
	get(WICK, 1);
	player().push(SCMD13019{2, {FunctionIDS::Arena}}); // the new level opened this function
	slowLine(0.3);
	the<GameMgr>().returnToMainScene();
	comes<SacredWeaponEquipMaterialUI>();
	tick(2);
	EXPECT_TRUE(SacredWeaponEquipMaterialUI::getBuiltInstance());
	EXPECT_EQ(the<OpenFunction>().getNewlyOpenFunctionsNum(), 0u);
	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() == 1; }));
}

TEST_F(SacredScreensTest, NewsFromTheFightWaitsUntilTheReturnScreensClose)
{
	leaveASlotForItsMaterial();
	discoverDemon(player(), 3);
	get(PESTLE_SPIRIT, 1);
	player().push(SCMD28006{}); // the trial of the wings has ended
	the<GameMgr>().returnToMainScene();
	comes<SacredWeaponComposeUI>();
	EXPECT_FALSE(DemonUI::getInstance());
	EXPECT_FALSE(GetSpecialShowUI::getInstance());
	SacredWeaponUI::closeDlg();
	EXPECT_TRUE(wait([] { return DemonUI::getBuiltInstance() && GetSpecialShowUI::getBuiltInstance(); }));
	EXPECT_FALSE(TriedWingUI::getInstance()) << "the next dialog waits until this one closes";
	GetSpecialShowUI::closeDlg();
	EXPECT_TRUE(wait([] { return TriedWingUI::getBuiltInstance(); }));
}

// A dialog that opened before the hero stands in town would be closed by the screens that the player returns to.
TEST_F(SacredScreensTest, NewsDuringLoadingWaitsUntilTheReturnScreensClose)
{
	leaveASlotForItsMaterial();
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	putIntoBag(player(), PESTLE_SPIRIT, 1);
	comes<SacredWeaponComposeUI>();
	SacredWeaponUI::closeDlg();
	EXPECT_TRUE(wait([] { return GetSpecialShowUI::getBuiltInstance(); }));
}

TEST_F(SacredScreensTest, FollowingAdviceAfterADefeatCancelsTheReturn)
{
	leaveASlotForItsMaterial();
	the<Game>().getMainRole()->forceDeath();
	ASSERT_TRUE(wait([this] { return seen("nodeFunctions"); }));
	tick(1);
	tap(*seen("nodeFunctions")->children()[0]);
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && !the<UIMgr>().getShowingDlgs().empty(); }));
	EXPECT_FALSE(its().get_return_info());
}

TEST_F(SacredScreensTest, AdviceAfterADefeatDoesNotOpenOverTheNextFight)
{
	enterBarrier(41000201);
	the<Game>().getMainRole()->forceDeath();
	ASSERT_TRUE(wait([this] { return seen("nodeFunctions"); }));
	tick(1);
	server().ignoreMessage<CCMD12005>(); // the next fight begins before the hero has reached town
	tap(*seen("nodeFunctions")->children()[0]);
	enterScene(player(), ObjId(41000202));
	ASSERT_TRUE(wait([] { return the<Game>().getSceneID() == 41000202 && the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(1);
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
}

TEST_F(SacredScreensTest, NewGoodsUpdateTheOpenScreens)
{
	SacredWeaponUI::showDlg();
	comes<SacredWeaponUI>();
	EXPECT_FALSE(seen("ttfReady"));
	the<RoleController>().getRoleInfo().lv = 19; // at this level new spirits aren't announced yet
	get(MIRROR_SPIRIT, 99);
	EXPECT_TRUE(seen("ttfReady")) << "a label shows that a weapon can be awakened";
	SacredWeaponUpgradeUI::showDlg(BELL);
	comes<SacredWeaponUpgradeUI>();
	EXPECT_FALSE(seen("slot1"));
	get(WICK, 1);
	EXPECT_TRUE(seen("slot1")) << "the slot offers the new material";
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	comes<SacredWeaponComposeUI>();
	get(COPPER, 2);
	EXPECT_EQ(dynamic_cast<Label &>(*seen("ttfNum1")).text(), "2/3");
}

// The compose screen leads from the wanted material down to its ingredients, one at a time.
TEST_F(SacredScreensTest, ComposingAnIngredientLeadsBackToItsMaterial)
{
	get(COPPER, 3);
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	comes<SacredWeaponComposeUI>();
	EXPECT_FALSE(seen("btnOneKey")) << "composing all at once needs wicks, too";
	tapIcon("ingredient2");
	get(WICK, 3);
	tap("btnCompose");
	ASSERT_TRUE(wait([&] { return held(LASTING_WICK) == 1; }));
	ASSERT_TRUE(wait([&] { return seen("ttfNum2") && !the<ScreenLock>().isLocked(); }))
		<< "the screen returns to the material of this ingredient";
	EXPECT_EQ(dynamic_cast<Label &>(*seen("ttfNum2")).text(), "1/1");
	bool done = false;
	const auto hears = the<Event>().Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS, [&](bool root) { done |= root; });
	tap("btnCompose");
	EXPECT_TRUE(wait([&] { return done; }, 15));
	EXPECT_FALSE(SacredWeaponComposeUI::getInstance());
	EXPECT_EQ(held(SHADOW_COPPER), 1);
}

TEST_F(SacredScreensTest, OneTapComposesAllIngredientsAndTheMaterial)
{
	get(COPPER, 3);
	get(WICK, 3);
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	comes<SacredWeaponComposeUI>();
	EXPECT_FALSE(seen("btnCompose"));
	tap("btnOneKey");
	EXPECT_TRUE(wait([] { return !SacredWeaponComposeUI::getInstance(); }, 15));
	EXPECT_EQ(held(SHADOW_COPPER), 1);
	EXPECT_EQ(held(WICK), 0);
}

TEST_F(SacredScreensTest, WeaponsMoveUpIntoEmptySlotsOnlyWhenThePlayerAgrees)
{
	const auto put = [this](const char *slot, int row) {
		tap(slot);
		comes<SacredWeaponSelectSkillUI>();
		tapRow("nodeList", row);
		tick(0.5);
	};
	SacredWeaponSkillSettingUI::showDlg();
	comes<SacredWeaponSkillSettingUI>();
	put("nodeSlot2", 1);
	const int before = server().countReceived<CCMD15054>();
	tap("btnSave");
	tick(0.5);
	answerAlert("btnCancel");
	EXPECT_TRUE(SacredWeaponSkillSettingUI::getBuiltInstance());
	EXPECT_EQ(server().countReceived<CCMD15054>(), before);
	put("nodeSlot1", 1); // the weapon may move here from slot 2, since slot 1 was empty
	put("nodeSlot2", 2);
	tap("nodeSlot2");
	comes<SacredWeaponSelectSkillUI>();
	tapRow("nodeList", 1);
	EXPECT_TRUE(SacredWeaponSelectSkillUI::getBuiltInstance())
		<< "a weapon without an empty slot before it can't be moved";
	SacredWeaponSelectSkillUI::closeDlg();
	tick(0.5);
	tap("btnSave");
	tick(0.5);
	EXPECT_EQ(server().lastReceived<CCMD15054>()->weapon_base_id_list, (std::vector{PESTLE, BELL}));
	EXPECT_FALSE(SacredWeaponSkillSettingUI::getInstance());
	EXPECT_EQ(its().get_sacred_weapon_skills().at(1).base_id, PESTLE);
}

TEST_F(SacredScreensTest, ReopeningTheSettingsDuringASaveKeepsTheOrder)
{
	slowLine(0.4);
	SacredWeaponSkillSettingUI::showDlg();
	comes<SacredWeaponSkillSettingUI>();
	tap("nodeSlot1");
	comes<SacredWeaponSelectSkillUI>();
	tapRow("nodeList", 1);
	tick(0.3);
	for(int times = 0; times < 2; times++) {
		ASSERT_TRUE(SacredWeaponSkillSettingUI::getBuiltInstance());
		tap("btnSave");
		tick(0.1);
		SacredWeaponSkillSettingUI::showDlg();
		tick(0.5);
	}
	tick(2);
	EXPECT_EQ(server().countReceived<CCMD15054>(), 2);
	EXPECT_EQ(its().get_sacred_weapon_skills().size(), 1u);
}

// A sweep in the background keeps adding goods to the bag.
TEST_F(SacredScreensTest, NewGoodsDoNotInterruptATap)
{
	const auto tapMeanwhile = [this](const Node &node) {
		const Vec2 at = node.localToWorld({node.size().width / 2, node.size().height / 2});
		the<Input>().touchBegan(1, at);
		tick();
		get(88061001, 1); // no weapon uses these goods
		the<Input>().touchEnded(1, at);
		tick(0.5);
	};
	get(WICK, 1);
	SacredWeaponUI::showDlg();
	Node *list = comes<SacredWeaponUI>()->node("nodeWeapons").children()[0];
	tapMeanwhile(*static_cast<ScrollView *>(list)->container().findChild(BELL));
	ASSERT_TRUE(comes<SacredWeaponUpgradeUI>());
	tapMeanwhile(*seen("slot1"));
	EXPECT_TRUE(comes<SacredWeaponEquipMaterialUI>());
}
