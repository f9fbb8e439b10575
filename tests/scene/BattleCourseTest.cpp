#include "scene/BattleCourse.h"
#include "GameTest.h"
#include "battle/BattleEvent.h"
#include "battle/show/HitsShow.h"
#include "config/Registry.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/DungeonCfg.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "hud/FightingUI.h"
#include "hud/HudTimers.h"
#include "net/messages/pt_12.h"
#include "scene/AreaFight.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

namespace {
constexpr int BANDIT = 42000001, LAST_OF_ONE = 41000201, FIRST_OF_TWO = 41000209;

class BattleCourseTest : public GameTest {
protected:
	BattleCourseTest() { enterGame(); }

	// Goes to the last area of the barrier's first map and removes the monsters of its last wave.
	void enterLastWave(int barrierId)
	{
		enterBarrier(barrierId);
		auto &map = the<MapLayer>();
		while(map.getNextArea())
			map.goNextArea();
		while(map.waves.checkNextWaveInCurArea()) {
		}
		for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
			the<Scene>().objLeaveScene(*monster);
	}
	Monster &addBandit() { return addMonster(BANDIT); }
	Monster &addMonster(int id)
	{
		const auto monster = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, id));
		monster->actArea = the<Scene>().areas.current;
		monster->setPosition(monster->actArea->x + 500, monster->actArea->y + 20);
		the<Scene>().objJoinScene(monster);
		return *monster;
	}
	void defeat(Monster &monster)
	{
		monster.setHp(0);
		the<Scene>().events({EventType::eBattleHit, &monster, the<Game>().getMainRole()});
	}
	void replaceWithEmptyMap(int scene, const std::string &areas = {})
	{
		files.write("map/" + std::to_string(scene) + ".tmx",
					"<map width=\"5\" height=\"4\" tilewidth=\"480\" tileheight=\"160\"><objectgroup name=\"area\">" +
						areas + "</objectgroup></map>");
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
	}
	MainRole &hero() { return *the<Game>().getMainRole(); }
	BattleCourse &course = the<BattleCourse>();
	BattleOutcome &outcome = the<BattleOutcome>();
};
}

// Automatic battle was on when the hero transformed. It must not resume when he turns back.
TEST_F(BattleCourseTest, TransformedHeroTurnsBackForHisVictoryPose)
{
	constexpr int BOSS = 42000101;
	enterLastWave(LAST_OF_ONE);
	hero().brain->start();
	hero().changeBody(BOSS, 60);
	ASSERT_TRUE(wait([&] { return hero().isBodyChanged(); }));

	Monster &target = addBandit(); // for the automatic battle
	target.setHp(1);
	bool hasPosed = false;
	outcome.victory([&] { hasPosed = true; });
	EXPECT_TRUE(wait([&] { return hasPosed; }));
	EXPECT_FALSE(hero().isBodyChanged() || hero().brain->isActive());
}

// An item that transforms the hero may lie where he poses.
TEST_F(BattleCourseTest, HeroCannotTransformDuringHisVictoryPose)
{
	enterLastWave(LAST_OF_ONE);
	bool hasPosed = false;
	outcome.victory([&] { hasPosed = true; });
	hero().changeBody(42000101, 60);
	EXPECT_TRUE(wait([&] { return hasPosed; }));
	EXPECT_FALSE(hero().isBodyChanged());
}

TEST_F(BattleCourseTest, LeavingDuringTheVictoryPoseCancelsItsCallback)
{
	server().ignoreMessage<LeaveDungeon>(); // leaving takes long: the server doesn't answer
	enterBarrier(LAST_OF_ONE);
	bool isCallbackCalled = false;
	outcome.victory([&] { isCallbackCalled = true; });
	outcome.returnToTown();
	course.nextDungeon(); // as a portal does
	tick(5);
	EXPECT_FALSE(isCallbackCalled);
	EXPECT_EQ(server().countReceived<RequestBarrierRewards>(), 0);
}

// If the floor were reported as passed, the server would send the player to the next floor instead of to town.
TEST_F(BattleCourseTest, LeavingAClearedTowerFloorIsNotReportedAsVictory)
{
	constexpr int FLOOR = 5001001;
	server().ignoreMessage<LeaveDungeon>();
	the<SceneEntry>().enterScene(FLOOR, {}, [] {});
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	course.readyToNextArea();
	outcome.returnToTown();
	tick(5);
	EXPECT_EQ(server().countReceived<ReportTowerFloorWon>(), 0);
}

// The boss's followers die with him, but only after a while. The time limit must not run out meanwhile.
TEST_F(BattleCourseTest, DefeatingTheBossStopsTheTimeLimit)
{
	constexpr int FLOOR = 5001010, BOSS = 42000113;
	the<SceneEntry>().enterScene(FLOOR, {}, [] {});
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	the<HudTimers>().createTimer(TimerType::eTower, 60, {});
	addBandit();
	defeat(addMonster(BOSS));
	EXPECT_FALSE(the<HudTimers>().getTimerUIByType(TimerType::eTower));
}

TEST_F(BattleCourseTest, VictoryClosesTheQuestionWhetherToLeave)
{
	enterLastWave(LAST_OF_ONE);
	Monster &lastMonster = addBandit();

	tap("btnExit");
	EXPECT_TRUE(isAlertActive());
	defeat(lastMonster);
	EXPECT_FALSE(isAlertActive());

	course.nextDungeon();
	tap("btnExit"); // during the victory pose
	EXPECT_TRUE(isAlertActive());
	EXPECT_TRUE(wait([] { return !isAlertActive(); })); // the alert closes without an answer
}

TEST_F(BattleCourseTest, OnlyTheLastHitOfALevelIsInSlowMotion)
{
	const struct {
		int barrier;
		bool isLastMap;
	} cases[] = {{FIRST_OF_TWO, false}, {LAST_OF_ONE, true}};
	for(auto &expected : cases) {
		enterLastWave(expected.barrier);
		Monster &firstBandit = addBandit(), &lastBandit = addBandit();
		defeat(firstBandit);
		EXPECT_FALSE(outcome.isPassed());
		defeat(lastBandit);
		EXPECT_EQ(outcome.isPassed(), expected.isLastMap) << expected.barrier;
		EXPECT_EQ(the<Theatre>().timeScale() < 1, expected.isLastMap);
		EXPECT_EQ(hero().invulnerable.isRunning(), expected.isLastMap);
		the<GameSpeed>().slowDownEnd();
	}

	the<Scene>().events({EventType::eMainRoleDeath, &hero()}); // no defeat: the barrier is already won
	tick(1);
	EXPECT_EQ(server().countReceived<ReportBarrierLost>(), 0);
}

TEST_F(BattleCourseTest, ClearedAreaOpensTheNextUnlessTheBattleIsLost)
{
	enterLastWave(LAST_OF_ONE);
	Monster &firstBandit = addBandit(), &secondBandit = addBandit();
	the<Scene>().events({EventType::eMonsterDeath, &firstBandit});
	EXPECT_FALSE(course.getIsReadyToNextArea()); // both monsters are still there

	the<Scene>().objLeaveScene(firstBandit);
	the<Scene>().objLeaveScene(secondBandit);
	outcome.alreadyFailed();
	the<AreaFight>().killMonster();
	EXPECT_FALSE(course.getIsReadyToNextArea());

	outcome.resetForBattle();
	the<AreaFight>().killMonster();
	EXPECT_TRUE(course.getIsReadyToNextArea());

	tick();
	EXPECT_TRUE(course.isPendingNextDungeon()); // it was the last area
	EXPECT_TRUE(outcome.isPassed()); // so projectiles in the air can't kill the hero any more

	the<AreaFight>().killMonster();
	course.readyToNextArea(); // for example, an escorted NPC also escapes
	tick(0.2);
	EXPECT_EQ(server().countReceived<RequestBarrierRewards>(), 1);
}

TEST_F(BattleCourseTest, DeadHeroCannotEnterTheNextMap)
{
	enterLastWave(FIRST_OF_TWO);
	hero().forceDeath();
	course.nextDungeon();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonFailUI"); }));
	EXPECT_EQ(the<DungeonController>().getCurBarrierOrder(), 1);
}

// The next wave comes when the timer runs out, even if monsters of the last one are still alive.
TEST_F(BattleCourseTest, NextMonsterWaveComesWhenItsTimerRunsOut)
{
	constexpr int BRIDGE = 41000208;
	enterBarrier(BRIDGE);
	const auto &map = the<MapLayer>();
	ASSERT_GT(map.getMonWaveTimer(), 0);
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	EXPECT_TRUE(wait([&] { return map.waves.get_cur_monster_wave() == 2; }, map.getMonWaveTimer() + 3));
}

TEST_F(BattleCourseTest, RecordsTimeComboAndHitsOfEachArea)
{
	enterBarrier(LAST_OF_ONE);
	auto &dungeon = the<DungeonController>();
	const int initialMonsters = the<Scene>().areaMonsterNum();
	HitsShow &combo = the<Huds>().get<FightingUI>()->getHitsShow();
	hero().updateHpDisplay(); // counts as a hit taken; only a hit on an enemy starts the clock
	tick(3);

	combo.inc();
	combo.inc();
	the<Scene>().events({EventType::eBattleHit, &hero()});
	tick(10.2);
	dungeon.storeEvaluationPerArea();
	tick(5);
	dungeon.storeEvaluationPerArea();

	ASSERT_EQ(dungeon.getFightRecordsByArea().size(), 2);
	const AreaRecord &firstArea = dungeon.getFightRecordsByArea()[0], &secondArea = dungeon.getFightRecordsByArea()[1];
	EXPECT_GT(initialMonsters, 0);
	EXPECT_GE(firstArea.monsters, initialMonsters);
	EXPECT_EQ(firstArea.seconds, 11);
	EXPECT_EQ(firstArea.maxCombo, 2);
	EXPECT_EQ(firstArea.hits, 2);
	EXPECT_GE(firstArea.hitsTaken, 1);
	EXPECT_EQ(secondArea.hits, 0);
	EXPECT_EQ(dungeon.getDungeonScore().battleUsedTime, firstArea.seconds + secondArea.seconds);
}

TEST_F(BattleCourseTest, NewHeroIsNotHealedBetweenTheFirstDungeons)
{
	constexpr int DUNGEONS[] = {41000200, 41000201, 41000202};
	files.write("ini/registry.ini", "[scene.create_role_dungeon_ids]\nvalue=[[41000200,41000201,41000202]]\n");
	the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/armature/"});
	the<Registry>().load();

	auto &controller = the<DungeonController>();
	const auto isSceneComplete = [] { return the<SceneEntry>().isEnterSceneCompleted(); };

	the<SceneEntry>().enterScene(DUNGEONS[0], {}, [] {});
	ASSERT_TRUE(wait(isSceneComplete, 30));
	EXPECT_EQ(hero().attr.hp, hero().attr.hpLim);
	EXPECT_FALSE(controller.isLastDungeon());

	hero().setHp(7);
	for(int nextDungeon : {DUNGEONS[1], DUNGEONS[2]}) {
		EXPECT_EQ(controller.getNextCreateRoleDungeon(the<Game>().getSceneID()), nextDungeon);
		the<SceneEntry>().enterScene(nextDungeon, {}, [] {});
		ASSERT_TRUE(wait(isSceneComplete, 30));
		EXPECT_EQ(hero().attr.hp, 7);
		EXPECT_EQ(controller.isLastDungeon(), nextDungeon == DUNGEONS[2]);
	}
}

TEST_F(BattleCourseTest, LevelWithoutMonstersIsWon)
{
	replaceWithEmptyMap(the<DungeonCfg>().getBaseDungeon(LAST_OF_ONE, 1)->scene_res_id);
	the<DungeonController>().enterDungeon(LAST_OF_ONE, 1);
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 30));
	errors.clear(); // errors about the changed map
}

TEST_F(BattleCourseTest, LevelWhoseSecondMapHasNoMonstersIsWon)
{
	constexpr int WITHOUT_A_STORY = 41010105;
	enterBarrier(WITHOUT_A_STORY);
	replaceWithEmptyMap(the<DungeonCfg>().getBaseDungeon(WITHOUT_A_STORY, 2)->scene_res_id);
	course.nextDungeon();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 30));
	errors.clear();
}

// Otherwise the area would end when the hero has gone as far in town, and he couldn't go back there any more.
TEST_F(BattleCourseTest, AreaWithoutAFightDoesNotEndInTown)
{
	constexpr int TOWN = 40010001;
	replaceWithEmptyMap(the<DungeonCfg>().getBaseDungeon(LAST_OF_ONE, 1)->scene_res_id,
						"<object name=\"a\" x=\"0\" y=\"485\" width=\"2400\" height=\"100\"><properties>"
						"<property name=\"emptyArea\" value=\"1000\"/></properties></object>");
	enterBarrier(LAST_OF_ONE);
	the<SceneEntry>().enterScene(TOWN, {}, [] {});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	hero().setPosition(1500, hero().position().y);
	tick();
	EXPECT_TRUE(course.isStayingInArea());
	errors.clear(); // errors about the changed map
}

// Monsters beside the road aren't counted, so each kill would look like the last one.
TEST_F(BattleCourseTest, KillsBesideAnEndlessRoadDoNotClearTheArea)
{
	constexpr int ROAD = 5002001;
	the<SceneEntry>().enterScene(ROAD, {}, [] {});
	ASSERT_TRUE(wait([] { return the<MapView>().getMapMode() == MapMode::eInfinite; }));
	Monster &bandit = addBandit();
	bandit.actArea = Rect{0, 0, 10, 10};
	defeat(bandit);
	the<Scene>().events({EventType::eMonsterDeath, &bandit});
	EXPECT_FALSE(outcome.isPassed() || course.getIsReadyToNextArea());
}

// The hero runs without his general, and automatic battle is switched off.
TEST_F(BattleCourseTest, AllyRejoinsTheFightAfterTheHeroRanAhead)
{
	constexpr int SLOPE = 41000303, GENERAL = 42005001;
	enterBarrier(SLOPE);
	for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
		the<Scene>().objLeaveScene(*monster);

	const auto general = createAssistNPC(hero().position(), GENERAL, {.joins = true});
	general->brain->start();
	hero().brain->start();
	FightingUI::setAutofightMarkVisible(true);

	const int loop = the<MapLayer>().goNextArea();
	the<MapView>().prepareLoopMap(loop);
	hero().setPosition(the<MapLayer>().loops.getLoopStartPoint(loop).value());

	ASSERT_TRUE(wait([] { return the<MapView>().getMapMode() == MapMode::eInfinite; }, 30));
	EXPECT_FALSE(findVisibleNode("sprAutofight"));
	hero().attr.hp = hero().attr.hpLim = 1e6;
	ASSERT_TRUE(wait([] { return the<MapView>().isLoopMapEnd(); }, 60));
	EXPECT_EQ(general->actArea, the<Scene>().areas.current);
}

TEST_F(BattleCourseTest, DungeonPortalWorksWhenTheHeroTransformsInside)
{
	constexpr int PORTAL = 46000021, BOSS = 42000101;
	enterLastWave(LAST_OF_ONE);
	const auto portal = the<ObjMgr>().create(ObjType::ePortal, PORTAL);
	portal->setPosition(hero().position());
	the<Scene>().objJoinScene(portal);
	ASSERT_TRUE(wait([&] { return the<ScreenLock>().isLocked(); }));
	hero().changeBody(BOSS, 60);
	EXPECT_TRUE(wait([&] { return course.isPendingNextDungeon(); }, 5));
	EXPECT_FALSE(the<ScreenLock>().isLocked() || hero().mIgnoreJs || hero().getOriginalBody().mIgnoreJs);
}

// As after a lost connection, the player is back in town without having left the barrier.
TEST_F(BattleCourseTest, PickedUpWeaponIsLostAfterLeavingTheLevel)
{
	constexpr int CLUB = 47000001, TOWN = 40010001;
	enterBarrier(LAST_OF_ONE);
	hero().changeWeapon(CLUB, 3);
	the<SceneEntry>().enterScene(TOWN, {}, [] {});
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	enterBarrier(LAST_OF_ONE);
	EXPECT_NE(hero().getNormalAttackId(), the<ChangeWeaponCfg>().get(CLUB)->skillId);
}

TEST_F(BattleCourseTest, HeroAlsoRunsWithThePickedUpWeapon)
{
	constexpr int CLUB = 47000001;
	const auto runningPictures = [&] {
		hero().restartAnimation("run");
		return hero().getArmature()->pictureCorners();
	};
	enterBarrier(LAST_OF_ONE);
	const auto withOwnWeapon = runningPictures();
	hero().changeWeapon(CLUB, 3);
	EXPECT_NE(runningPictures(), withOwnWeapon);
	hero().dropWeapon();
	EXPECT_EQ(runningPictures(), withOwnWeapon);
}

TEST_F(BattleCourseTest, HerosDeathIsReportedToTheServer)
{
	enterBarrier(LAST_OF_ONE);
	hero().forceDeath();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonFailUI"); }));
	tick(0.2);
	EXPECT_EQ(server().lastReceived<ReportBarrierLost>()->barrier_id, LAST_OF_ONE);
}

// Poison may kill the last enemy after the hero's death.
TEST_F(BattleCourseTest, DeadHeroCannotWinAfterwards)
{
	enterLastWave(LAST_OF_ONE);
	Monster &lastMonster = addBandit();
	hero().forceDeath();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonFailUI"); }));

	defeat(lastMonster);
	lastMonster.forceDeath();
	tick(10);
	EXPECT_FALSE(outcome.isPassed());
	EXPECT_EQ(server().countReceived<RequestBarrierRewards>(), 0);
	EXPECT_FALSE(the<Screens>().findScreen("DungeonResultUI"));
}

// The hero fights through all areas and waves to the result screen, without any input.
TEST_F(BattleCourseTest, AutomaticBattleWinsALevel)
{
	enterBarrier(LAST_OF_ONE);
	hero().attr.total_attack *= 5;
	hero().brain->start();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 180));
	EXPECT_EQ(server().lastReceived<RequestBarrierRewards>()->barrier_id, LAST_OF_ONE);
}
