#include "battle/BattleAuthority.h"
#include "battle/fighter/Acts.h"
#include "config/tables/SkillCfg.h"
#include "engine/FileSystem.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_24.h"
#include "net/messages/pt_58.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"
#include "server/Hosting.h"
#include "server/Lives.h"
#include "server/Players.h"

namespace {
constexpr ObjId TEAM_DUNGEON{5005001}, FLAGS{5000004}, FINALS{5000015};

const std::string TEAM_DUNGEON_MAP = "map/5005001.tmx";

// The map of the team dungeon with one more object in its list of monsters.
std::string addMonsterToMap(const std::string &object)
{
	std::string map = *readFile(SOURCE_ROOT "/res/" + TEAM_DUNGEON_MAP);
	const std::string listStart = "<objectgroup name=\"monster\">\n";
	map.insert(map.find(listStart) + listStart.size(), object);
	return map;
}
}

TEST_F(HostTest, InvalidMessagesAreReportedAndLaterOnesHandled)
{
	sendToHost(RequestBattleSnapshot{}); // there is no scene yet
	EXPECT_NE(lastLine.find("message 12600"), std::string::npos); // the host logs everything

	host->handleMessages({{4, 999, ""},
						  {4, 999, ""},
						  encodeForHost(CreateBattleScene{ObjId(5)}),
						  encodeForHost(CreateBattleScene{TEAM_DUNGEON}),
						  encodeForHost(CreateBattleScene{FLAGS}),
						  encodeForHost(RequestBattleSnapshot{})});
	const auto errors = messagesFromHost<BattleHostError>();
	ASSERT_EQ(errors.size(), 3u); // repeated errors are reported once
	EXPECT_NE(errors[0].exception.find("unrecognized cmd 999"), std::string::npos);
	EXPECT_NE(errors[2].exception.find("scene alreay created"), std::string::npos);
	EXPECT_FALSE(errors[0].ver.empty());

	ASSERT_EQ(messagesFromHost<BattleSnapshot>().size(), 1u);
	EXPECT_GT(messagesFromHost<BattleSnapshot>()[0].mons.size(), 3u);
}

TEST_F(HostTest, TeamIsNotifiedOfEachWaveAndOfItsVictory)
{
	sendToHost(CreateBattleScene{TEAM_DUNGEON});
	EXPECT_TRUE(messagesFromHost<MonsterAddedToScene>().empty()); // the first monsters are part of the snapshot
	addPlayer(PLAYER, "甲", 1);
	addPlayer(OTHER, "乙", 2);
	sendToHost(RequestBattleSnapshot{2});
	const BattleSnapshot snapshot = messagesFromHost<BattleSnapshot>()[0];
	ASSERT_EQ(snapshot.roles.size(), 1u);
	EXPECT_EQ(snapshot.roles[0].name, "乙");
	EXPECT_EQ(snapshot.roles[0].wing_id, 7);

	sendToHost(SetMonstersActive{0}); // switches off the monsters' AI
	frames.clear();
	const size_t firstWaveSize = killAllMonsters(PLAYER);
	EXPECT_EQ(firstWaveSize, snapshot.mons.size());
	EXPECT_EQ(messagesFromHost<MonsterHurt>().size(), firstWaveSize);

	EXPECT_EQ(messagesFromHost<FighterDied>()[0].killer_instance_id, PLAYER);
	EXPECT_EQ(messagesFromHost<FighterLifeChanged>()[0].hp, 0);
	EXPECT_FALSE(messagesFromHost<MonsterAddedToScene>().empty()); // the second wave
	EXPECT_TRUE(messagesFromHost<HostedAreaCleared>().empty());

	killAllMonsters(PLAYER);
	EXPECT_EQ(messagesFromHost<HostedAreaCleared>().size(), 1u);
	EXPECT_EQ(messagesFromHost<AreaCleared>().size(), 1u);
	EXPECT_TRUE(messagesFromHost<HostedDungeonWon>().empty());

	for(int area = 0; area < 9 && messagesFromHost<HostedDungeonWon>().empty(); area++) {
		sendToHost(EnterNextArea{});
		killAllWaves(PLAYER);
	}
	EXPECT_EQ(messagesFromHost<HostedDungeonWon>().size(), 1u);
}

TEST_F(HostTest, MonsterThatRunsAwayIsReportedAsGone)
{
	files.write(TEAM_DUNGEON_MAP, addMonsterToMap("<object name=\"42000927\" x=\"700\" y=\"560\"/>\n"));
	sendToHost(CreateBattleScene{TEAM_DUNGEON});
	addPlayer(PLAYER, "甲");

	EXPECT_TRUE(messagesFromHost<ObjectLeftScene>().empty());
	runHost(20);
	EXPECT_EQ(messagesFromHost<ObjectLeftScene>().size(), 1u);
}

// Clients run along an endless road before the fight in this area begins. The host has no such road.
TEST_F(HostTest, AreaAfterAnEndlessRoadHasMonsters)
{
	std::string map = *readFile(SOURCE_ROOT "/res/" + TEAM_DUNGEON_MAP);
	const std::string areaName = "name=\"area2\"";
	map.replace(map.find(areaName), areaName.size(), "name=\"1\""); // the name of an endless road
	files.write(TEAM_DUNGEON_MAP, map);

	sendToHost(CreateBattleScene{TEAM_DUNGEON});
	sendToHost(SetMonstersActive{0});
	addPlayer(PLAYER, "甲");
	killAllWaves(PLAYER);
	ASSERT_EQ(messagesFromHost<HostedAreaCleared>().size(), 1u);
	ASSERT_TRUE(messagesFromHost<HostedDungeonWon>().empty());

	frames.clear();
	sendToHost(EnterNextArea{});
	EXPECT_FALSE(messagesFromHost<MonsterAddedToScene>().empty());
	killAllWaves(PLAYER);
	EXPECT_EQ(messagesFromHost<HostedDungeonWon>().size(), 1u);
}

// A round that has already ended must not start the AI of its fighters.
TEST_F(HostTest, KnockoutFightersStartThreeSecondsIntoTheRound)
{
	sendToHost(CreateBattleScene{FINALS});
	addPlayer(PLAYER, "甲");
	addPlayer(OTHER, "乙");
	const DATA_BATTLE_ATTR strong{.hp = 500, .hpLim = 500, .total_attack = 100};
	const auto isFighterActive = [&] {
		bool isActive = false;
		host->runInHostRuntime([&] { isActive = dynamic_cast<Role *>(the<Scene>().findObj(OTHER))->isAIActive(); });
		return isActive;
	};
	const StartKnockoutRound round{.player_a = {.id = PLAYER, .battle_attr = strong, .x = 300, .y = 60},
								   .player_b = {.id = OTHER, .battle_attr = strong, .x = 700, .y = 60, .is_robot = 1}};

	sendToHost(round);
	sendToHost(FinishKnockoutRound{});
	runHost(3.2);
	EXPECT_FALSE(isFighterActive());

	sendToHost(round);
	runHost(2.8);
	EXPECT_FALSE(isFighterActive());
	runHost(0.4);
	EXPECT_TRUE(isFighterActive());

	const SkillBuffRow attackBuff{.buffTargetAttrStr = "Attack", .attrValue = 30, .duration = 6};
	host->runInHostRuntime([&] {
		Obj &hero = *the<Scene>().findObj(PLAYER);
		hero.buffs.add(OTHER, attackBuff, hero);
	});

	sendToHost(round); // buffs end before a new round
	runHost(7);
	host->runInHostRuntime([] { EXPECT_EQ(the<Scene>().findObj(PLAYER)->attr.total_attack, 100); });
}

class FlagBattleTest : public HostTest {
protected:
	FlagBattleTest()
	{
		sendToHost(CreateBattleScene{FLAGS});
		SetFlagBattleTeams teams;
		teams.red_team_info.team_members = {{.player_id = PLAYER}, {.player_id = THIRD}};
		teams.blue_team_info.team_members = {{.player_id = OTHER}};
		sendToHost(teams);
		sendToHost(SetMonstersActive{0});
		addPlayer(PLAYER, "甲");
		addPlayer(OTHER, "乙");
		addPlayer(THIRD, "丙");
	}
	FlagBattleTargets flagState() { return messagesFromHost<FlagBattleTargets>().back(); }
};

TEST_F(FlagBattleTest, TeamLosesWhenItsFlagsAreDestroyed)
{
	ASSERT_EQ(flagState().camp_red_objs.size(), 3u);
	ASSERT_EQ(flagState().camp_blue_objs.size(), 3u);
	for(int place = 0; place < 3; place++) {
		EXPECT_TRUE(messagesFromHost<FlagBattleHostResult>().empty());
		hit(PLAYER, flagState().camp_blue_current_obj, 1e6);
		runHost(5);
	}
	ASSERT_EQ(messagesFromHost<FlagBattleHostResult>().size(), 1u);
	EXPECT_EQ(messagesFromHost<FlagBattleHostResult>()[0].win_camp, CampType::RED);
	EXPECT_EQ(messagesFromHost<FlagBattleHostResult>()[0].result_items.size(), 3u);
	EXPECT_EQ(messagesFromHost<ServerNotice>().size(), 3u);

	sendToHost(FinishFlagBattle{});
	EXPECT_EQ(messagesFromHost<FlagBattleHostResult>().size(), 1u);
}

// This includes a player who was killed by a statue.
TEST_F(FlagBattleTest, RespawnTakesLongerEachTime)
{
	const auto victimHealth = [&] {
		double hp = 0;
		host->runInHostRuntime([&] { hp = the<Scene>().findObj(OTHER)->attr.hp; });
		return hp;
	};

	hit(THIRD, OTHER, 10);
	hit(PLAYER, OTHER, 5000);
	runHost(4.8);
	EXPECT_EQ(victimHealth(), 0);
	runHost(0.4);
	EXPECT_EQ(victimHealth(), 1000);

	std::map<ObjId, FlagBattleFighterScore> scores;
	for(auto &score : messagesFromHost<FlagBattleFighterScore>())
		scores[score.player_id] = score;
	EXPECT_EQ(scores[PLAYER].total_kill, 1);
	EXPECT_EQ(scores[THIRD].total_assist, 1);
	EXPECT_EQ(scores[OTHER].total_bekilled, 1);

	runHost(3);
	hit(flagState().camp_red_objs[0], OTHER, 5000);
	runHost(9);
	EXPECT_EQ(victimHealth(), 0);
	runHost(5);
	EXPECT_EQ(victimHealth(), 1000);
	EXPECT_EQ(messagesFromHost<FlagBattleFighterScore>().back().total_bekilled, 2);

	frames.clear();
	runHost(100); // both kinds of help appear once for each camp, and all players grow stronger
	EXPECT_EQ(messagesFromHost<ItemDropped>().size(), 4u);
	ASSERT_EQ(messagesFromHost<FighterAttributeChanged>().size(), 3u);
	EXPECT_EQ(messagesFromHost<FighterAttributeChanged>()[0].value, 127);
	sendToHost(PickUpItem{PLAYER, messagesFromHost<ItemDropped>()[0].instance_id});
	EXPECT_EQ(messagesFromHost<ItemPickedUp>().size(), 1u);

	hit(PLAYER, OTHER, 5000);
	sendToHost(PickUpItem{OTHER, messagesFromHost<ItemDropped>()[2].instance_id}); // a dead player can't pick up items
	EXPECT_EQ(victimHealth(), 0);
}

// The test server forwards messages between the host and a client, with a delay.
class FollowTest : protected Hosting, public GameTest {
protected:
	FollowTest()
	{
		enterGame();
		setLatency(0); // this test uses its own `delay` instead
	}
	~FollowTest() override { host = nullptr; } // has to end before the client's Runtime

	void runAfterDelay(std::function<void()> callback) { delayedCalls.push_back({now + delay, std::move(callback)}); }
	template <ClientMessage M> void forwardToHost()
	{
		server().answer<M>([this](Player &player, M message) {
			message.instance_id = player.id;
			runAfterDelay([this, message] { sendToHost(message); });
		});
	}
	// Opens a team dungeon on the host, which the hero enters.
	void enterTeamDungeon()
	{
		start();
		sendToHost(CreateBattleScene{TEAM_DUNGEON});
		sendToHost(RequestBattleSnapshot{});
		server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
			player.push(SceneEntered{.scene = request.scene_id,
									 .self = DATA_SCENE_SELF{300, 60},
									 .mons = messagesFromHost<BattleSnapshot>()[0].mons});
		});

		forwardToHost<ReportWalkVelocity>();
		forwardToHost<ReportWalkStopped>();
		forwardToHost<ReportSkillMoveLaunched>();

		the<SceneController>().enterScene(TEAM_DUNGEON.value());
		ASSERT_TRUE(wait([&] { return the<Game>().getSceneID() == TEAM_DUNGEON.value() && the<Scene>().hero(); }));

		MainRole &hero = *the<Game>().getMainRole();
		hero.attr.hp = hero.attr.hpLim = 1e6;
		sendToHost(AddPlayerToScene{{.player_id = hero.getInstID(),
									 .name = "灯影",
									 .career = 1,
									 .gender = 2,
									 .lv = 9,
									 .x = 300,
									 .y = 60,
									 .battle_attr = hero.get_data_battle_attr()},
									1});
	}
	// Places the hero in front of a monster without AI, and returns the monster.
	Obj &standBeforeAMonster()
	{
		enterTeamDungeon();
		runBoth(3);
		sendToHost(SetMonstersActive{0});
		runBoth(1);

		MainRole &hero = *the<Game>().getMainRole();
		Obj &target = *hero.getNearestObj(the<Scene>().findObjsByType(ObjType::eMonster));
		const Vec2 monsterPosition = target.position(); // the host may have stopped the monster at another place
		host->runInHostRuntime(
			[&, id = target.getInstID()] { the<Scene>().findObj(id)->setPosition(monsterPosition); });
		hero.setPosition(monsterPosition - Vec2{70, 0});
		hero.turnRight();
		hero.interruptAndStand();
		runBoth(0.5);
		return target;
	}
	std::map<ObjId, double> monsterHealthOnHost()
	{
		std::map<ObjId, double> healthById;
		host->runInHostRuntime([&] { healthById = monsterHealth(); });
		return healthById;
	}
	// The host's copy of the hero.
	Vec2 heroPositionOnHost()
	{
		Vec2 position;
		const ObjId heroId = the<Game>().getMainRole()->getInstID();
		host->runInHostRuntime([&] { position = the<Scene>().findObj(heroId)->position(); });
		return position;
	}
	ObjState::Value heroStateOnHost()
	{
		ObjState::Value state = ObjState::eNone;
		const ObjId heroId = the<Game>().getMainRole()->getInstID();
		host->runInHostRuntime([&] { state = the<Scene>().findObj(heroId)->getState(); });
		return state;
	}
	// Runs the host and the client, and delivers the messages between them.
	void runBoth(double seconds)
	{
		for(const double end = now + seconds; now < end; now += FRAME) {
			host->tick(FRAME);
			const std::vector<std::string> newFrames = std::exchange(frames, {});
			for(const std::string &frame : newFrames)
				runAfterDelay([this, frame] { forwardToClient(frame); });

			while(!delayedCalls.empty() && delayedCalls.front().time <= now) {
				const std::function<void()> callback = std::move(delayedCalls.front().callback);
				delayedCalls.pop_front();
				callback();
			}
			tick();
		}
	}
	// Waits until the last hits have arrived.
	void waitForLastHits()
	{
		runBoth(1);
		for(int i = 0; i < 10 && monsterHealth() != monsterHealthOnHost(); i++)
			runBoth(0.5);
	}

	double delay = 0; // seconds until a message arrives, in both directions

private:
	struct DelayedCall {
		double time;
		std::function<void()> callback;
	};

	void forwardToClient(const std::string &frame)
	{
		constexpr uint16_t FIRST_HOST_COMMAND = 12600; // from here on, messages are for the game server
		const auto player = server().findPlayerByName("灯影");
		if(player && player->line && commandNumber(frame) < FIRST_HOST_COMMAND)
			player->line->sendBytes(frame);
	}

	double now = 0; // in seconds
	std::deque<DelayedCall> delayedCalls;
};

TEST_F(FollowTest, ClientShowsTheSameFightAsTheHost)
{
	enterTeamDungeon();
	MainRole &hero = *the<Game>().getMainRole();
	const auto healthAtStart = monsterHealth();
	ASSERT_FALSE(healthAtStart.empty());

	hero.AIStart();
	runBoth(25);
	hero.AIStop();
	waitForLastHits();

	EXPECT_EQ(monsterHealth(), monsterHealthOnHost());
	EXPECT_NE(monsterHealth(), healthAtStart);
	EXPECT_NEAR(hero.attr.hp, 1e6, 1e5);
	EXPECT_LT(hero.attr.hp, 1e6); // the monsters strike back
}

// The client shows the hit at once, and gets the host's message about it later.
TEST_F(FollowTest, ClientShowsAPushedMonsterAtTheHostsPosition)
{
	constexpr int GREAT_WAVE = 30302;
	delay = 0.1;
	Obj &target = standBeforeAMonster();
	const float startX = target.position().x;
	the<Scene>().hero()->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(GREAT_WAVE, 1, 1));

	float farthestX = startX;
	for(int i = 0; i < 60; i++) {
		runBoth(1 / 30.0);
		farthestX = std::max(farthestX, target.position().x);
	}
	EXPECT_NEAR(farthestX, startX + 170, 20);
}

// The host throws the hero into the air. He attacks before his client learns of this, so the host receives the attack
// while he is in the air.
TEST_F(FollowTest, HeroThrownIntoTheAirCannotAttackOnTheHost)
{
	constexpr Throw UP{.riseSeconds = 0.3, .height = 100};
	standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();

	host->runInHostRuntime([&, heroId = hero.getInstID()] {
		Obj &heroOnHost = *the<Scene>().findObj(heroId);
		heroOnHost.floatFly(UP);
		heroOnHost.authority().onThrownUp(heroOnHost, UP);
	});
	hero.launchSkillMove(*hero.checkAttackSkill());
	runBoth(1.2);

	EXPECT_EQ(hero.getState(), ObjState::eLAY);
	EXPECT_EQ(heroStateOnHost(), ObjState::eLAY);
}

// The hero was pushed away only on his own client, and attacks again as soon as he stands.
TEST_F(FollowTest, HostAdoptsTheClientsPositionWhenAHeroAttacks)
{
	constexpr float PUSH_DISTANCE = 100;
	standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();

	for(const bool walksFirst : {false, true}) {
		hero.setX(hero.position().x - PUSH_DISTANCE);
		if(walksFirst)
			hero.startWalk({.velocity = {-1, 0}});
		else
			hero.interruptAndStand();
		hero.launchSkillMove(*hero.checkAttackSkill());
		runBoth(0.3);
		EXPECT_NEAR(heroPositionOnHost().x, hero.position().x, 1) << walksFirst;
		runBoth(2);
	}
}

// A hit may happen only on the host or only on the client.
TEST_F(FollowTest, HostAndClientAgreeAfterAHitOnOnlyOneOfThem)
{
	const ObjId monster = standBeforeAMonster().getInstID();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();

	// A hit on the host only
	hero.startWalk({.velocity = {-100, 0}});
	runBoth(0.3);
	hit(monster, hero.getInstID(), 1);
	runBoth(1.5);
	EXPECT_EQ(hero.getState(), ObjState::eWALK);
	EXPECT_NEAR(heroPositionOnHost().x, hero.position().x, 30);

	// A fall on the client only
	hero.collapse({}, 1);
	runBoth(0.8);
	EXPECT_EQ(hero.getState(), ObjState::eLAY);
	EXPECT_NEAR(heroPositionOnHost().x, hero.position().x, 5);
	runBoth(2);

	// A victory pose on the client only
	hero.startWalk({.velocity = {-100, 0}});
	runBoth(0.3);
	hero.victory({});
	runBoth(0.8);
	EXPECT_NEAR(heroPositionOnHost().x, hero.position().x, 5);
}

TEST_F(FollowTest, HostStopsTheHeroAtAnEdgeKnownOnlyToHisClient)
{
	constexpr float DISTANCE_TO_EDGE = 100;
	const ObjId monster = standBeforeAMonster().getInstID();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	const auto distanceToHost = [&] { return std::abs(heroPositionOnHost().x - hero.position().x); };

	hero.subArea = Rect{hero.position().x - DISTANCE_TO_EDGE, 0, 2 * DISTANCE_TO_EDGE, 600};
	hero.startWalk({.velocity = {-200, 0}});
	runBoth(2);
	EXPECT_LT(distanceToHost(), 5);

	hit(monster, hero.getInstID(), 1);
	runBoth(2);
	EXPECT_LT(distanceToHost(), 5)
		<< "after a hit at the edge, the hero is still at the same position on host and client";

	hero.subArea.reset();
	runBoth(0.5);
	EXPECT_LT(distanceToHost(), 50); // the host learns of it after `delay`
}

TEST_F(FollowTest, WalkingMonsterCanBeStoppedOrRemoved)
{
	Obj &monster = standBeforeAMonster();
	const ObjId id = monster.getInstID();
	const auto callWithMonsterOnHost = [&](auto callback) {
		host->runInHostRuntime([&] { callback(*the<Scene>().findObj(id)); });
	};
	const auto letMonsterWalk = [&] {
		callWithMonsterOnHost([](Obj &monsterOnHost) { monsterOnHost.startWalk({.velocity = {20, 0}}); });
		runBoth(0.3);
		ASSERT_EQ(monster.getState(), ObjState::eWALK);
	};

	letMonsterWalk();
	monster.stand();
	runBoth(0.3);
	EXPECT_EQ(monster.getState(), ObjState::eIDLE);

	letMonsterWalk();
	callWithMonsterOnHost([](Obj &monsterOnHost) { monsterOnHost.authority().onLeftScene(monsterOnHost); });
	runBoth(0.5);
	EXPECT_FALSE(the<Scene>().findObj(id));
}

TEST_F(FollowTest, KnockedDownHeroCannotAttackOnTheHost)
{
	constexpr int WHIRL = 30102;
	Obj &monster = standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();

	host->runInHostRuntime([id = monster.getInstID()] {
		the<Scene>().findObj(id)->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(WHIRL, 1, 1));
	});
	runBoth(0.35); // already knocked down on the host, but not yet on the client
	hero.launchSkillMove(*hero.checkAttackSkill());
	runBoth(0.5);

	EXPECT_EQ(hero.getState(), ObjState::eCOLLAPSE);
	EXPECT_EQ(heroStateOnHost(), ObjState::eCOLLAPSE);
}

// The client reports each step of the skill. Here the second report arrives late.
TEST_F(FollowTest, EachStepOfASkillHitsOnce)
{
	constexpr int LIFTS_AND_STABS = 30103;
	Obj &target = standBeforeAMonster();
	std::set<double> healthValues{target.attr.hp};
	the<Scene>().hero()->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(LIFTS_AND_STABS, 1, 1));

	for(int i = 0; i < 90; i++) {
		runBoth(1 / 30.0);
		delay = 0.3;
		healthValues.insert(target.attr.hp);
	}
	EXPECT_EQ(healthValues.size(), 3u); // the full health, and one value after each of the two hits
}

// The message that the monster stands again has a shorter delay than the one that started its move.
TEST_F(FollowTest, ClientShowsAllProjectilesOfAnAttack)
{
	constexpr int FOUR_THROWS = 21112;
	constexpr ObjId THROWER{10500};
	const DATA_SCENE_MON thrower{.instance_id = THROWER, .mid = 42000942, .x = 900, .y = 60};
	enterTeamDungeon();
	runBoth(1);

	sendToHost(AddMonsterToScene{.mon = thrower});
	server().findPlayerByName("灯影")->push(MonsterAddedToScene{.scene_id = TEAM_DUNGEON, .mon = thrower});
	host->runInHostRuntime([] { the<Scene>().stopMonAI(); });
	runBoth(1);

	delay = 0.1;
	host->runInHostRuntime(
		[] { the<Scene>().findObj(THROWER)->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(FOUR_THROWS, 1, 1)); });

	std::set<ObjId> projectileIds;
	for(int i = 0; i < 60; i++) {
		runBoth(1 / 30.0);
		delay = i < 30 ? 0.1 : 0;
		for(const Obj *projectile : the<Scene>().findObjsByType(ObjType::eFlyEffect))
			projectileIds.insert(projectile->getInstID());
	}
	EXPECT_EQ(projectileIds.size(), 4u);
}

// Whichever way a monster enters the fight, the client must show it where the host has it.
TEST_F(FollowTest, ClientShowsArrivingMonstersAtTheHostsPosition)
{
	std::string monsterList = "<objectgroup name=\"monster\">\n";
	for(int state = MonsterInitState::eNormal; state <= MonsterInitState::eJumpFromUpsideArea; state++) {
		if(state == MonsterInitState::eWalkToMainRole || state == MonsterInitState::eAttackingNPC)
			continue;
		const std::string x = std::to_string(500 + 40 * state);
		monsterList += "<object name=\"42000001\" x=\"" + x +
					   "\" y=\"560\"><properties><property name=\"initState\" value=\"" + std::to_string(state) +
					   "\"/></properties></object>\n";
	}

	std::string map = *readFile(SOURCE_ROOT "/res/" + TEAM_DUNGEON_MAP);
	const size_t listStart = map.find("<objectgroup name=\"monster\">");
	map.replace(listStart, map.find("</objectgroup>", listStart) - listStart, monsterList);
	Hosting::files.write(TEAM_DUNGEON_MAP, map);
	GameTest::files.write(TEAM_DUNGEON_MAP, map);

	delay = 0.2;
	enterTeamDungeon();
	the<Game>().getMainRole()->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	runBoth(12);

	struct MonsterOnHost {
		Vec2 position;
		int entranceKind;
	};
	std::map<ObjId, MonsterOnHost> monstersOnHost;
	const auto readMonstersOnHost = [&] {
		// All monsters, since some leave their area for a moment.
		for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
			monstersOnHost[monster->getInstID()] = {monster->position(),
													dynamic_cast<Monster *>(monster)->entrance.getKind()};
	};
	const auto isAlikeOnBoth = [&] {
		host->runInHostRuntime(readMonstersOnHost);
		return std::ranges::all_of(monstersOnHost, [](const auto &entry) {
			const auto &[id, monsterOnHost] = entry;
			const Obj *monster = the<Scene>().findObj(id);
			return monster && monster->getCurrentFloatingHeight() == 0 &&
				   monster->position().distance(monsterOnHost.position) < 120;
		});
	};
	for(int i = 0; i < 20 && !isAlikeOnBoth(); i++) // the last monsters may still be in the air
		runBoth(0.25);

	EXPECT_EQ(monstersOnHost.size(), 8u);
	for(const auto &[id, monsterOnHost] : monstersOnHost) {
		const Obj *monster = the<Scene>().findObj(id);
		ASSERT_TRUE(monster);
		EXPECT_TRUE(monster->visible()) << monsterOnHost.entranceKind;
		EXPECT_LT(monster->position().distance(monsterOnHost.position), 120) << monsterOnHost.entranceKind;
		EXPECT_EQ(monster->getCurrentFloatingHeight(), 0) << monsterOnHost.entranceKind;
	}
}

// One monster jumps in, and respawns after its death. When the player's connection is lost, the host's AI controls the
// hero.
TEST_F(FollowTest, FightContinuesOverSlowAndLostConnections)
{
	constexpr int JUMPER = 42000001;
	const std::string jumper = "<object name=\"42000001\" x=\"700\" y=\"560\"><properties><property name=\"initState\" "
							   "value=\"2\"/><property name=\"reviveDuration\" value=\"2\"/></properties></object>\n";
	Hosting::files.write(TEAM_DUNGEON_MAP, addMonsterToMap(jumper));
	delay = 0.2;
	enterTeamDungeon();

	const auto findJumper = [&]() -> Obj * {
		const auto monsters = the<Scene>().findObjsByType(ObjType::eMonster);
		const auto found = std::ranges::find(monsters, JUMPER, [](const Obj *monster) { return monster->mTpltID; });
		return found == monsters.end() ? nullptr : *found;
	};
	MainRole &hero = *the<Game>().getMainRole();
	ASSERT_TRUE(findJumper());
	runBoth(6);

	const Rect area = *the<Scene>().areas.current;
	const auto isInArea = [&] { return findJumper()->visible() && area.contains(findJumper()->position()); };
	const auto waitUntilInArea = [&] { // the monster may leave its area for a moment
		for(int i = 0; i < 10 && !isInArea(); i++)
			runBoth(0.5);
		return isInArea();
	};
	EXPECT_TRUE(waitUntilInArea());

	// The monster dies and respawns.
	const ObjId jumperId = findJumper()->getInstID();
	hit(hero.getInstID(), jumperId, 1e6);
	runBoth(0.5);
	EXPECT_FALSE(monsterHealth().contains(jumperId));
	runBoth(9);
	ASSERT_TRUE(monsterHealth().contains(jumperId)); // the monster has respawned
	EXPECT_TRUE(waitUntilInArea());

	hero.AIStart();
	runBoth(20);
	hero.AIStop();
	waitForLastHits();
	EXPECT_EQ(monsterHealth(), monsterHealthOnHost());

	const auto healthAtDisconnect = monsterHealthOnHost();
	const ObjId heroId = hero.getInstID();
	server().findPlayerByName("灯影")->line->disconnect();
	sendToHost(HandPlayerToAI{heroId, {{.id = 30101, .level = 1, .activated = 1, .seq = 1}}});
	runBoth(20);
	EXPECT_NE(monsterHealthOnHost(), healthAtDisconnect);
}
