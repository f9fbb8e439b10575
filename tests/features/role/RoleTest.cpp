/*
 * Tests the hero's data in RoleController at three depths. The first tests call the controller
 * alone, the next ones connect it to a server without entering the game, and the last ones play in
 * the running game and push messages to the hero. Many checks are about timing and order: values
 * that differ before and after the first data, events that wait for a dice roll, and an answer
 * that arrives when a fight has begun.
 */
#include "GameTest.h"
#include "TestFiles.h"
#include "config/tables/ExpCfg.h"
#include "core/Enums.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/demon/DemonController.h"
#include "features/guild/GuildController.h"
#include "features/pack/PackController.h"
#include "features/role/OtherPlayerUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "gameserver/Bag.h"
#include "gameserver/InMemory.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"

TEST(Role, AttributesAreZeroUntilTheServerSendsThem)
{
	Runtime run;
	auto &role = the<RoleController>();
	// A name that was never received reads as "0", while one that was received empty reads as an
	// empty string, as the guild name below shows.
	EXPECT_EQ(role.get_name(), "0");
	EXPECT_EQ(role.get_gender(), GenderType::Unknown);
	EXPECT_FALSE(role.get_guild_id());

	OwnHero record;
	record.ga.name = "影";
	record.ga.shining_weapon = 7;
	// Two to the power of 40 doesn't fit into 32 bits, so a narrower type anywhere on the way
	// would change the value.
	record.ba.hp = int64_t(1) << 40;
	record.ba.total_attack = 9;
	role.storeRoleInfo(record);
	EXPECT_EQ(role.get_name(), "影");
	EXPECT_EQ(role.get_guild_name(), ""); // received, but empty
	EXPECT_EQ(role.get_shining_weapon_id(), 7);
	EXPECT_EQ(role.get_hp(), int64_t(1) << 40);
	EXPECT_EQ(role.get_attack(), 9);
}

TEST(Role, FeatureKeepsItsNewMarkUntilSeenEvenIfItCloses)
{
	Runtime run;
	auto &role = the<RoleController>();
	role.openNewFunction(FunctionIDS::Mount);
	EXPECT_TRUE(role.is_function_open(FunctionIDS::Mount));

	// The new list replaces the old one, and Mount closes because it isn't in it. The mark for new
	// features is kept apart from that list and is removed only by its own call.
	role.setOpenFunctions({FunctionIDS::Skill});
	EXPECT_FALSE(role.is_function_open(FunctionIDS::Mount));
	EXPECT_TRUE(role.is_function_open(FunctionIDS::Skill));
	EXPECT_TRUE(role.isNewOpenfunction(FunctionIDS::Mount));

	role.removeNewOpenfunction(FunctionIDS::Mount);
	EXPECT_FALSE(role.isNewOpenfunction(FunctionIDS::Mount));
}

namespace {
// Connects the role and pack controllers to a server without building the game's screens. The
// controllers start and the login is prepared before connect(), so that they are ready for the
// first messages.
class RoleOnServer : public testing::Test {
protected:
	RoleOnServer()
	{
		the<Files>().setWritableFolder(files.path(""));
		the<Theatre>().showStage(std::make_shared<Stage>());
		the<RoleController>().start();
		the<PackController>().start();
		logInWhenConnected("me", "影");
		the<GameSocket>().connect();
		tick();
	}
	// Runs one second in ten steps, which gives a request and its answer several frames to get
	// through.
	void tick()
	{
		for(int i = 0; i < 10; i++)
			the<Theatre>().tick(0.1);
	}

	// Members are created in this order and destroyed in reverse, so the runtime exists before the
	// files and the server and outlives both.
	Runtime run;
	const TestFiles files;
	std::shared_ptr<GameServer> server = startGameServer();
};
}

TEST_F(RoleOnServer, StaminaPurchaseFailsWithoutEnoughGold)
{
	auto &role = the<RoleController>();
	int updates = 0, purchases = 0;
	const auto updateSubscription =
		the<Event>().Register(FINISH_PULL_PS_DATA, [&](const StaminaTerms &) { updates++; });
	const auto purchaseSubscription = the<Event>().Register(BUY_PS_SUCCESS, [&] { purchases++; });
	// At 50 gold each, 120 gold pays for two purchases: 120, 70, 20. The third is refused, so the
	// gold stays at 20, the remaining purchases stay at 1 and no third success is reported.
	server->findPlayerByName("影")->role.ga.gold = 120;
	role.request_buy_ps_remain_times();
	tick();
	EXPECT_EQ(updates, 1);
	EXPECT_EQ(role.get_buy_ps_remain_times(), 3);
	EXPECT_EQ(role.get_buy_ps_gold(), 50);

	for(int purchasesLeft : {2, 1, 1}) { // not enough gold for the third purchase
		role.buy_ps();
		tick();
		EXPECT_EQ(role.get_buy_ps_remain_times(), purchasesLeft);
	}

	EXPECT_EQ(purchases, 2);
	EXPECT_EQ(role.get_buy_ps_gold(), 50);
	EXPECT_EQ(role.get_gold(), 20);
}

TEST_F(RoleOnServer, NameChangesOnlyIfTheServerAcceptsIt)
{
	auto &role = the<RoleController>();
	role.getRoleInfo().name = "影";
	int updates = 0;
	const auto subscription = the<Event>().Register(ON_ROLE_ATTR_UPDATED, [&] { updates++; });
	server->createRole("other", "灯", 1, 1);
	// Both attempts name the same item, so the refused one must not use it up.
	server->findPlayerByName("影")->data<Bag>().goods[1] = {
		.id = ObjId(7), .goods_id = CHANGE_PLAYER_NAME_BASE_GOODS_ID, .cell = 1, .num = 1};
	// The first name belongs to the other player and is refused, which leaves the old name in
	// place. The second is free. Only this one reports an update.
	for(auto [requestedName, expectedName] : {std::pair{"灯", "影"}, {"墨", "墨"}}) {
		the<PackController>().change_player_name(ObjId(7), requestedName);
		tick();
		EXPECT_EQ(role.get_name(), expectedName);
		EXPECT_EQ(server->lastReceived<ChangeOwnName>()->goods_id, ObjId(7));
	}
	EXPECT_EQ(updates, 1);
}

namespace {
class RoleInGame : public GameTest {
protected:
	RoleInGame() { enterGame(); }
	void receiveAttributes(std::vector<DATA_ATTR_ITEM> changes) { receive(HeroAttributesChanged{std::move(changes)}); }
	template <class Message> void receive(const Message &message)
	{
		server().findPlayerByName("灯影")->push(message);
		tick(0.1);
	}
};
}

TEST_F(RoleInGame, PowerAndLevelUpsShowAfterTheDiceRoll)
{
	enum { LEVEL = 36, POWER = 37 };
	const auto &role = the<RoleController>();
	auto &boardGame = the<DailyTaskController>();
	int levelUps = 0;
	const auto subscription = the<Event>().Register(ON_ROLE_LEVEL_UP, [&] { levelUps++; });
	receiveAttributes({{LEVEL, 3}, {POWER, 700}});
	EXPECT_EQ(levelUps, 1);

	boardGame.beginThrow();
	// During the roll the level changes at once, but the power stays at 700 and the level-up
	// events are held back. Level 5 comes twice and counts once, so levels 4 and 5 add two events
	// to the first, which makes three. Of the two power values the last one, 950, is shown.
	receiveAttributes({{LEVEL, 4}, {POWER, 900}, {LEVEL, 5}, {LEVEL, 5}, {POWER, 950}});
	EXPECT_EQ(role.get_lv(), 5);
	EXPECT_EQ(role.get_power(), 700);
	EXPECT_EQ(levelUps, 1);

	boardGame.endThrowAndRunCallbacks(nullptr);
	EXPECT_EQ(role.get_power(), 950);
	EXPECT_EQ(levelUps, 3);
}

TEST_F(RoleInGame, ExperienceBarStaysFullAtTheHighestLevel)
{
	Player &player = *server().findPlayerByName("灯影");
	giveRewards(player, {{RewardType::eExp, 300000000}});
	// The reward is meant to exceed what all levels need. The experience must then stop at the
	// amount the table gives for the level reached, which keeps the bar full.
	EXPECT_EQ(player.role.ga.exp, table<ExpCfg>().get(player.role.ga.lv)->exp);
}

TEST_F(RoleInGame, CharacterDataUpdatesTheGuildAndDemonFeatures)
{
	enum { GUILD = 41, GUILD_NAME = 42, GUILD_POSITION = 45 };
	const auto &guild = the<GuildController>().guild_data;
	// The guild's name travels as text in val_str, the other attributes as numbers. All of them
	// arrive in one message and must end up in the guild's own data.
	receiveAttributes({{GUILD, 8}, {.type = GUILD_NAME, .val_str = "清风联盟"}, {GUILD_POSITION, 2}});
	the<RoleController>().out_guild();
	EXPECT_EQ(guild.guild_id, ObjId(8)) << "only a message of the guild resets its data";
	EXPECT_EQ(guild.guild_name, "清风联盟");
	EXPECT_EQ(guild.guild_pos, 2);

	receive(DemonHuntAvailability{120});
	// The availability message alone doesn't open the hunt. It opens when the server lists Demon
	// among the open functions.
	EXPECT_TRUE(the<DemonController>().isHuntClosed());
	receive(FunctionsOpened{2, {FunctionIDS::Demon}});
	EXPECT_FALSE(the<DemonController>().isHuntClosed());
}

TEST_F(RoleInGame, PlayerInfoDoesNotOpenOverAFight)
{
	the<RoleController>().query_other_player_info(the<RoleController>().getRoleID());
	// The hero leaves for the fight before any time passes, so the profile is still on its way
	// when the scene changes.
	enterScene(*server().findPlayerByName("灯影"), ObjId(41000201));
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	// This proves that the request did reach the server. Otherwise the missing screen below would
	// say nothing.
	EXPECT_TRUE(server().lastReceived<RequestPlayerProfile>());
	EXPECT_FALSE(OtherPlayerUI::getInstance());
}
