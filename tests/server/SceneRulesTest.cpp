/*
 * Checks on a running battle host which fighting rules each game mode sets, and how dropped items
 * are collected in the abyss. The fixture writes a changed registry before a host exists, and
 * openScene then starts a fresh host for the wanted scene. Tests drive it with server messages,
 * look into its scene through runInHostRuntime, and read its answers from the collected frames.
 */
#include "battle/fighter/Side.h"
#include "engine/FileSystem.h"
#include "net/messages/pt_40.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"
#include "scene/brains/Brain.h"
#include "server/Hosting.h"
#include "server/Players.h"
#include "server/ServerLogic.h"

namespace {
constexpr ObjId LATECOMER{88001};
}

// Derives from Hosting rather than HostTest, whose constructor would start a host before the
// registry is written.
class SceneRulesTest : public testing::Test, protected Hosting {
protected:
	// Gives sparring another refloat limit than other duels. The tabs around "=" check that the host's parser accepts
	// them.
	SceneRulesTest()
	{
		std::string registry = *readFile(SOURCE_ROOT "/res/ini/registry.ini");
		// The section is found first, so that "value=" of an earlier section isn't taken. The rest
		// of that line is replaced. If the section were missing, replace would throw.
		const size_t value = registry.find("value=", registry.find("[battleConf.totalRefloatLimQiecuo]"));
		files.write("ini/registry.ini", registry.replace(value, registry.find('\n', value) - value, "value\t=\t9"));
	}
	void openScene(int scene)
	{
		host = nullptr; // a host has only one scene
		frames.clear();
		start();
		sendToHost(CreateBattleScene{ObjId(scene)});
	}
	std::vector<ItemPickedUp> pickedUpItems() const { return messagesFromHost<ItemPickedUp>(); }
	ObjId addItem(int kind, Vec2 offsetFromPlayer, int itemId = 0)
	{
		ObjId id;
		// PLAYER must already be in the scene, as the item is placed relative to that player.
		host->runInHostRuntime([&] {
			const auto item = DropItem::create({{uint8_t(kind), 1, itemId}, 5});
			item->setPosition(the<Scene>().findObj(PLAYER)->position() + offsetFromPlayer);
			the<Scene>().objJoinScene(item);
			id = item->getInstID();
		});
		return id;
	}
};

TEST_F(SceneRulesTest, RulesDependOnTheGameMode)
{
	struct Case {
		const char *name;
		int scene;
		bool monsterFightsAtOnce, monsterNeverFlinches; // for a monster that the game server adds
		bool playersAreEnemies;
		int refloatLimit;
	};
	const Case cases[] = {
		{"team dungeon", 5005001, false, false, false, 0},	 {"world boss", 5000002, true, true, false, 0},
		{"guild qualifying", 5000006, true, true, false, 0}, {"guild final", 5000007, true, false, true, 0},
		{"selection", 5000014, false, false, true, 4},		 {"across servers", 5000016, false, false, true, 4},
		{"sparring", 5000013, false, false, true, 9},		 {"knockout", 5000015, false, false, false, 0}};

	for(const Case &expected : cases) {
		SCOPED_TRACE(expected.name);
		openScene(expected.scene);
		// THIRD is on neither side, and is expected below to have no camp in any of the modes.
		sendToHost(SetGuildBattleSides{.defender_player_id_list = {PLAYER}, .attacker_player_id_list = {OTHER}});
		addPlayer(PLAYER, "甲");
		addPlayer(OTHER, "乙");
		addPlayer(THIRD, "丙");
		sendToHost(AddMonsterToScene{{.instance_id = LATECOMER, .mid = 42000001, .x = 400, .y = 60}});

		host->runInHostRuntime([&] {
			const Obj &player = *the<Scene>().findObj(PLAYER), &monster = *the<Scene>().findObj(LATECOMER);
			EXPECT_EQ(monster.brain->isActive(), expected.monsterFightsAtOnce);
			EXPECT_EQ(monster.isSuperBody(), expected.monsterNeverFlinches);
			const auto enemies = the<Scene>().enemiesOf(player);
			// The count is compared with 0 or 1, so an enemy listed twice would fail too.
			EXPECT_EQ(std::ranges::count(enemies, the<Scene>().findObj(OTHER)), expected.playersAreEnemies);
			EXPECT_EQ(player.refloats.limit, expected.refloatLimit);
			EXPECT_FALSE(the<Scene>().findObj(THIRD)->side.camp);
		});

		// Drops earlier frames, so that the first snapshot found is the answer to this request.
		frames.clear();
		sendToHost(RequestBattleSnapshot{});
		const BattleSnapshot snapshot = messagesFromHost<BattleSnapshot>().at(0);
		for(auto &monster : snapshot.mons)
			if(monster.instance_id == LATECOMER) {
				EXPECT_EQ(monster.mon_init_config.has_value(), expected.monsterNeverFlinches);
				EXPECT_FALSE(monster.mon_init_config && monster.mon_init_config->state);
			}
	}
}

TEST_F(SceneRulesTest, DroppedItemsInTheAbyssAreAlwaysCollected)
{
	constexpr int CLUB = 47000001;
	openScene(5007001);
	sendToHost(SetMonstersActive{0});
	addPlayer(PLAYER, "甲");

	// The near coins are about 69 away in a straight line, farther than the 51 of the far ones,
	// yet they are the ones picked up. The reach is thus measured per axis and ends between 49 and
	// 51.
	const ObjId nearCoins = addItem(RewardType::eCoin, {49, 49}), farCoins = addItem(RewardType::eCoin, {51, 0});
	const ObjId weapon = addItem(RewardType::eChangeWeapon, {}, CLUB);

	runHost(0.1);
	ASSERT_EQ(pickedUpItems().size(), 1u);
	EXPECT_EQ(pickedUpItems()[0].instance_id, nearCoins);
	EXPECT_EQ(pickedUpItems()[0].player_id, PLAYER);

	// After 2.8 seconds in all, the far coins still lie there; by 3.2 seconds they are collected,
	// with an empty player id because nobody walked to them.
	runHost(2.7);
	EXPECT_EQ(pickedUpItems().size(), 1u);
	runHost(0.4);
	ASSERT_EQ(pickedUpItems().size(), 2u);
	EXPECT_EQ(pickedUpItems()[1].instance_id, farCoins);
	EXPECT_EQ(pickedUpItems()[1].player_id, ObjId());

	const ObjId remainingItem = addItem(RewardType::eGoods, {200, 0}, 46000001);
	// Passing the dungeon collects the remaining goods without another tick. The weapon stays, or
	// the count would be 4.
	host->runInHostRuntime([] { the<Event>().Trigger(ON_REMOTE_PASS_DUNGEON); });
	ASSERT_EQ(pickedUpItems().size(), 3u);
	EXPECT_EQ(pickedUpItems()[2].instance_id, remainingItem);

	sendToHost(PickUpItem{PLAYER, weapon}); // weapons are only picked up on request
	EXPECT_EQ(pickedUpItems().size(), 4u);
}
