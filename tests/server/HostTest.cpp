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
	const BattleSnapshot seen = messagesFromHost<BattleSnapshot>()[0];
	ASSERT_EQ(seen.roles.size(), 1u);
	EXPECT_EQ(seen.roles[0].name, "乙");
	EXPECT_EQ(seen.roles[0].wing_id, 7);

	sendToHost(SetMonstersActive{0}); // switches off the monsters' AI
	frames.clear();
	const size_t first = killAllMonsters(PLAYER);
	EXPECT_EQ(first, seen.mons.size());
	EXPECT_EQ(messagesFromHost<MonsterHurt>().size(), first);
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
		while(killAllMonsters(PLAYER))
			;
	}
	EXPECT_EQ(messagesFromHost<HostedDungeonWon>().size(), 1u);
}

TEST_F(HostTest, MonsterThatRunsAwayIsReportedAsGone)
{
	std::string map = *readFile(SOURCE_ROOT "/res/map/5005001.tmx"), group = "<objectgroup name=\"monster\">\n";
	files.write("map/5005001.tmx",
				map.insert(map.find(group) + group.size(), "<object name=\"42000927\" x=\"700\" y=\"560\"/>\n"));
	sendToHost(CreateBattleScene{TEAM_DUNGEON});
	addPlayer(PLAYER, "甲");
	EXPECT_TRUE(messagesFromHost<ObjectLeftScene>().empty());
	runHost(20);
	EXPECT_EQ(messagesFromHost<ObjectLeftScene>().size(), 1u);
}

// Clients run along an endless road before the fight in this area begins. The host has no such road.
TEST_F(HostTest, AreaAfterAnEndlessRoadHasMonsters)
{
	std::string map = *readFile(SOURCE_ROOT "/res/map/5005001.tmx");
	files.write("map/5005001.tmx", map.replace(map.find("name=\"area2\""), 12, "name=\"1\""));
	sendToHost(CreateBattleScene{TEAM_DUNGEON});
	sendToHost(SetMonstersActive{0});
	addPlayer(PLAYER, "甲");
	while(killAllMonsters(PLAYER))
		;
	ASSERT_EQ(messagesFromHost<HostedAreaCleared>().size(), 1u);
	ASSERT_TRUE(messagesFromHost<HostedDungeonWon>().empty());
	frames.clear();
	sendToHost(EnterNextArea{});
	EXPECT_FALSE(messagesFromHost<MonsterAddedToScene>().empty());
	while(killAllMonsters(PLAYER))
		;
	EXPECT_EQ(messagesFromHost<HostedDungeonWon>().size(), 1u);
}

// A round that has already ended must not start the AI of its fighters.
TEST_F(HostTest, KnockoutFightersStartThreeSecondsIntoTheRound)
{
	sendToHost(CreateBattleScene{FINALS});
	addPlayer(PLAYER, "甲");
	addPlayer(OTHER, "乙");
	const DATA_BATTLE_ATTR strong{.hp = 500, .hpLim = 500, .total_attack = 100};
	const auto fights = [&] {
		bool active = false;
		host->runInHostRuntime([&] { active = dynamic_cast<Role *>(the<Scene>().findObj(OTHER))->isAIActive(); });
		return active;
	};
	const StartKnockoutRound round{.player_a = {.id = PLAYER, .battle_attr = strong, .x = 300, .y = 60},
								   .player_b = {.id = OTHER, .battle_attr = strong, .x = 700, .y = 60, .is_robot = 1}};
	sendToHost(round);
	sendToHost(FinishKnockoutRound{});
	runHost(3.2);
	EXPECT_FALSE(fights());
	sendToHost(round);
	runHost(2.8);
	EXPECT_FALSE(fights());
	runHost(0.4);
	EXPECT_TRUE(fights());
	const SkillBuffRow stronger{.buffTargetAttrStr = "Attack", .attrValue = 30, .duration = 6};
	host->runInHostRuntime([&] {
		Obj &hero = *the<Scene>().findObj(PLAYER);
		hero.buffs.add(OTHER, stronger, hero);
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
	const auto life = [&] {
		double hp = 0;
		host->runInHostRuntime([&] { hp = the<Scene>().findObj(OTHER)->attr.hp; });
		return hp;
	};
	hit(THIRD, OTHER, 10);
	hit(PLAYER, OTHER, 5000);
	runHost(4.8);
	EXPECT_EQ(life(), 0);
	runHost(0.4);
	EXPECT_EQ(life(), 1000);
	std::map<ObjId, FlagBattleFighterScore> last;
	for(auto &it : messagesFromHost<FlagBattleFighterScore>())
		last[it.player_id] = it;
	EXPECT_EQ(last[PLAYER].total_kill, 1);
	EXPECT_EQ(last[THIRD].total_assist, 1);
	EXPECT_EQ(last[OTHER].total_bekilled, 1);
	runHost(3);
	hit(flagState().camp_red_objs[0], OTHER, 5000);
	runHost(9);
	EXPECT_EQ(life(), 0);
	runHost(5);
	EXPECT_EQ(life(), 1000);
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
	EXPECT_EQ(life(), 0);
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

	void runAfterDelay(std::function<void()> callback) { onTheWay.emplace_back(now + delay, std::move(callback)); }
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
		server().answer<EnterScene>([&](Player &player, const EnterScene &asked) {
			player.push(SceneEntered{.scene = asked.scene_id,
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
		const Vec2 place = target.position(); // the host may have stopped the monster at another place
		host->runInHostRuntime([&, id = target.getInstID()] { the<Scene>().findObj(id)->setPosition(place); });
		hero.setPosition(place - Vec2{70, 0});
		hero.turnRight();
		hero.interruptAndStand();
		runBoth(0.5);
		return target;
	}
	std::map<ObjId, double> monsterHealthOnHost()
	{
		std::map<ObjId, double> all;
		host->runInHostRuntime([&] { all = monsterHealth(); });
		return all;
	}
	void runBoth(double seconds)
	{
		for(const double end = now + seconds; now < end; now += 1 / 30.0) {
			host->tick(1 / 30.0);
			for(auto &frame : std::exchange(frames, {}))
				runAfterDelay([this, frame] {
					const auto player = server().findPlayerByName("灯影");
					if(player && player->line && commandNumber(frame) < 12600)
						player->line->sendBytes(frame);
				});
			while(!onTheWay.empty() && onTheWay.front().first <= now) {
				const auto call = std::move(onTheWay.front().second);
				onTheWay.pop_front();
				call();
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
	double now = 0, delay = 0;
	std::deque<std::pair<double, std::function<void()>>> onTheWay;
};

TEST_F(FollowTest, ClientShowsTheSameFightAsTheHost)
{
	enterTeamDungeon();
	MainRole &hero = *the<Game>().getMainRole();
	const auto before = monsterHealth();
	ASSERT_FALSE(before.empty());
	hero.AIStart();
	runBoth(25);
	hero.AIStop();
	waitForLastHits();
	EXPECT_EQ(monsterHealth(), monsterHealthOnHost());
	EXPECT_NE(monsterHealth(), before);
	EXPECT_NEAR(hero.attr.hp, 1e6, 1e5);
	EXPECT_LT(hero.attr.hp, 1e6); // the monsters strike back
}

// The client shows the hit at once, and gets the host's message about it later.
TEST_F(FollowTest, ClientShowsAPushedMonsterAtTheHostsPosition)
{
	constexpr int GREAT_WAVE = 30302;
	delay = 0.1;
	Obj &target = standBeforeAMonster();
	const float before = target.position().x;
	the<Scene>().hero()->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(GREAT_WAVE, 1, 1));
	float farthest = before;
	for(int i = 0; i < 60; i++) {
		runBoth(1 / 30.0);
		farthest = std::max(farthest, target.position().x);
	}
	EXPECT_NEAR(farthest, before + 170, 20);
}

// The host throws the hero into the air. He attacks before his client learns of this, so the host receives the attack
// while he is in the air.
TEST_F(FollowTest, HeroThrownIntoTheAirCannotAttackOnTheHost)
{
	constexpr Throw UP{.riseSeconds = 0.3, .height = 100};
	standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	ObjState::Value hosts = ObjState::eNone;
	const auto inHost = [&](auto call) {
		host->runInHostRuntime([&] { call(*the<Scene>().findObj(hero.getInstID())); });
	};
	inHost([&](Obj &copy) {
		copy.floatFly(UP);
		copy.authority().onThrownUp(copy, UP);
	});
	hero.launchSkillMove(*hero.checkAttackSkill());
	runBoth(1.2);
	inHost([&](const Obj &copy) { hosts = copy.getState(); });
	EXPECT_EQ(hero.getState(), ObjState::eLAY);
	EXPECT_EQ(hosts, ObjState::eLAY);
}

// The hero was pushed away only on his own client, and attacks again as soon as he stands.
TEST_F(FollowTest, HostAdoptsTheClientsPositionWhenAHeroAttacks)
{
	constexpr float AWAY = 100;
	standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	for(const bool setsOut : {false, true}) {
		hero.setX(hero.position().x - AWAY);
		setsOut ? void(hero.startWalk({.velocity = {-1, 0}})) : void(hero.interruptAndStand());
		hero.launchSkillMove(*hero.checkAttackSkill());
		runBoth(0.3);
		float hosts = 0;
		host->runInHostRuntime([&] { hosts = the<Scene>().findObj(hero.getInstID())->position().x; });
		EXPECT_NEAR(hosts, hero.position().x, 1) << setsOut;
		runBoth(2);
	}
}

// A hit may happen only on the host or only on the client.
TEST_F(FollowTest, HostAndClientAgreeAfterAHitOnOnlyOneOfThem)
{
	const ObjId monster = standBeforeAMonster().getInstID();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	const auto hosts = [&] {
		Vec2 at;
		host->runInHostRuntime([&] { at = the<Scene>().findObj(hero.getInstID())->position(); });
		return at;
	};
	hero.startWalk({.velocity = {-100, 0}});
	runBoth(0.3);
	hit(monster, hero.getInstID(), 1);
	runBoth(1.5);
	EXPECT_EQ(hero.getState(), ObjState::eWALK);
	EXPECT_NEAR(hosts().x, hero.position().x, 30);
	hero.collapse({}, 1);
	runBoth(0.8);
	EXPECT_EQ(hero.getState(), ObjState::eLAY);
	EXPECT_NEAR(hosts().x, hero.position().x, 5);
	runBoth(2);
	hero.startWalk({.velocity = {-100, 0}});
	runBoth(0.3);
	hero.victory({});
	runBoth(0.8);
	EXPECT_NEAR(hosts().x, hero.position().x, 5);
}

TEST_F(FollowTest, HostStopsTheHeroAtAnEdgeKnownOnlyToHisClient)
{
	constexpr float WAY = 100;
	const ObjId monster = standBeforeAMonster().getInstID();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	const auto apart = [&] {
		float hosts = 0;
		host->runInHostRuntime([&] { hosts = the<Scene>().findObj(hero.getInstID())->position().x; });
		return std::abs(hosts - hero.position().x);
	};
	hero.subArea = Rect{hero.position().x - WAY, 0, 2 * WAY, 600};
	hero.startWalk({.velocity = {-200, 0}});
	runBoth(2);
	EXPECT_LT(apart(), 5);
	hit(monster, hero.getInstID(), 1);
	runBoth(2);
	EXPECT_LT(apart(), 5) << "after a hit at the edge, the hero is still at the same position on host and client";
	hero.subArea.reset();
	runBoth(0.5);
	EXPECT_LT(apart(), 50); // the host learns of it after `delay`
}

TEST_F(FollowTest, WalkingMonsterCanBeStoppedOrRemoved)
{
	Obj &monster = standBeforeAMonster();
	const ObjId id = monster.getInstID();
	const auto inHost = [&](auto call) { host->runInHostRuntime([&] { call(*the<Scene>().findObj(id)); }); };
	const auto walk = [&] {
		inHost([](Obj &it) { it.startWalk({.velocity = {20, 0}}); });
		runBoth(0.3);
		ASSERT_EQ(monster.getState(), ObjState::eWALK);
	};
	walk();
	monster.stand();
	runBoth(0.3);
	EXPECT_EQ(monster.getState(), ObjState::eIDLE);
	walk();
	inHost([](Obj &it) { it.authority().onLeftScene(it); });
	runBoth(0.5);
	EXPECT_FALSE(the<Scene>().findObj(id));
}

TEST_F(FollowTest, KnockedDownHeroCannotAttackOnTheHost)
{
	constexpr int WHIRL = 30102;
	Obj &monster = standBeforeAMonster();
	delay = 0.1;
	MainRole &hero = *the<Game>().getMainRole();
	ObjState::Value hosts = ObjState::eNone;
	host->runInHostRuntime([id = monster.getInstID()] {
		the<Scene>().findObj(id)->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(WHIRL, 1, 1));
	});
	runBoth(0.35); // already knocked down on the host, but not yet on the client
	hero.launchSkillMove(*hero.checkAttackSkill());
	runBoth(0.5);
	host->runInHostRuntime([&] { hosts = the<Scene>().findObj(hero.getInstID())->getState(); });
	EXPECT_EQ(hero.getState(), ObjState::eCOLLAPSE);
	EXPECT_EQ(hosts, ObjState::eCOLLAPSE);
}

// The client reports each step of the skill. Here the second report arrives late.
TEST_F(FollowTest, EachStepOfASkillHitsOnce)
{
	constexpr int LIFTS_AND_STABS = 30103;
	Obj &target = standBeforeAMonster();
	std::set<double> lives{target.attr.hp};
	the<Scene>().hero()->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(LIFTS_AND_STABS, 1, 1));
	for(int i = 0; i < 90; i++) {
		runBoth(1 / 30.0);
		delay = 0.3;
		lives.insert(target.attr.hp);
	}
	EXPECT_EQ(lives.size(), 3u);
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
	std::set<ObjId> thrown;
	for(int i = 0; i < 60; i++) {
		runBoth(1 / 30.0);
		delay = i < 30 ? 0.1 : 0;
		for(const Obj *it : the<Scene>().findObjsByType(ObjType::eFlyEffect))
			thrown.insert(it->getInstID());
	}
	EXPECT_EQ(thrown.size(), 4u);
}

// Whichever way a monster enters the fight, the client must show it where the host has it.
TEST_F(FollowTest, ClientShowsArrivingMonstersAtTheHostsPosition)
{
	std::string objects = "<objectgroup name=\"monster\">\n";
	for(int state = MonsterInitState::eNormal; state <= MonsterInitState::eJumpFromUpsideArea; state++)
		if(state != MonsterInitState::eWalkToMainRole && state != MonsterInitState::eAttackingNPC)
			objects += "<object name=\"42000001\" x=\"" + std::to_string(500 + 40 * state) +
					   "\" y=\"560\"><properties><property name=\"initState\" value=\"" + std::to_string(state) +
					   "\"/></properties></object>\n";
	std::string map = *readFile(SOURCE_ROOT "/res/map/5005001.tmx");
	const size_t group = map.find("<objectgroup name=\"monster\">");
	map.replace(group, map.find("</objectgroup>", group) - group, objects);
	Hosting::files.write("map/5005001.tmx", map);
	GameTest::files.write("map/5005001.tmx", map);
	delay = 0.2;
	enterTeamDungeon();
	the<Game>().getMainRole()->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	runBoth(12);
	std::map<ObjId, std::pair<Vec2, int>> hosts;
	const auto alike = [&] {
		host->runInHostRuntime([&] {
			// All monsters, since some leave their area for a moment.
			for(Obj *it : the<Scene>().findObjsByType(ObjType::eMonster))
				hosts[it->getInstID()] = {it->position(), dynamic_cast<Monster *>(it)->entrance.getKind()};
		});
		return std::ranges::all_of(hosts, [](auto &entry) {
			const Obj *shown = the<Scene>().findObj(entry.first);
			return shown && shown->getCurrentFloatingHeight() == 0 &&
				   shown->position().distance(entry.second.first) < 120;
		});
	};
	for(int i = 0; i < 20 && !alike(); i++) // the last monsters may still be in the air
		runBoth(0.25);
	EXPECT_EQ(hosts.size(), 8u);
	for(auto &[id, at] : hosts) {
		const Obj *shown = the<Scene>().findObj(id);
		ASSERT_TRUE(shown);
		EXPECT_TRUE(shown->visible()) << at.second;
		EXPECT_LT(shown->position().distance(at.first), 120) << at.second;
		EXPECT_EQ(shown->getCurrentFloatingHeight(), 0) << at.second;
	}
}

// One monster jumps in, and respawns after its death. When the player's connection is lost, the host's AI controls the
// hero.
TEST_F(FollowTest, FightContinuesOverSlowAndLostConnections)
{
	std::string map = *readFile(SOURCE_ROOT "/res/map/5005001.tmx"), group = "<objectgroup name=\"monster\">\n";
	const std::string jumper = "<object name=\"42000001\" x=\"700\" y=\"560\"><properties><property name=\"initState\" "
							   "value=\"2\"/><property name=\"reviveDuration\" value=\"2\"/></properties></object>\n";
	Hosting::files.write("map/5005001.tmx", map.insert(map.find(group) + group.size(), jumper));
	delay = 0.2;
	enterTeamDungeon();
	const auto jumps = [&] {
		const auto all = the<Scene>().findObjsByType(ObjType::eMonster);
		const auto it = std::ranges::find(all, 42000001, [](const Obj *obj) { return obj->mTpltID; });
		return it == all.end() ? nullptr : *it;
	};
	MainRole &hero = *the<Game>().getMainRole();
	ASSERT_TRUE(jumps());
	runBoth(6);
	const Rect area = *the<Scene>().areas.current;
	const auto isInArea = [&] {
		for(int i = 0; i < 10 && !(jumps()->visible() && area.contains(jumps()->position())); i++)
			runBoth(0.5); // the monster may leave its area for a moment
		return jumps()->visible() && area.contains(jumps()->position());
	};
	EXPECT_TRUE(isInArea());
	const ObjId id = jumps()->getInstID();
	hit(hero.getInstID(), id, 1e6);
	runBoth(0.5);
	EXPECT_FALSE(monsterHealth().contains(id));
	runBoth(9);
	ASSERT_TRUE(monsterHealth().contains(id)); // the monster has respawned
	EXPECT_TRUE(isInArea());
	hero.AIStart();
	runBoth(20);
	hero.AIStop();
	waitForLastHits();
	EXPECT_EQ(monsterHealth(), monsterHealthOnHost());

	const auto before = monsterHealthOnHost();
	const ObjId heroId = hero.getInstID();
	server().findPlayerByName("灯影")->line->disconnect();
	sendToHost(HandPlayerToAI{heroId, {{.id = 30101, .level = 1, .activated = 1, .seq = 1}}});
	runBoth(20);
	EXPECT_NE(monsterHealthOnHost(), before);
}
