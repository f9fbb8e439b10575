/*
 * Checks how the sacred weapon screens react to server messages, new goods, slow replies and trips
 * to fetch a material. Such a trip rests on one record in SacredWeaponController: it is saved when
 * the player leaves for the material, used up when the weapon screens reopen, and dropped when the
 * player turns to something else. News that arrives in the meantime has to wait until the reopened
 * screens close. The fixture starts with the bell and the pestle awake and the mirror asleep, and
 * its helpers let time pass after they act, so that replies reach the client.
 */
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
		// These are BELL_SPIRIT and PESTLE_SPIRIT. The mirror gets no spirits, because several
		// tests need it asleep. The spirits must be in the bag before up_star spends them.
		for(int spirit : {89020001, 89020002})
			addToBag(spirit, 99);
		// For a weapon that is still asleep, up_star awakens it, so both weapons begin without
		// stars. The comma makes the tick part of the loop, which gives each request time for its
		// reply.
		for(int weapon : {BELL, PESTLE})
			weapons().up_star(weapon), tick(0.3);
		closeTownDialogs(); // closes the dialogs that announce new spirits and weapons
	}
	void tapWeaponInList(int weapon)
	{
		auto &list = dynamic_cast<ScrollView &>(*findVisibleNode("nodeWeapons")->children()[0]);
		// The cells of the list are found by the base id of their weapon.
		tap(*list.container().findChild(weapon));
		tick(0.5);
	}
	void tapIcon(const char *name)
	{
		const Node *icon = findVisibleNode(name);
		// ASSERT_TRUE leaves only this helper. The test that called it goes on after the failure.
		ASSERT_TRUE(icon) << name;
		tap(*icon);
		tick(0.5);
	}
	// Puts goods into the bag on the server and gives the client 0.2 s to hear of them. A test
	// that needs the goods to arrive later, during other steps, calls putIntoBag itself.
	void addToBag(int goodsId, int num)
	{
		putIntoBag(player(), goodsId, num);
		tick(0.2);
	}
	static int countInBag(int goodsId) { return the<PackController>().get_good_num_by_base_good_id(goodsId); }
	static SacredWeaponController &weapons() { return the<SacredWeaponController>(); }
	// Returns null if the screen doesn't open in time. It uses EXPECT_TRUE because ASSERT_TRUE
	// can't stand in a function that returns a value, so a caller that can't go on without the
	// screen has to assert the result.
	template <class Screen> Screen *waitForScreen()
	{
		EXPECT_TRUE(wait([] { return Screen::getBuiltInstance(); })) << Screen::NAME;
		tick(0.5);
		return Screen::getBuiltInstance();
	}
	// Taps the first way to get the material in the list.
	void tapFirstSource()
	{
		auto &sources = dynamic_cast<ListView &>(*findVisibleNode("nodeList")->children()[0]);
		tap(sources.get_item(1)->localToWorld({0, 0}));
	}
	// Leaves for a fight as a player who needs the material for the first slot of the bell. The
	// tap on the missing material has to come before save_return_info, since it chooses the slot
	// to return to. After the fight the compose screen opens, or the equip screen if a WICK has
	// been put into the bag.
	void enterBarrierForMaterial()
	{
		SacredWeaponUpgradeUI::showDlg(BELL);
		waitForScreen<SacredWeaponUpgradeUI>();
		tapIcon("missing");
		weapons().save_return_info();
		enterBarrier(41000201);
	}
};
}

// The server may send the list of all weapons before or after the reply to the upgrade.
TEST_F(SacredScreensTest, AwakeningAndStarUpgradeTriggerDifferentEvents)
{
	for(const bool isListFirst : {true, false}) {
		std::string events;
		const auto awakeningSubscription =
			the<Event>().Register(ON_SACRED_WEAPON_ACTIVATED_SUCCESS, [&](auto &) { events += "woken "; });
		const auto upgradeSubscription =
			the<Event>().Register(ON_SACRED_WEAPON_UPSTAR_SUCCESS, [&](auto &newInfo, auto &oldInfo) {
				events += std::to_string(oldInfo.star) + ">" + std::to_string(newInfo.star) + " ";
			});
		// Empties the client's list of weapons. Otherwise the bell left by the fixture or by the
		// previous round would turn the first reply into a star upgrade instead of an awakening.
		player().push(SacredWeaponList{});
		player().push(SacredWeaponList{});
		// Star 0 counts as the awakening and gives "woken", star 1 gives "0>1" and star 2 gives
		// "1>2". When the list comes first, the client already holds the new star as the reply
		// arrives, yet the event must still report the old one.
		for(int star = 0; star < 3; star++) {
			const DATA_SACRED_WEAPON bell{.base_id = BELL, .star = star};
			if(isListFirst)
				player().push(SacredWeaponList{{bell}});
			player().push(SacredWeaponStarUpgraded{0, bell});
			if(!isListFirst)
				player().push(SacredWeaponList{{bell}});
		}

		// A ret other than 0 is a refusal. Its weapon claims 9 stars, so applying it by mistake
		// would show in the events and in the stored star.
		player().push(SacredWeaponStarUpgraded{.ret = 2, .weapon = {.base_id = BELL, .star = 9}});
		tick(0.2);
		EXPECT_EQ(events, "woken 0>1 1>2 ") << isListFirst;
		EXPECT_EQ(weapons().get_sacred_weapon_info(BELL)->star, 2) << "a refused upgrade changes nothing";
	}
}

// The draw sent the new list of weapons, and the client doesn't ask for it again.
TEST_F(SacredScreensTest, WeaponAwokenByADrawCanBeUpgradedAtOnce)
{
	addToBag(MIRROR_SPIRIT, 99);
	SacredWeaponUI::showDlg();
	waitForScreen<SacredWeaponUI>();
	// This awakens the mirror on the server without a request from the client. The screens are
	// open by then, so the client has to rely on what the server sends.
	activateSacredWeapon(player(), MIRROR);
	tick(0.5);
	SacredWeaponUpgradeUI::showDlg(MIRROR);
	waitForScreen<SacredWeaponUpgradeUI>();
	tap("btnUpStar");
	tick(0.5);
	tapAlertButton("btnOk");
	EXPECT_TRUE(waitForScreen<SacredWeaponUpgradeSuccessUI>());
}

TEST_F(SacredScreensTest, AnnouncementOfSpiritsLeadsToTheSacredWeapons)
{
	SacredWeaponUI::showDlg();
	waitForScreen<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	// A new spirit brings up its announcement, whose button leads to the list of weapons. The tap
	// in that list then has to work although another weapon screen was already open above it.
	const auto goAndTap = [this](int weapon) {
		addToBag(PESTLE_SPIRIT, 1);
		waitForScreen<GetSpecialShowUI>();
		tap("ttfBtnName");
		waitForScreen<SacredWeaponUI>();
		tapWeaponInList(weapon);
	};

	goAndTap(PESTLE);
	// The upgrade screen showed the bell before, so the pestle's name proves that it has switched.
	// Names are written from top to bottom, one character a line.
	EXPECT_EQ(readLabel("ttfName"), "伏\n魔\n杵");

	SacredWeaponUpgradeUI::closeDlg();
	SacredWeaponActivateUI::showDlg(MIRROR);
	waitForScreen<SacredWeaponActivateUI>();
	goAndTap(MIRROR);
	// The last dialog in this list is the front one. The screen of the mirror was open already and
	// must come to the front again, above the list.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), SacredWeaponActivateUI::getBuiltInstance()->dialog());
}

TEST_F(SacredScreensTest, AnotherWeaponCanBeOpenedAfterReturningFromTheShop)
{
	SacredWeaponUI::showDlg();
	waitForScreen<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	the<Screens>().show("MallUI");
	tick(0.5);
	// Going to the function from the shop has to bring back the list in a state where it accepts
	// taps, though the upgrade screen of the bell was open before the shop.
	goToFunction(FunctionIDS::SacredWeapon);
	tick(0.5);
	tapWeaponInList(PESTLE);
	EXPECT_EQ(readLabel("ttfName"), "伏\n魔\n杵");
}

// The answer is slow, so the player taps again, and by then the awakening screen has opened under the finger.
TEST_F(SacredScreensTest, RepeatedTapDoesNotCloseTheAwakeningScreen)
{
	addToBag(MIRROR_SPIRIT, 99);
	waitForScreen<GetSpecialShowUI>();
	SacredWeaponActivateUI::showDlg(MIRROR);
	waitForScreen<SacredWeaponActivateUI>();
	const Node &activateButton = *findVisibleNode("btnActivate");
	// The position is kept rather than the node, because the later taps must land on the same
	// point of the screen whatever lies there by then.
	const Vec2 buttonPosition = activateButton.transformToWorld().apply(activateButton.bounds()).middle();

	setLatency(0.3);
	tap(buttonPosition);
	ASSERT_TRUE(wait([] { return SacredWeaponActivateSuccessUI::getBuiltInstance(); }));
	// The success screen ignores a tap 0.25 s after it was built. After another 0.5 s, at 0.75 s,
	// the same tap closes it.
	tick(0.25);
	tap(buttonPosition);
	EXPECT_TRUE(SacredWeaponActivateSuccessUI::getBuiltInstance());

	tick(0.5);
	tap(buttonPosition);
	EXPECT_FALSE(SacredWeaponActivateSuccessUI::getBuiltInstance());
}

TEST_F(SacredScreensTest, PlayerReturnsToTheWeaponAfterGettingItsMaterial)
{
	SacredWeaponUI::showDlg();
	waitForScreen<SacredWeaponUI>();
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	tapIcon("missing"); // the first material, which can't be composed
	EXPECT_TRUE(waitForScreen<SacredWeaponComposeUI>());
	EXPECT_TRUE(SacredWeaponUI::getBuiltInstance()) << "the list stays open below the other screens";
	// Looking at the sources saves nothing. The record appears once a source is tapped, even one
	// that can't be entered yet.
	EXPECT_FALSE(weapons().get_return_info());

	tapFirstSource(); // a barrier that is still closed
	tick(0.5);
	EXPECT_EQ(weapons().get_return_info().index, 1);

	// Closing all dialogs at once keeps the record, unlike the close button of the upgrade screen.
	// The WICK added next makes the return lead to the equip screen instead of the compose screen.
	the<UIMgr>().closeAllDlg();
	addToBag(WICK, 1);
	weapons().check_return_to_ui();
	waitForScreen<SacredWeaponEquipMaterialUI>();
	// The return has used up the record, so the second check_return_to_ui below finds nothing to
	// reopen.
	EXPECT_FALSE(weapons().get_return_info());

	tap("btnEquip");
	ASSERT_TRUE(wait([] { return !SacredWeaponEquipMaterialUI::getInstance(); }));
	ASSERT_EQ(weapons().get_sacred_weapon_info(BELL)->materials.size(), 1u);
	EXPECT_EQ(weapons().get_sacred_weapon_info(BELL)->materials[0].index, 1);

	the<UIMgr>().closeAllDlg();
	tick(1);
	weapons().check_return_to_ui();
	EXPECT_FALSE(SacredWeaponUI::getInstance()) << "the player returns to the slot only once";
}

TEST_F(SacredScreensTest, ClosingTheUpgradeScreenCancelsTheReturnToTheWeapon)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	waitForScreen<SacredWeaponComposeUI>();
	tapFirstSource();
	// Closing only the compose screen keeps the record. It is dropped when the player closes the
	// upgrade screen below it.
	SacredWeaponComposeUI::closeDlg();
	tick(1);
	EXPECT_TRUE(weapons().get_return_info());

	tap("btnClose");
	EXPECT_FALSE(weapons().get_return_info());
}

TEST_F(SacredScreensTest, ClosingTheEliteScreenCancelsTheReturnToTheWeapon)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	// Saves the record directly, as if the player had followed a source to the elite dungeons.
	// Closing that screen without a fight gives up the search.
	weapons().save_return_info();
	EliteDungeonUI::showDlg();
	waitForScreen<EliteDungeonUI>();
	tap("btnClose");
	EXPECT_FALSE(weapons().get_return_info());
}

TEST_F(SacredScreensTest, AnotherTypeOfFightCancelsTheReturnToTheWeapon)
{
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	weapons().save_return_info();
	// A tower fight doesn't serve the search for the material, so the record must be gone once the
	// tower scene is there.
	the<TowerController>().enterTowerBarrier(1);
	ASSERT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stTower; }));
	EXPECT_FALSE(weapons().get_return_info());
}

TEST_F(SacredScreensTest, FinishedTaskWaitsUntilTheReopenedWeaponScreensClose)
{
	constexpr int MAIN = 43000107;
	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	tapIcon("missing");
	weapons().save_return_info();
	the<UIMgr>().closeAllDlg();
	// The task has to change from accepted to deliverable before the client's eyes to count as
	// newly completed.
	for(const uint8_t status : {TaskStatus::eAccepted, TaskStatus::eDeliverable})
		player().push(PlayerTasks{.accepted_tasks = {{MAIN, status, 1}}});
	tick(0.5);
	ASSERT_TRUE(the<TaskController>().isCompleteNewTask());

	// Plays the arrival in town without a real fight. It reopens the weapon screens from the
	// record, and these must keep the hero from walking off to deliver the task.
	onTownEntered(false);
	tick(2);
	const auto &path = the<Game>().getMainRole()->path;
	EXPECT_FALSE(path.isFindingPath());

	the<UIMgr>().closeAllDlg();
	// Once the screens are closed, the hero sets out without any further action of the player.
	EXPECT_TRUE(wait([&] { return path.isFindingPath(); }));
}

TEST_F(SacredScreensTest, UnlockedFeaturesWaitUntilTheReopenedWeaponScreensClose)
{
	enterBarrierForMaterial();
	// With the WICK in the bag, the return ends at the equip screen awaited below.
	addToBag(WICK, 1);
	player().push(FunctionsOpened{2, {FunctionIDS::Arena}}); // the new level opened this function
	// The delay starts only now, so that it slows the return to town and not the steps before it.
	setLatency(0.3);
	the<GameMgr>().returnToMainScene();
	waitForScreen<SacredWeaponEquipMaterialUI>();
	tick(2);
	EXPECT_TRUE(SacredWeaponEquipMaterialUI::getBuiltInstance());
	// The count stays at 0 although the message arrived during the fight. The function counts as
	// newly opened only after the screens have closed.
	EXPECT_EQ(the<OpenFunction>().getNewlyOpenFunctionsNum(), 0u);

	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() == 1; }));
}

TEST_F(SacredScreensTest, AnnouncementsAfterAFightWaitUntilTheWeaponScreensClose)
{
	enterBarrierForMaterial();
	// Three pieces of news gather during the fight: a demon, a spirit and the end of the wing
	// trial.
	discoverDemon(player(), 3);
	addToBag(PESTLE_SPIRIT, 1);
	player().push(WingTrialFinished{}); // the trial of the wings has ended
	the<GameMgr>().returnToMainScene();
	waitForScreen<SacredWeaponComposeUI>();
	EXPECT_FALSE(DemonUI::getInstance());
	EXPECT_FALSE(GetSpecialShowUI::getInstance());

	// Closing the list of weapons is enough to release the news. The demon and the spirit appear
	// together, while the wings wait for the spirit's dialog to close.
	SacredWeaponUI::closeDlg();
	EXPECT_TRUE(wait([] { return DemonUI::getBuiltInstance() && GetSpecialShowUI::getBuiltInstance(); }));
	EXPECT_FALSE(TriedWingUI::getInstance()) << "the next dialog waits until this one closes";

	GetSpecialShowUI::closeDlg();
	EXPECT_TRUE(wait([] { return TriedWingUI::getBuiltInstance(); }));
}

// A dialog that opened before the hero stands in town would be closed by the screens that the player returns to.
TEST_F(SacredScreensTest, NewsDuringLoadingWaitsUntilTheReopenedWeaponScreensClose)
{
	enterBarrierForMaterial();
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// Doesn't use addToBag, because its tick would let loading go on before the next step. The
	// town scene is already set here, but the weapon screens haven't reopened.
	putIntoBag(player(), PESTLE_SPIRIT, 1);
	waitForScreen<SacredWeaponComposeUI>();
	SacredWeaponUI::closeDlg();
	EXPECT_TRUE(wait([] { return GetSpecialShowUI::getBuiltInstance(); }));
}

TEST_F(SacredScreensTest, FollowingDefeatAdviceCancelsTheReturnToTheWeapon)
{
	enterBarrierForMaterial();
	the<Game>().getMainRole()->forceDeath();
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeFunctions"); }));
	tick(1);
	// Following the advice leads to town and opens the screen it names. That is a new aim, so the
	// weapon screens must not open on top of it.
	tap(*findVisibleNode("nodeFunctions")->children()[0]);
	// Both conditions are needed, since the hero reaches town before the advised screen opens.
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && !the<UIMgr>().getShowingDlgs().empty(); }));
	EXPECT_FALSE(weapons().get_return_info());
}

TEST_F(SacredScreensTest, AdviceAfterADefeatDoesNotOpenOverTheNextFight)
{
	enterBarrier(41000201);
	the<Game>().getMainRole()->forceDeath();
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeFunctions"); }));
	tick(1);
	server().ignoreMessage<LeaveDungeon>(); // the next fight begins before the hero has reached town
	tap(*findVisibleNode("nodeFunctions")->children()[0]);
	// The server moves the hero straight into another fight while the chosen advice still waits
	// for the town. It must not open a dialog there.
	enterScene(player(), ObjId(41000202));
	ASSERT_TRUE(wait([] { return the<Game>().getSceneID() == 41000202 && the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(1);
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
}

TEST_F(SacredScreensTest, NewGoodsUpdateTheOpenScreens)
{
	SacredWeaponUI::showDlg();
	waitForScreen<SacredWeaponUI>();
	EXPECT_FALSE(findVisibleNode("ttfReady"));

	// Only the client's level is lowered. An announcement would otherwise cover the list, whose
	// label has to change while it is open.
	the<RoleController>().getRoleInfo().lv = 19; // at this level new spirits aren't announced yet
	addToBag(MIRROR_SPIRIT, 99);
	EXPECT_TRUE(findVisibleNode("ttfReady")) << "a label shows that a weapon can be awakened";

	SacredWeaponUpgradeUI::showDlg(BELL);
	waitForScreen<SacredWeaponUpgradeUI>();
	// The slot has this name only while the bag holds a material that fits it. Without one, the
	// icon is called "missing".
	EXPECT_FALSE(findVisibleNode("slot1"));

	addToBag(WICK, 1);
	EXPECT_TRUE(findVisibleNode("slot1")) << "the slot offers the new material";

	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	waitForScreen<SacredWeaponComposeUI>();
	addToBag(COPPER, 2);
	// The material needs three COPPER, and the open screen must count the two that have just
	// arrived.
	EXPECT_EQ(dynamic_cast<Label &>(*findVisibleNode("ttfNum1")).text(), "2/3");
}

// The compose screen leads from the wanted material down to its ingredients, one at a time.
TEST_F(SacredScreensTest, ComposingAnIngredientLeadsBackToTheMaterialThatNeedsIt)
{
	addToBag(COPPER, 3);
	// SHADOW_COPPER takes three COPPER and one LASTING_WICK, which is itself composed from three
	// WICK. Only the wicks are missing at this point.
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	waitForScreen<SacredWeaponComposeUI>();
	EXPECT_FALSE(findVisibleNode("btnOneKey")) << "composing all at once needs wicks, too";

	tapIcon("ingredient2");
	addToBag(WICK, 3);
	tap("btnCompose");
	ASSERT_TRUE(wait([&] { return countInBag(LASTING_WICK) == 1; }));
	// The wait includes the screen lock, since the next tap on the compose button would be lost
	// while it is on.
	ASSERT_TRUE(wait([&] { return findVisibleNode("ttfNum2") && !the<ScreenLock>().isLocked(); }))
		<< "the screen returns to the material of this ingredient";
	EXPECT_EQ(dynamic_cast<Label &>(*findVisibleNode("ttfNum2")).text(), "1/1");

	bool isMaterialComposed = false;
	// The event also reports ingredients, with false. Only true means that the material the player
	// came for is done.
	const auto subscription = the<Event>().Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS, [&](bool isWantedMaterial) {
		if(isWantedMaterial)
			isMaterialComposed = true;
	});
	tap("btnCompose");
	EXPECT_TRUE(wait([&] { return isMaterialComposed; }, 15));
	EXPECT_FALSE(SacredWeaponComposeUI::getInstance());
	EXPECT_EQ(countInBag(SHADOW_COPPER), 1);
}

TEST_F(SacredScreensTest, OneTapComposesAllIngredientsAndTheMaterial)
{
	addToBag(COPPER, 3);
	addToBag(WICK, 3);
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	waitForScreen<SacredWeaponComposeUI>();
	// The plain compose button is hidden while an ingredient is missing. The other button first
	// turns three WICK into one LASTING_WICK and then uses it with the three COPPER.
	EXPECT_FALSE(findVisibleNode("btnCompose"));
	tap("btnOneKey");
	EXPECT_TRUE(wait([] { return !SacredWeaponComposeUI::getInstance(); }, 15));
	EXPECT_EQ(countInBag(SHADOW_COPPER), 1);
	EXPECT_EQ(countInBag(WICK), 0);
}

TEST_F(SacredScreensTest, WeaponsMoveUpIntoEmptySlotsOnlyWhenThePlayerAgrees)
{
	// In the list, row 1 is the pestle and row 2 is the bell, which gives the order expected at
	// the end.
	const auto putIntoSlot = [this](const char *slot, int row) {
		tap(slot);
		waitForScreen<SacredWeaponSelectSkillUI>();
		tapRow("nodeList", row);
		tick(0.5);
	};

	SacredWeaponSkillSettingUI::showDlg();
	waitForScreen<SacredWeaponSkillSettingUI>();
	putIntoSlot("nodeSlot2", 1);
	// The count is compared with its value before the tap, so that earlier requests don't matter.
	const int requestsBefore = server().countReceived<ChooseSacredWeapons>();
	tap("btnSave");
	tick(0.5);
	// With slot 1 empty and the pestle in slot 2, saving would move the pestle up, so the game
	// asks first. After a refusal nothing is sent and the settings stay open.
	tapAlertButton("btnCancel");
	EXPECT_TRUE(SacredWeaponSkillSettingUI::getBuiltInstance());
	EXPECT_EQ(server().countReceived<ChooseSacredWeapons>(), requestsBefore);

	putIntoSlot("nodeSlot1", 1); // the weapon may move here from slot 2, since slot 1 was empty
	putIntoSlot("nodeSlot2", 2);
	// Now the pestle fills slot 1 and the bell slot 2. Choosing the pestle for slot 2 would leave
	// slot 1 empty, so the choice is ignored and the list stays open.
	tap("nodeSlot2");
	waitForScreen<SacredWeaponSelectSkillUI>();
	tapRow("nodeList", 1);
	EXPECT_TRUE(SacredWeaponSelectSkillUI::getBuiltInstance())
		<< "a weapon without an empty slot before it can't be moved";

	SacredWeaponSelectSkillUI::closeDlg();
	tick(0.5);
	tap("btnSave");
	tick(0.5);
	// Without a gap there is no question, and the weapons are sent in the order of their slots.
	EXPECT_EQ(server().lastReceived<ChooseSacredWeapons>()->weapon_base_id_list, (std::vector{PESTLE, BELL}));
	EXPECT_FALSE(SacredWeaponSkillSettingUI::getInstance());
	// Slots count from 1.
	EXPECT_EQ(weapons().get_sacred_weapon_skills().at(1).base_id, PESTLE);
}

TEST_F(SacredScreensTest, ReopeningTheSkillSettingsDuringASaveKeepsTheOrder)
{
	setLatency(0.4);
	SacredWeaponSkillSettingUI::showDlg();
	waitForScreen<SacredWeaponSkillSettingUI>();
	tap("nodeSlot1");
	waitForScreen<SacredWeaponSelectSkillUI>();
	tapRow("nodeList", 1);
	tick(0.3);
	// Each round saves and reopens the settings 0.1 s later, while the reply takes longer because
	// of the latency. The late reply must not close the reopened screen, which the next round
	// asserts.
	for(int times = 0; times < 2; times++) {
		ASSERT_TRUE(SacredWeaponSkillSettingUI::getBuiltInstance());
		tap("btnSave");
		tick(0.1);
		SacredWeaponSkillSettingUI::showDlg();
		tick(0.5);
	}

	tick(2);
	// Both saves reach the server, and the single weapon is neither lost nor doubled.
	EXPECT_EQ(server().countReceived<ChooseSacredWeapons>(), 2);
	EXPECT_EQ(weapons().get_sacred_weapon_skills().size(), 1u);
}

// A sweep in the background keeps adding goods to the bag.
TEST_F(SacredScreensTest, NewGoodsDoNotInterruptATap)
{
	const auto tapMeanwhile = [this](const Node &node) {
		// The position is worked out before the goods arrive, so that the finger goes down and up
		// at the same point even if the screen changes its nodes.
		const Vec2 at = node.localToWorld({node.size().width / 2, node.size().height / 2});
		the<Input>().touchBegan(1, at);
		tick();
		// The client handles the new goods while the finger is down. A screen that rebuilt its
		// nodes now would lose the one that was touched, and the tap with it.
		addToBag(88061001, 1); // no weapon uses these goods
		the<Input>().touchEnded(1, at);
		tick(0.5);
	};

	addToBag(WICK, 1);
	SacredWeaponUI::showDlg();
	Node *list = waitForScreen<SacredWeaponUI>()->node("nodeWeapons").children()[0];
	tapMeanwhile(*static_cast<ScrollView *>(list)->container().findChild(BELL));
	ASSERT_TRUE(waitForScreen<SacredWeaponUpgradeUI>());

	tapMeanwhile(*findVisibleNode("slot1"));
	EXPECT_TRUE(waitForScreen<SacredWeaponEquipMaterialUI>());
}
