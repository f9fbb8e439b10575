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

class FightingUITest : public BrawlHeroTest {
protected:
	bool isButtonVisible(int tag) const { return hud.blockWithTag(4000).findChild(tag)->visible(); }
	FightingUI &hud = *the<Huds>().get<FightingUI>();
};

TEST_F(FightingUITest, PickedUpWeaponReplacesTheSkillButtons)
{
	EXPECT_TRUE(isButtonVisible(1002) && isButtonVisible(1005));
	EXPECT_FALSE(isButtonVisible(1000) || isButtonVisible(1006) || isButtonVisible(1007));
	hero().changeWeapon(CLUB, 3);
	EXPECT_TRUE(isButtonVisible(1000));
	EXPECT_FALSE(isButtonVisible(1002));
	const auto uses = [&] { return dynamic_cast<Label *>(hud.node("nodeButtonCenter").children()[1]); };
	EXPECT_EQ(uses()->text(), "x 3");
	pressPadButton("buttonB");
	EXPECT_EQ(uses()->text(), "x 2");
	tick(1);
	tap(*hud.blockWithTag(4000).findChild(1000)->findChild(0)); // drops the weapon
	tick(0.1);
	EXPECT_FALSE(isButtonVisible(1000) || uses()->visible());
	EXPECT_TRUE(isButtonVisible(1002));
}

// A story between two maps of a barrier removes the HUD, and the next map creates a new one.
TEST_F(FightingUITest, NewHudStillShowsThePickedUpWeapon)
{
	hero().changeWeapon(CLUB, 3);
	const auto next = std::make_shared<FightingUI>();
	EXPECT_TRUE(next->blockWithTag(4000).findChild(1000)->visible());
	EXPECT_EQ(dynamic_cast<Label *>(next->node("nodeButtonCenter").children()[1])->text(), "x 3");
}

TEST_F(FightingUITest, SkillButtonOfAnAllyDisappearsWhenHeLeaves)
{
	constexpr int GENERAL = 42000101, SKILL = 30902;
	const auto general = AssistNPC::create(GENERAL);
	the<Scene>().objJoinScene(general);
	hero().followers->addFollower(*general);
	general->setSpecialSkillInfo(SKILL, 1);
	EXPECT_TRUE(isButtonVisible(1007));
	general->removeSelf();
	EXPECT_FALSE(isButtonVisible(1007));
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

TEST_F(FightingUITest, ReleasingAHeldKeyDoesNotCloseANewAlert)
{
	the<Input>().padDown("buttonBack");
	tick(0.1);
	showAlert(AlertOK{.content = "?"});
	tick(0.1);
	the<Input>().padUp("buttonBack");
	tick(0.1);
	EXPECT_EQ(alertText(), "?");
	hideAlert();
	pressPadButton("buttonBack");
	EXPECT_TRUE(isAlertActive());
}

TEST_F(FightingUITest, KeyHeldWhileLeavingTheMapDoesNotStartAutoBattle)
{
	the<Input>().padDown("buttonStart");
	tick(0.1);
	the<BattleCourse>().nextDungeon();
	tick(0.1);
	EXPECT_FALSE(hero().isAIActive());
}

TEST_F(FightingUITest, ShowsTheHerosHealthAndForce)
{
	hero().changeHp(-1000.5);
	hero().updateHpDisplay();
	hero().attr.force = 12;
	hero().updateForceDisplay();
	EXPECT_EQ(hud.node<Label>("ttfRoleHpVal").text(), "4000/5000");
	EXPECT_EQ(hud.node<Label>("ttfRoleForceVal").text(), "12/200");
	const Node &life = *hud.blockWithTag(1000).requireChild(21).children()[0];
	EXPECT_EQ(dynamic_cast<Gauge &>(*life.children()[0]).percent(), 100); // the lost part drains slowly
}

TEST_F(FightingUITest, BossHealthBarHasPriorityOverOtherEnemies)
{
	constexpr int BANDIT = 42000001, OTHER = 42000002, BOSS = 42000101;
	const auto bandit = Monster::create(BANDIT), boss = Monster::create(BOSS);
	bandit->setInstID(ObjId(90001));
	boss->setInstID(ObjId(90002));
	const auto hit = [&](Monster &whom, bool byHero = true) {
		hud.battleEventListener({EventType::eBattleHit, &whom, byHero ? &hero() : nullptr});
	};
	Node &common = *hud.blockWithTag(2000).findChild(1), &big = *hud.blockWithTag(2000).findChild(2);
	auto &layers = dynamic_cast<Label &>(*big.findChild(22));
	const int count = the<MonsterCfg>().get(BOSS)->hp_tile;
	ASSERT_GE(count, 3);
	boss->attr.hpLim = 1000 * count;
	const struct {
		double hp;
		const char *left; // number of layers below the current one
	} cases[] = {{1e15, "x5"}, {2500, "x2"}, {1500, "x1"}, {1000, "x1"}, {999, ""}}; // 1e15: above the maximum
	for(auto &it : cases) {
		boss->attr.hp = it.hp;
		hit(*boss);
		EXPECT_EQ(layers.visible() ? layers.text() : "", it.left) << it.hp;
	}
	EXPECT_EQ(hud.getHitsShow().getTotalHits(), 5);
	hit(*bandit);
	EXPECT_TRUE(big.visible() && !common.visible());
	tick(0.6);
	hit(*bandit, false); // health changes without an attack: the bar appears, but stays empty
	EXPECT_TRUE(common.visible() && !big.visible());
	EXPECT_EQ(dynamic_cast<Label &>(*common.findChild(10)).text(), "");
	hit(*bandit);
	EXPECT_EQ(dynamic_cast<Label &>(*common.findChild(10)).text(), the<MonsterCfg>().get(BANDIT)->name);
	bandit->attr.hp = 0;
	hit(*bandit);
	tick(0.6);
	EXPECT_FALSE(common.visible());
	EXPECT_EQ(hud.getHitsShow().getTotalHits(), 8);
	const auto other = Monster::create(OTHER); // its health changes without an attack by the hero
	other->setInstID(ObjId(90003));
	hit(*other, false);
	EXPECT_EQ(dynamic_cast<Label &>(*common.findChild(10)).text(), the<MonsterCfg>().get(OTHER)->name);
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, int64_t(0)); // the next map uses the same ids again
	EXPECT_FALSE(common.visible());
	bandit->setInstID(other->getInstID());
	hit(*bandit);
	EXPECT_EQ(dynamic_cast<Label &>(*common.findChild(10)).text(), the<MonsterCfg>().get(BANDIT)->name);
	the<Scene>().objJoinScene(other);
	hit(*other);
	tick(0.1);
	EXPECT_TRUE(common.visible());
	the<Scene>().objLeaveScene(*other); // the monster leaves without being defeated
	tick(0.1);
	EXPECT_FALSE(common.visible());
}

// One attack defeats another enemy and then hits the burning one.
TEST_F(FightingUITest, BuffIconStaysWhenAnotherEnemyIsDefeated)
{
	constexpr int BANDIT = 42000001, BURNS = 4;
	const auto burning = Monster::create(BANDIT), other = Monster::create(BANDIT);
	for(auto &it : {burning, other})
		the<Scene>().objJoinScene(it);
	const Node &state = *hud.node("monBuffIconsMarker1").children()[0];
	const auto hit = [&](Monster &whom) { hud.battleEventListener({EventType::eBattleHit, &whom, &hero()}); };
	burning->buffs.add(hero().getInstID(), *the<SkillCfg>().getSkillBuff(BURNS), hero());
	hit(*burning);
	tick(0.1);
	EXPECT_TRUE(state.visible());
	other->attr.hp = 0;
	hit(*other);
	hit(*burning);
	tick(0.1);
	EXPECT_TRUE(state.visible());
	burning->attr.hp = 0;
	hit(*burning);
	EXPECT_FALSE(state.visible());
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
	defender->attr.hp = defender->attr.hpLim = 100;
	for(const std::shared_ptr<Obj> &enemy : {std::shared_ptr<Obj>(bandit), std::shared_ptr<Obj>(defender)})
		the<Scene>().objJoinScene(enemy);
	const Node &bar = *hud.blockWithTag(2000).findChild(1);
	const auto named = [&](Obj &struck) {
		hud.battleEventListener({EventType::eBattleHit, &struck, &hero()});
		tick(0.1);
		return bar.visible() ? dynamic_cast<Label &>(*bar.findChild(10)).text() : "";
	};
	const std::string banditName = the<MonsterCfg>().get(BANDIT)->name;
	EXPECT_EQ(named(*bandit), banditName);
	EXPECT_EQ(named(*defender), "defender");
	EXPECT_EQ(named(*bandit), banditName);
	EXPECT_EQ(named(*defender), "defender");
	the<Scene>().objLeaveScene(*bandit);
	tick(0.1);
	EXPECT_TRUE(bar.visible());
}

TEST_F(FightingUITest, CountdownShowsTheTimeToTheStartAndEndOfAFight)
{
	const auto clock = [&] {
		std::string shown = hud.node<Label>("ttfCountDownTimeInfo").text();
		for(const char *place : {"4", "3", "2", "1"})
			for(char figure = '0'; figure <= '9'; figure++)
				if(hud.node<Sprite>("time_count_down_" + std::string(place)).frame() ==
				   the<Frames>().find(std::string("common_num_yellow_") + figure + ".png"))
					shown += figure;
		return findVisibleNode("CountDownNode") ? shown : "";
	};
	EXPECT_EQ(clock(), "");
	hud.startCountDown("距开战", 65);
	tick(2.1);
	EXPECT_EQ(clock(), "距开战0103");
	hud.startCountDown("距结束", 754);
	EXPECT_EQ(clock(), "距结束1234");
	hud.stopCountDown();
	tick(2);
	EXPECT_EQ(clock(), "距结束0000");
	hud.startCountDown("距结束", 0);
	EXPECT_EQ(clock(), "");
}

TEST_F(FightingUITest, PanelsDependOnTheSceneType)
{
	const struct {
		int scene;
		bool chat, others;
	} cases[] = {{SceneType::stCopy, false, false},
				 {SceneType::stWorldBoss, true, true},
				 {SceneType::stTeamDungeon, true, false},
				 {SceneType::stGuildBoss, true, true}};
	for(auto &it : cases) {
		const ScenePanels panels(hud, it.scene);
		EXPECT_EQ(hud.node("nodeChatBox").visible(), it.chat) << it.scene;
		EXPECT_EQ(hud.node("btnHideOther").visible(), it.others) << it.scene;
	}
}
