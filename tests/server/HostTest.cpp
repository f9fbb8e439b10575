#include "GameTest.h"
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_24.h"
#include "net/messages/pt_58.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"
#include "server/BattleHost.h"

namespace {
constexpr ObjId TEAM_DUNGEON{5005001}, FLAGS{5000004}, FINALS{5000015}, PLAYER{77001}, OTHER{77002}, THIRD{77003};

template <ClientMessage M> HostRecord recordOf(const M &message)
{
	std::string frame;
	encode(message, frame);
	return {int(frame.size()), M::command.number, frame.substr(FRAME_HEADER)};
}

uint16_t commandOf(const std::string &frame)
{
	return uint8_t(frame[2]) << 8 | uint8_t(frame[3]);
}

// A battle host, and the game server's end of its line.
struct Hosting {
	TestFiles files;
	std::vector<std::string> frames;
	std::unique_ptr<BattleHost> host;

	void start()
	{
		host = std::make_unique<BattleHost>(BattleHost::Launch{
			.resources = {files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"},
			.data = files.path(""),
			.send = [this](const std::string &frame) { frames.push_back(frame); }});
		host->within([] { the<Log>().capture = [](const std::string &) {}; });
	}
	template <ClientMessage M> void tell(const M &message) { host->receive({recordOf(message)}); }
	template <ServerMessage M> std::vector<M> heard() const
	{
		std::vector<M> all;
		for(auto &frame : frames)
			if(commandOf(frame) == M::command.number)
				all.push_back(decode<M>(std::string_view(frame).substr(FRAME_HEADER)));
		return all;
	}
	void pass(double seconds)
	{
		for(double passed = 0; passed < seconds; passed += 1 / 30.0)
			host->tick(1 / 30.0);
	}
	// One blow.
	void strike(ObjId by, ObjId whom, double damage)
	{
		host->within([&] {
			Obj *attacker = the<Scene>().findObj(by), *victim = the<Scene>().findObj(whom);
			ASSERT_TRUE(attacker && victim);
			victim->beAtk({*attacker, HitType::eNormal, damage});
		});
	}
	void join(ObjId id, const std::string &name, int line = 1)
	{
		const DATA_BATTLE_ATTR strong{.hp = 1000, .hpLim = 1000, .total_attack = 101};
		tell(CCMD12602{{.player_id = id, .name = name, .career = 1, .gender = 1, .lv = 9, .x = 300, .y = 60,
						.wing_id = 7, .battle_attr = strong}, int16_t(line)});
	}
};

class HostTest : public testing::Test, protected Hosting {
protected:
	HostTest() { start(); }
};
}

TEST_F(HostTest, BadMessagesAreReportedAndTheNextOnesHeard)
{
	tell(CCMD12600{}); // there is no scene yet
	host->receive({{4, 999, ""}, {4, 999, ""}, recordOf(CCMD12601{ObjId(5)}), recordOf(CCMD12601{TEAM_DUNGEON}),
				   recordOf(CCMD12601{FLAGS}), recordOf(CCMD12600{})});
	const auto errors = heard<SCMD13023>();
	ASSERT_EQ(errors.size(), 3u); // each once
	EXPECT_NE(errors[0].exception.find("unrecognized cmd 999"), std::string::npos);
	EXPECT_NE(errors[2].exception.find("scene alreay created"), std::string::npos);
	ASSERT_EQ(heard<SCMD12600>().size(), 1u);
	EXPECT_GT(heard<SCMD12600>()[0].mons.size(), 3u);
}

TEST_F(HostTest, ATeamIsToldOfEachWaveAndItsVictory)
{
	tell(CCMD12601{TEAM_DUNGEON});
	EXPECT_TRUE(heard<SCMD12006>().empty()); // the first are in the snapshot
	join(PLAYER, "甲", 1);
	join(OTHER, "乙", 2);
	tell(CCMD12600{2});
	const SCMD12600 seen = heard<SCMD12600>()[0];
	ASSERT_EQ(seen.roles.size(), 1u);
	EXPECT_EQ(seen.roles[0].name, "乙");
	EXPECT_EQ(seen.roles[0].wing_id, 7);

	tell(CCMD12607{0}); // nobody strikes back
	const auto killAll = [&] {
		std::vector<ObjId> ids;
		host->within([&] {
			for(Monster *it : the<Scene>().getAreaMonsters(true))
				ids.push_back(it->getInstID());
		});
		for(ObjId id : ids)
			strike(PLAYER, id, 1e6);
		pass(6);
		return ids.size();
	};
	frames.clear();
	const size_t first = killAll();
	EXPECT_EQ(first, seen.mons.size());
	EXPECT_EQ(heard<SCMD12010>().size(), first);
	EXPECT_EQ(heard<SCMD12011>()[0].killer_instance_id, PLAYER);
	EXPECT_EQ(heard<SCMD12012>()[0].hp, 0);
	EXPECT_FALSE(heard<SCMD12006>().empty()); // the second wave
	EXPECT_TRUE(heard<SCMD12604>().empty());
	killAll();
	EXPECT_EQ(heard<SCMD12604>().size(), 1u);
	EXPECT_EQ(heard<SCMD12016>().size(), 1u);
	EXPECT_TRUE(heard<SCMD12603>().empty());
	for(int area = 0; area < 9 && heard<SCMD12603>().empty(); area++) {
		tell(CCMD12014{});
		while(killAll())
			;
	}
	EXPECT_EQ(heard<SCMD12603>().size(), 1u);
}

// A round that has ended in the meantime wakes nobody.
TEST_F(HostTest, KnockoutsGoInRounds)
{
	tell(CCMD12601{FINALS});
	join(PLAYER, "甲");
	join(OTHER, "乙");
	const DATA_BATTLE_ATTR strong{.hp = 500, .hpLim = 500};
	const auto fights = [&] {
		bool active = false;
		host->within([&] { active = dynamic_cast<Role *>(the<Scene>().findObj(OTHER))->isAIActive(); });
		return active;
	};
	const CCMD58011 round{.player_a = {.id = PLAYER, .battle_attr = strong, .x = 300, .y = 60},
						  .player_b = {.id = OTHER, .battle_attr = strong, .x = 700, .y = 60, .is_robot = 1}};
	tell(round);
	tell(CCMD58013{});
	pass(3.2);
	EXPECT_FALSE(fights());
	tell(round);
	pass(2.8);
	EXPECT_FALSE(fights());
	pass(0.4);
	EXPECT_TRUE(fights());
}

class FlagBattleTest : public HostTest {
protected:
	FlagBattleTest()
	{
		std::string map = *readFile(SOURCE_ROOT "/res/map/5000004.tmx"), objects = "<objectgroup name=\"monster\">\n";
		for(int camp : {1, 2})
			for(int place : {1, 2, 3})
				objects += "<object name=\"42000053\" x=\"" + std::to_string(camp * 500 + place * 60) +
						   "\" y=\"560\"><properties><property name=\"extra_param\" value=\"camp=" + std::to_string(camp) +
						   ",team_3v3_attack_seq=" + std::to_string(place) + "\"/></properties></object>\n";
		files.write("map/5000004.tmx", map.insert(map.rfind("</map>"), objects + "</objectgroup>\n"));
		tell(CCMD12601{FLAGS});
		CCMD24156 teams;
		teams.red_team_info.team_members = {{.player_id = PLAYER}, {.player_id = THIRD}};
		teams.blue_team_info.team_members = {{.player_id = OTHER}};
		tell(teams);
		tell(CCMD12607{0});
		join(PLAYER, "甲");
		join(OTHER, "乙");
		join(THIRD, "丙");
	}
	SCMD24158 objs() { return heard<SCMD24158>().back(); }
};

TEST_F(FlagBattleTest, TheCampWhoseFlagFallsHasLost)
{
	ASSERT_EQ(objs().camp_red_objs.size(), 3u);
	ASSERT_EQ(objs().camp_blue_objs.size(), 3u);
	for(int place = 0; place < 3; place++) {
		EXPECT_TRUE(heard<SCMD24160>().empty());
		strike(PLAYER, objs().camp_blue_current_obj, 1e6);
		pass(5);
	}
	ASSERT_EQ(heard<SCMD24160>().size(), 1u);
	EXPECT_EQ(heard<SCMD24160>()[0].win_camp, CampType::RED);
	EXPECT_EQ(heard<SCMD24160>()[0].result_items.size(), 3u);
	EXPECT_EQ(heard<SCMD11002>().size(), 3u);
	tell(CCMD24162{});
	EXPECT_EQ(heard<SCMD24160>().size(), 1u);
}

// Also one whom a statue has killed comes back.
TEST_F(FlagBattleTest, TheFallenComeBackLaterEachTime)
{
	const auto life = [&] {
		double hp = 0;
		host->within([&] { hp = the<Scene>().findObj(OTHER)->attr.hp; });
		return hp;
	};
	strike(THIRD, OTHER, 10);
	strike(PLAYER, OTHER, 5000);
	pass(4.8);
	EXPECT_EQ(life(), 0);
	pass(0.4);
	EXPECT_EQ(life(), 1000);
	std::map<ObjId, SCMD24159> last;
	for(auto &it : heard<SCMD24159>())
		last[it.player_id] = it;
	EXPECT_EQ(last[PLAYER].total_kill, 1);
	EXPECT_EQ(last[THIRD].total_assist, 1);
	EXPECT_EQ(last[OTHER].total_bekilled, 1);
	pass(3);
	strike(objs().camp_red_objs[0], OTHER, 5000);
	pass(9);
	EXPECT_EQ(life(), 0);
	pass(5);
	EXPECT_EQ(life(), 1000);
	EXPECT_EQ(heard<SCMD24159>().back().total_bekilled, 2);

	frames.clear();
	pass(100); // both helps, for both camps, once each; and everybody grows stronger
	EXPECT_EQ(heard<SCMD12024>().size(), 4u);
	ASSERT_EQ(heard<SCMD12023>().size(), 3u);
	EXPECT_EQ(heard<SCMD12023>()[0].value, 127);
	tell(CCMD12025{PLAYER, heard<SCMD12024>()[0].instance_id});
	EXPECT_EQ(heard<SCMD12025>().size(), 1u);
}

// The game server passes on what host and client say.
class FollowTest : protected Hosting, public GameTest {
protected:
	FollowTest() { enterGame(); }
	~FollowTest() override { host = nullptr; } // before the client's run

	template <ClientMessage M> void passOn()
	{
		server().answer<M>([this](Player &player, M message) {
			message.instance_id = player.id;
			tell(message);
		});
	}
	std::map<ObjId, double> lives()
	{
		std::map<ObjId, double> all;
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster))
			if(obj->attr.hp > 0)
				all[obj->getInstID()] = std::ceil(obj->attr.hp);
		return all;
	}
	void go(double seconds)
	{
		for(double passed = 0; passed < seconds; passed += 1 / 30.0) {
			host->tick(1 / 30.0);
			for(auto &frame : std::exchange(frames, {}))
				if(commandOf(frame) < 12600)
					server().player("灯影")->line->sendBytes(frame);
			tick();
		}
	}
};

TEST_F(FollowTest, AClientShowsTheHostsFightFromMessagesAlone)
{
	start();
	tell(CCMD12601{TEAM_DUNGEON});
	tell(CCMD12600{});
	server().answer<CCMD12002>([&](Player &player, const CCMD12002 &asked) {
		player.push(SCMD12002{.scene = asked.scene_id, .self = DATA_SCENE_SELF{300, 60}, .mons = heard<SCMD12600>()[0].mons});
	});
	passOn<CCMD12001>();
	passOn<CCMD12008>();
	passOn<CCMD12009>();
	the<SceneController>().enterScene(TEAM_DUNGEON.value());
	ASSERT_TRUE(wait([&] { return the<Game>().getSceneID() == TEAM_DUNGEON.value() && the<Scene>().hero(); }));
	MainRole &hero = *the<Game>().getMainRole();
	hero.attr.hp = hero.attr.hpLim = 1e6;
	tell(CCMD12602{{.player_id = hero.getInstID(), .name = "灯影", .career = 1, .gender = 2, .lv = 9, .x = 300, .y = 60,
					.battle_attr = hero.get_data_battle_attr()}, 1});
	const auto before = lives();
	ASSERT_FALSE(before.empty());
	hero.AIStart();
	go(25);
	hero.AIStop();
	go(1);
	std::map<ObjId, double> hosts;
	host->within([&] { hosts = lives(); });
	EXPECT_EQ(lives(), hosts);
	EXPECT_NE(hosts, before);
	EXPECT_NEAR(hero.attr.hp, 1e6, 1e5);
	EXPECT_LT(hero.attr.hp, 1e6); // they strike back
}
