#include "gameserver/Battle.h"
#include "config/tables/SkillCfg.h"
#include "features/chat/TwoClients.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "server/Lives.h"

// Two clients in a battle that the server runs for them.
class BattleTest : public TwoClientsTest {
protected:
	void tickBoth(double seconds) { TwoClientsTest::tickAlternately(seconds, 1 / 30.0); }
	void startDuel()
	{
		setLatency(0); // the tests expect each player to see the other's actions after a moment
		const auto battle = std::make_shared<Battle>(server(), ObjId(5000013));
		for(auto &player : server().onlinePlayers())
			battle->join(*player, {.x = 300, .y = 60, .lifeFactor = 1000});
		tickBoth(5);
	}
};

TEST_F(BattleTest, TwoPlayersFightTheSameMonsters)
{
	constexpr ObjId TEAM_DUNGEON{5005001};
	const auto battle = std::make_shared<Battle>(server(), TEAM_DUNGEON);
	std::map<ObjId, int64_t> damageByPlayer;
	battle->on<MonsterHurt>([&](const MonsterHurt &hit) { damageByPlayer[hit.player_id] += hit.hurt; });
	for(auto &player : server().onlinePlayers())
		battle->join(*player, {.x = 300, .y = 60, .lifeFactor = 1000});
	tickBoth(5);

	const std::map<ObjId, double> healthAtStart = monsterHealth();
	EXPECT_FALSE(healthAtStart.empty());

	for(int i = 0; i < 2; i++) {
		MainRole &hero = *the<Game>().getMainRole();
		EXPECT_EQ(the<Game>().getSceneID(), TEAM_DUNGEON.value());
		EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 1u);
		hero.AIStart();
		switchClient();
	}
	tickBoth(20);
	for(int i = 0; i < 2; i++) {
		the<Game>().getMainRole()->AIStop();
		switchClient();
	}
	tickBoth(1); // wait for the last hits
	for(auto &player : server().onlinePlayers())
		EXPECT_GT(damageByPlayer[player->id], 0) << player->role.ga.name;

	const auto healthInOneClient = monsterHealth();
	switchClient();
	EXPECT_EQ(monsterHealth(), healthInOneClient);
	EXPECT_NE(healthInOneClient, healthAtStart);
}

TEST_F(BattleTest, OtherPlayerSeesASkillThatGrowsWithTaps)
{
	constexpr int MACE = 30902;
	startDuel();
	the<Game>().getMainRole()->launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(MACE, 1, 1));
	tickBoth(0.3);

	const Size screen = the<Theatre>().visibleSize();
	for(int i = 0; i < 3; i++)
		tap(Vec2{screen.width - 100, screen.height / 2});
	tickBoth(0.2);

	switchClient();
	EXPECT_FALSE(the<Scene>().findObjsByType(ObjType::eFlyEffect).empty());
}

TEST_F(BattleTest, OtherPlayerSeesWhichWayAHeroFaces)
{
	startDuel();
	JsEventIntf &controls = *the<Huds>().getJoystick();
	const auto otherPlayerSeesHeroFacingLeft = [this, id = the<Game>().getMainRole()->getInstID()] {
		switchClient();
		const bool isFacingLeft = the<Scene>().findObj(id)->isFaceLeft();
		switchClient();
		return isFacingLeft;
	};

	for(int frames : {10, 11, 12}) { // the other client learns of each move a few frames later
		controls.post({.type = EventType::eJoystick, .stick = {-90, 0}}); // to the right
		tickBoth(frames / 30.0);
		controls.post({.type = EventType::eJoystick});
		tickBoth(0.5);
		EXPECT_FALSE(otherPlayerSeesHeroFacingLeft()) << frames;
	}

	controls.post({.type = EventType::eJoystick, .stick = {90, 0}}); // the hero turns and attacks in the same frame
	controls.post({.type = EventType::eAttack, .value = the<GameClock>().timeSinceAppStart()});
	tickBoth(0.15);
	EXPECT_TRUE(otherPlayerSeesHeroFacingLeft());
}

TEST_F(BattleTest, OtherPlayerSeesWhereAHeroSteersDuringASkill)
{
	constexpr int WHIRL = 30203;
	startDuel();
	MainRole &hero = *the<Game>().getMainRole();
	const float startX = hero.position().x;

	the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = {-90, 0}}); // to the right
	hero.launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(WHIRL, 1, 1));
	tickBoth(0.6);

	const float heroX = hero.position().x;
	EXPECT_EQ(hero.getState(), ObjState::eSKILL);
	EXPECT_GT(heroX, startX + 150);

	switchClient();
	EXPECT_NEAR(the<Scene>().findObj(hero.getInstID())->position().x, heroX, 80);
}
