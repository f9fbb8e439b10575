/*
 * Checks the HUD of a fight inside a running game with a hero. The tests change the hero, the
 * monsters or the scene, or send hits straight to `battleEventListener`, and then read the nodes
 * of the HUD by tag or name. Where a check follows without a `tick`, the change must show at once.
 * Enemies share one block for their health bars, and the longest tests are about which of them it
 * shows.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "battle/show/HitsShow.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/SkillCfg.h"
#include "scene/BattleCourse.h"
#include "scene/BrawlHeroTest.h"
#include "scene/SceneEvents.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/Monster.h"

namespace {
const Shown battle([] { the<GameMgr>().getGameScene()->addNew<FightingUI>(); });
constexpr int CLUB = 47000001;
}

using enum EventType::Value;

class FightingUITest : public BrawlHeroTest {
protected:
	// The button that sends this event.
	Node &button(EventType::Value event) const
	{
		// The tag is 1000 plus the event, except that the button for dropping a weapon has 1000
		// itself.
		constexpr int BUTTONS = 4000, FIRST_BUTTON = 1000;
		return hud.blockWithTag(BUTTONS).requireChild(event == eDropWeapon ? FIRST_BUTTON : FIRST_BUTTON + event);
	}
	bool isButtonVisible(EventType::Value event) const { return button(event).visible(); }

	// Initialized after the base constructor has run, so the HUD must exist by then.
	FightingUI &hud = *the<Huds>().get<FightingUI>();
};

TEST_F(FightingUITest, PickedUpWeaponReplacesTheSkillButtons)
{
	EXPECT_TRUE(isButtonVisible(eAtkSkill1) && isButtonVisible(eAtkSkill4));
	EXPECT_FALSE(isButtonVisible(eDropWeapon) || isButtonVisible(eAtkSkill5) || isButtonVisible(eAssistSpecialSkill));

	hero().changeWeapon(CLUB, 3);
	EXPECT_TRUE(isButtonVisible(eDropWeapon));
	EXPECT_FALSE(isButtonVisible(eAtkSkill1));
	// Looks up the label anew at each call, as the second child of its node.
	const auto usesLeft = [&] { return dynamic_cast<Label *>(hud.node("nodeButtonCenter").children()[1]); };
	EXPECT_EQ(usesLeft()->text(), "x 3");

	pressPadButton("buttonB");
	EXPECT_EQ(usesLeft()->text(), "x 2");
	tick(1);

	tap(*button(eDropWeapon).findChild(0));
	tick(0.1);
	EXPECT_FALSE(isButtonVisible(eDropWeapon) || usesLeft()->visible());
	EXPECT_TRUE(isButtonVisible(eAtkSkill1));
}

// A story between two maps of a barrier removes the HUD, and the next map creates a new one.
TEST_F(FightingUITest, NewHudStillShowsThePickedUpWeapon)
{
	hero().changeWeapon(CLUB, 3);
	// The hero got the club before this HUD was created, so it has to read the weapon from him and
	// can't wait for an event.
	const auto newHud = std::make_shared<FightingUI>();
	EXPECT_TRUE(newHud->blockWithTag(4000).findChild(1000)->visible());
	EXPECT_EQ(dynamic_cast<Label *>(newHud->node("nodeButtonCenter").children()[1])->text(), "x 3");
}

TEST_F(FightingUITest, SkillButtonOfAnAllyDisappearsWhenHeLeaves)
{
	constexpr int GENERAL = 42000101, SKILL = 30902;
	const auto general = AssistNPC::create(GENERAL);
	the<Scene>().objJoinScene(general);
	hero().followers->addFollower(*general);
	// The button appears once the follower has a special skill, and disappears when he is removed,
	// both without a tick.
	general->setSpecialSkillInfo(SKILL, 1);
	EXPECT_TRUE(isButtonVisible(eAssistSpecialSkill));
	general->removeSelf();
	EXPECT_FALSE(isButtonVisible(eAssistSpecialSkill));
}

TEST_F(FightingUITest, AutoBattleCanBeSwitchedOnAndOff)
{
	EXPECT_TRUE(findVisibleNode("btnAutoBattle"));
	tap("btnAutoBattle");
	EXPECT_TRUE(hero().isAIActive() && findVisibleNode("btnCancelAutoBattle") && findVisibleNode("sprAutofight"));
	pressPadButton("buttonStart");
	EXPECT_FALSE(hero().isAIActive() || findVisibleNode("btnCancelAutoBattle") || findVisibleNode("sprAutofight"));

	the<Huds>().setDisableButtons(true); // as after a victory
	pressPadButton("buttonStart");
	EXPECT_FALSE(hero().isAIActive());
}

TEST_F(FightingUITest, QuestionWhetherToLeaveClosesWithTheHud)
{
	tap("btnExit");
	ASSERT_TRUE(isAlertActive());
	the<Huds>().nullMode(); // a story begins
	EXPECT_FALSE(isAlertActive());
}

TEST_F(FightingUITest, ReleasingAHeldKeyDoesNotCloseANewAlert)
{
	// The key goes down before the alert opens and up afterwards, so its release must not count as
	// an answer to the alert.
	the<Input>().padDown("buttonBack");
	tick(0.1);
	showAlert(AlertOK{.content = "?"});
	tick(0.1);
	the<Input>().padUp("buttonBack");
	tick(0.1);
	EXPECT_EQ(alertText(), "?");
	hideAlert();

	// A complete press while no alert is open still brings one up.
	pressPadButton("buttonBack");
	EXPECT_TRUE(isAlertActive());
}

TEST_F(FightingUITest, KeyHeldWhileLeavingTheMapDoesNotStartAutoBattle)
{
	// The key stays down while the map changes, and must not be taken for a new press afterwards.
	the<Input>().padDown("buttonStart");
	tick(0.1);
	the<BattleCourse>().nextDungeon();
	tick(0.1);
	EXPECT_FALSE(hero().isAIActive());
}

TEST_F(FightingUITest, ShowsTheHerosHealthAndForce)
{
	// 5000 less 1000.5 is 3999.5, which is shown as 4000.
	hero().changeHp(-1000.5);
	hero().updateHpDisplay();
	hero().attr.force = 12;
	hero().updateForceDisplay();

	EXPECT_EQ(hud.node<Label>("ttfRoleHpVal").text(), "4000/5000");
	EXPECT_EQ(hud.node<Label>("ttfRoleForceVal").text(), "12/200");
	const Node &life = *hud.blockWithTag(HERO_BLOCK).requireChild(21).children()[0];
	EXPECT_EQ(dynamic_cast<Gauge &>(*life.children()[0]).percent(), 100); // the lost part drains slowly
}

TEST_F(FightingUITest, BossHealthBarHasPriorityOverOtherEnemies)
{
	constexpr int BANDIT = 42000001, SOLDIER = 42000002, BOSS = 42000101;
	const auto &monsters = the<MonsterCfg>();
	const auto bandit = Monster::create(BANDIT), boss = Monster::create(BOSS);
	bandit->setInstID(ObjId(90001));
	boss->setInstID(ObjId(90002));
	const auto reportHit = [&](Monster &victim) { hud.battleEventListener({EventType::eBattleHit, &victim, &hero()}); };
	const auto reportHealthChange = [&](Monster &monster) { // without an attack by the hero
		hud.battleEventListener({EventType::eBattleHit, &monster, nullptr});
	};
	Node &enemyBar = *hud.blockWithTag(ENEMY_BLOCK).findChild(1),
		 &bossBar = *hud.blockWithTag(ENEMY_BLOCK).findChild(2);
	const auto &enemyName = dynamic_cast<Label &>(*enemyBar.findChild(10));
	const auto &layers = dynamic_cast<Label &>(*bossBar.findChild(22));

	const int layerCount = monsters.get(BOSS)->hp_tile;
	ASSERT_GE(layerCount, 3);
	// Each layer stands for 1000 health, so with 2500 two full layers lie below the current one.
	// At exactly 1000 there is still one below, and at 999 the number is hidden.
	boss->attr.hpLim = 1000 * layerCount;
	const struct {
		double hp;
		const char *layersBelow; // number of layers below the current one
	} cases[] = {{1e15, "x5"}, {2500, "x2"}, {1500, "x1"}, {1000, "x1"}, {999, ""}}; // 1e15: above the maximum
	for(auto &expected : cases) {
		boss->attr.hp = expected.hp;
		reportHit(*boss);
		EXPECT_EQ(layers.visible() ? layers.text() : "", expected.layersBelow) << expected.hp;
	}
	EXPECT_EQ(hud.getHitsShow().getTotalHits(), 5);

	reportHit(*bandit);
	// The boss was hit just before, so his bar keeps its place. After 0.6 seconds another enemy
	// may take over.
	EXPECT_TRUE(bossBar.visible() && !enemyBar.visible());
	tick(0.6);
	reportHealthChange(*bandit); // the bar appears, but stays empty
	EXPECT_TRUE(enemyBar.visible() && !bossBar.visible());
	EXPECT_EQ(enemyName.text(), "");
	reportHit(*bandit);
	EXPECT_EQ(enemyName.text(), monsters.get(BANDIT)->name);

	bandit->attr.hp = 0;
	reportHit(*bandit);
	tick(0.6);
	EXPECT_FALSE(enemyBar.visible());
	// Five hits on the boss and three on the bandit. The changes reported without an attacker are
	// not counted.
	EXPECT_EQ(hud.getHitsShow().getTotalHits(), 8);

	const auto soldier = Monster::create(SOLDIER);
	soldier->setInstID(ObjId(90003));
	reportHealthChange(*soldier);
	EXPECT_EQ(enemyName.text(), monsters.get(SOLDIER)->name);

	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, int64_t(0)); // the next map uses the same ids again
	EXPECT_FALSE(enemyBar.visible());
	// The bandit now has the id that the bar showed last. If the bar still relied on that id, it
	// could keep the soldier's name.
	bandit->setInstID(soldier->getInstID());
	reportHit(*bandit);
	EXPECT_EQ(enemyName.text(), monsters.get(BANDIT)->name);

	the<Scene>().objJoinScene(soldier);
	reportHit(*soldier);
	tick(0.1);
	EXPECT_TRUE(enemyBar.visible());
	the<Scene>().objLeaveScene(*soldier); // the monster leaves without being defeated
	tick(0.1);
	EXPECT_FALSE(enemyBar.visible());
}

// One attack defeats another enemy and then hits the burning one.
TEST_F(FightingUITest, BuffIconStaysWhenAnotherEnemyIsDefeated)
{
	constexpr int BANDIT = 42000001, BURNS = 4;
	const auto burningBandit = Monster::create(BANDIT), otherBandit = Monster::create(BANDIT);
	the<Scene>().objJoinScene(burningBandit);
	the<Scene>().objJoinScene(otherBandit);
	const Node &buffIcon = *hud.node("monBuffIconsMarker1").children()[0];
	const auto reportHit = [&](Monster &victim) { hud.battleEventListener({EventType::eBattleHit, &victim, &hero()}); };

	burningBandit->buffs.add(hero().getInstID(), *the<SkillCfg>().getSkillBuff(BURNS), hero());
	reportHit(*burningBandit);
	tick(0.1);
	EXPECT_TRUE(buffIcon.visible());

	otherBandit->attr.hp = 0;
	reportHit(*otherBandit);
	// Both hits come without a tick between them, so the defeat of one enemy must not clear the
	// icon of the other.
	reportHit(*burningBandit);
	tick(0.1);
	EXPECT_TRUE(buffIcon.visible());

	burningBandit->attr.hp = 0;
	// Now the burning enemy himself is defeated, and his icon goes at once.
	reportHit(*burningBandit);
	EXPECT_FALSE(buffIcon.visible());
}

// Only in the camp war does the monsters' bar also show players.
TEST_F(FightingUITest, HealthBarInCampWarShowsTheEnemyWhoWasHitLast)
{
	constexpr int BANDIT = 42000001, BATTLEFIELD = 5000008;
	the<SceneCfg>().load();
	the<Game>().setSceneID(BATTLEFIELD);
	const auto bandit = Monster::create(BANDIT);
	const auto defender = std::make_shared<Role>(hero().mResId);
	defender->setName("defender", {});
	// With 0 health he would count as defeated, and the bar would not stay.
	defender->attr.hp = defender->attr.hpLim = 100;
	the<Scene>().objJoinScene(bandit);
	the<Scene>().objJoinScene(defender);

	const Node &bar = *hud.blockWithTag(ENEMY_BLOCK).findChild(1);
	const auto shownNameAfterHit = [&](Obj &victim) {
		hud.battleEventListener({EventType::eBattleHit, &victim, &hero()});
		tick(0.1);
		return bar.visible() ? dynamic_cast<Label &>(*bar.findChild(10)).text() : "";
	};
	const std::string banditName = the<MonsterCfg>().get(BANDIT)->name;
	// Monster and player take turns, so the bar has to switch in both directions.
	EXPECT_EQ(shownNameAfterHit(*bandit), banditName);
	EXPECT_EQ(shownNameAfterHit(*defender), "defender");
	EXPECT_EQ(shownNameAfterHit(*bandit), banditName);
	EXPECT_EQ(shownNameAfterHit(*defender), "defender");

	// The bar shows the defender now, so it must stay when the bandit leaves.
	the<Scene>().objLeaveScene(*bandit);
	tick(0.1);
	EXPECT_TRUE(bar.visible());
}

TEST_F(FightingUITest, CountdownShowsTheTimeToTheStartAndEndOfAFight)
{
	const auto shownCountdown = [&] { // its title and the four digits
		std::string shownText = hud.node<Label>("ttfCountDownTimeInfo").text();
		// Goes from the highest place to the lowest: two digits for the minutes, then two for the
		// seconds. A digit is recognised by comparing the sprite's frame with the ten number
		// pictures.
		for(const char *place : {"time_count_down_4", "time_count_down_3", "time_count_down_2", "time_count_down_1"})
			for(char digit = '0'; digit <= '9'; digit++) {
				const std::string picture = std::string("common_num_yellow_") + digit + ".png";
				if(hud.node<Sprite>(place).frame() == the<Frames>().find(picture))
					shownText += digit;
			}
		return findVisibleNode("CountDownNode") ? shownText : "";
	};

	EXPECT_EQ(shownCountdown(), "");
	hud.startCountDown("距开战", 65);
	// 65 less 2.1 is 62.9 seconds, which is rounded up to 63 and shown as 0103.
	tick(2.1);
	EXPECT_EQ(shownCountdown(), "距开战0103");

	// 754 seconds are 12 minutes and 34 seconds. The new countdown replaces the running one.
	hud.startCountDown("距结束", 754);
	EXPECT_EQ(shownCountdown(), "距结束1234");

	// Stopping leaves the panel visible with zeros, while a start with 0 seconds hides it.
	hud.stopCountDown();
	tick(2);
	EXPECT_EQ(shownCountdown(), "距结束0000");
	hud.startCountDown("距结束", 0);
	EXPECT_EQ(shownCountdown(), "");
}

TEST_F(FightingUITest, PanelsDependOnTheSceneType)
{
	const struct {
		int scene;
		bool showsChat, canHideOthers;
	} cases[] = {{SceneType::stCopy, false, false},
				 {SceneType::stWorldBoss, true, true},
				 {SceneType::stTeamDungeon, true, false},
				 {SceneType::stGuildBoss, true, true}};
	for(auto &expected : cases) {
		// Building this object sets the panels for the scene type. It lives until the end of the
		// loop body, so the checks run while it exists.
		const ScenePanels panels(hud, expected.scene);
		EXPECT_EQ(hud.node("nodeChatBox").visible(), expected.showsChat) << expected.scene;
		EXPECT_EQ(hud.node("btnHideOther").visible(), expected.canHideOthers) << expected.scene;
	}
}
