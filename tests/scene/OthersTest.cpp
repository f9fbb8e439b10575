/*
 * Plays server messages to a logged-in client and checks what other players, monsters and dropped
 * items then do in the scene. Messages are either pushed singly and followed by a short tick, or
 * pushed together by the handler that answers EnterScene, so that they arrive while the client is
 * still loading. Tests of the second kind install the handler first, then call enterScene() and
 * wait until the expected objects are in the scene.
 */
#include "GameTest.h"
#include "battle/BattleEvent.h"
#include "battle/show/NamePlate.h"
#include "config/tables/MonsterCfg.h"
#include "engine/Audio.h"
#include "hud/ObjTouch.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_16.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"
#include "ui/NodeTools.h"

namespace {
constexpr ObjId TOWN_ID{40010001}, OTHER{77001};

// Messages from the server about other players and monsters, and their effect in the scene.
class OthersTest : public GameTest {
protected:
	OthersTest() { enterGame(); }

	template <ServerMessage M> void receive(const M &message)
	{
		// The message takes the way of a real one, from the player's connection on the server to
		// the client. The 0.2 seconds let it arrive and take effect, so the caller can check the
		// result at once.
		server().findPlayerByName("灯影")->push(message);
		tick(0.2);
	}
	// Gives null for an id that isn't in the scene. The pointer doesn't own the object, so look it
	// up again after a message that may remove it.
	Obj *findObj(ObjId id) { return the<Scene>().findObj(id); }
	ObjId currentSceneId() { return ObjId(the<Game>().getSceneID()); }

	const DATA_SCENE_USER other{
		.player_id = OTHER, .name = "纸鸢", .career = 2, .gender = 2, .lv = 9, .x = 700, .y = 100};
};
}

TEST_F(OthersTest, OtherPlayersAppearWalkAndLeave)
{
	receive(PlayerEnteredScene{other});
	Obj *role = findObj(OTHER);
	ASSERT_TRUE(role);
	EXPECT_EQ(role->getName(), "纸鸢");

	// At a speed of 100 along x the role gets from 700 to about 800 in one second. The 0.2 seconds
	// in receive() can add up to 20 more, which the tolerance allows for.
	receive(WalkVelocityChanged{OTHER, 700, 100, 100, 0});
	tick(1);
	EXPECT_NEAR(role->position().x, 800, 20);
	// The stop message brings its own position, so the role must end at 820 and not where its walk
	// has taken it.
	receive(WalkStopped{OTHER, 820, 100});
	tick(1);
	EXPECT_NEAR(role->position().x, 820, 1);
	EXPECT_EQ(the<SceneController>().getOtherRoleInfo(OTHER)->lv, 9);

	Obj *touched = nullptr;
	const auto touches = the<Event>().Register(ON_OBJ_TOUCH, [&](Obj &obj, Vec2) { touched = &obj; });
	tap(the<Game>().getScreenPosition(*role) + Vec2{0, 50});
	EXPECT_EQ(touched, role);

	receive(ObjectLeftScene{TOWN_ID, OTHER});
	EXPECT_FALSE(findObj(OTHER));
	EXPECT_FALSE(the<SceneController>().getOtherRoleInfo(OTHER));

	// With hide_others at 0 the listed players come back. The list also contains the hero under
	// his own id, and he must remain the hero.
	DATA_SCENE_USER himself = other;
	himself.player_id = the<Game>().getMainRole()->getInstID();
	receive(OtherPlayersHidden{.hide_others = 0, .scene = TOWN_ID, .roles = {other, himself}});
	EXPECT_TRUE(findObj(OTHER));
	EXPECT_TRUE(the<Scene>().hero());
	// The role is walking when it gets hidden, so the removal is tried on a moving object.
	receive(WalkVelocityChanged{OTHER, 700, 100, 100, 0});
	receive(OtherPlayersHidden{.hide_others = 1, .scene = TOWN_ID});
	EXPECT_FALSE(findObj(OTHER));
}

// The mount's figure is already loaded here, the rider's isn't.
TEST_F(OthersTest, MountLeavesWithItsRider)
{
	constexpr int MOUNT = 42000803;
	// Mount 0 means dismounting. The hero mounts and dismounts only to get the figure loaded, and
	// leaves no mount of his own that would spoil the check at the end.
	for(const int mount : {MOUNT, 0})
		receive(PlayerMountChanged{the<Game>().getMainRole()->getInstID(), mount});
	DATA_SCENE_USER rider = other;
	rider.mount_id = MOUNT;
	// Both messages are pushed without a tick in between, so the rider leaves before his figure
	// can load. With receive() he would have 0.2 seconds for it.
	server().findPlayerByName("灯影")->push(PlayerEnteredScene{rider});
	server().findPlayerByName("灯影")->push(ObjectLeftScene{TOWN_ID, OTHER});
	receive(PlayerMountChanged{OTHER, MOUNT}); // arrives after the rider has left
	EXPECT_TRUE(the<Scene>().findObjsByType(ObjType::eMount).empty());
}

TEST_F(OthersTest, ItemPickedUpByAnotherPlayerVanishesSilently)
{
	constexpr ObjId COINS{555};
	enterBarrier(41000201);
	receive(PlayerEnteredScene{other});
	const auto item = DropItem::create({{RewardType::eCoin, 100}});
	item->setInstID(COINS);
	item->setPosition(the<Game>().getMainRole()->position() + Vec2{300, 0});
	the<Scene>().objJoinScene(item);
	receive(ItemPickedUp{COINS, OTHER});
	EXPECT_FALSE(findObj(COINS));
	// A text about the pickup would be an extra child of the hero's node. Looking after every tick
	// also catches one that appears and fades again in between.
	for(int i = 0; i < 60; i++) {
		tick();
		ASSERT_TRUE(the<Game>().getMainRole()->sayNode().getExtraChildren().empty());
	}
}

TEST_F(OthersTest, ChangesWhileTheSceneLoadsAreNotLost)
{
	constexpr ObjId NEWCOMER{77002}, BANDIT{10001}, WANDERER{10002};
	DATA_SCENE_USER newcomer = other;
	newcomer.player_id = NEWCOMER;

	// All changes follow directly after SceneEntered, before the client has loaded the scene, so
	// it must keep them and apply them in this order. OTHER and BANDIT are listed and then leave,
	// NEWCOMER enters and is then renamed, and WANDERER is listed at 900 but stops at 500.
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id,
								 .self = DATA_SCENE_SELF{300, 100},
								 .roles = {other},
								 .mons = {{.instance_id = BANDIT, .mid = 42000001, .x = 900, .y = 100},
										  {.instance_id = WANDERER, .mid = 42000001, .x = 900, .y = 100}}});
		player.push(PlayerEnteredScene{newcomer});
		player.push(PlayerNameChanged{NEWCOMER, "风筝"});
		player.push(ObjectLeftScene{request.scene_id, OTHER});
		player.push(ObjectLeftScene{request.scene_id, BANDIT});
		player.push(WalkStopped{WANDERER, 500, 100});
	});
	the<SceneController>().enterScene(5000002);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(5000002) && the<Scene>().hero(); }));

	EXPECT_FALSE(findObj(OTHER) || findObj(BANDIT));
	ASSERT_TRUE(findObj(WANDERER));
	EXPECT_EQ(findObj(WANDERER)->position().x, 500);
	ASSERT_TRUE(findObj(NEWCOMER) && the<SceneController>().getOtherRoleInfo(NEWCOMER));
	EXPECT_EQ(findObj(NEWCOMER)->getName(), "风筝");

	receive(PlayerMountChanged{NEWCOMER, 42000803}); // a mount from town isn't shown in a fight
	EXPECT_FALSE(findObj(NEWCOMER)->riding.isMountPending() || findObj(NEWCOMER)->riding.mount());
}

TEST_F(OthersTest, OtherPlayersAppearInPrivateCopiesOfAScene)
{
	// This id is above 2147483647, so a signed 32-bit integer can't hold it.
	constexpr ObjId DUEL{3005000003}; // the server numbers the copies of a scene
	// The client hasn't asked for this scene. The server moves the player there by itself, so the
	// test waits for the entry instead of calling enterScene().
	receive(SceneEntered{.scene = DUEL, .roles = {other}});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(1);
	EXPECT_TRUE(findObj(OTHER));
}

// The server may report a monster's health before the monster is in the scene.
TEST_F(OthersTest, HealthReportedBeforeAMonsterAppearsIsKept)
{
	constexpr ObjId MONSTER{10001}, DEAD{10002}, FALLEN{10004};
	const DATA_BATTLE_ATTR strong{.hp = 900, .hpLim = 900}, lifeless{.hpLim = 900};
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		// The monster of type 5 has no row in the table and must not keep the others from
		// appearing. FALLEN comes with a health limit but no health, so it has to vanish by
		// itself.
		player.push(SceneEntered{
			.scene = request.scene_id,
			.self = DATA_SCENE_SELF{300, 100},
			.mons = {{.instance_id = MONSTER, .mid = 42000001, .x = 900, .y = 100, .battle_attr = strong},
					 {.instance_id = DEAD, .mid = 42000001, .x = 900, .y = 100, .battle_attr = strong},
					 {.instance_id = ObjId(10003), .mid = 5},
					 {.instance_id = FALLEN, .mid = 42000001, .x = 900, .y = 100, .battle_attr = lifeless}}});
		// A limit of 0 leaves the known limit as it is, so MONSTER ends up with 250 of 900.
		player.push(FighterLifeChanged{.instance_id = MONSTER, .hp = 250, .hp_lim = 0});
		player.push(FighterLifeChanged{.instance_id = DEAD, .hp = 0, .hp_lim = 0});
	});
	the<SceneController>().enterScene(5000002);
	ASSERT_TRUE(wait([&] { return findObj(MONSTER) && the<Scene>().hero(); }));
	errors.clear(); // about the monster that isn't in the table

	EXPECT_TRUE(the<Game>().isBattleControlledByRemote());
	EXPECT_EQ(findObj(MONSTER)->attr.hp, 250);
	EXPECT_EQ(findObj(MONSTER)->attr.hpLim, 900);
	// The dead monster may be gone already or still lie in the scene. Only a living one would be
	// wrong.
	EXPECT_FALSE(findObj(DEAD) && findObj(DEAD)->attr.hp > 0);
	EXPECT_TRUE(wait([&] { return !findObj(FALLEN); }));

	std::string events;
	const auto reviveSubscription = the<Event>().Register(ON_REVIVE, [&](Obj &) { events += "r"; });
	const auto hpSubscription = the<Event>().Register(ON_HP_CHANGE, [&](Obj &) { events += "h"; });
	// Writing the health directly raises no event. The report of 40 then finds a dead monster, so
	// it counts as a revival, and ON_REVIVE comes before ON_HP_CHANGE.
	findObj(MONSTER)->attr.hp = 0;
	receive(FighterLifeChanged{.instance_id = MONSTER, .hp = 40, .hp_lim = 0});
	EXPECT_EQ(events, "rh");

	// A push takes less than a second, so the message says 0, but the monster moves all the same. If it is far from
	// where the server hit it, it is first moved there.
	findObj(MONSTER)->superBodyOverride = false; // unlike the world boss, this monster can be pushed
	// The monster at 700 is only 50 away from the reported 750, so it is pushed from where it
	// stands, to 700 + 60 = 760. The second hit is reported at 400, which is 360 away, so the
	// monster is first moved there and ends at 400 + 60 = 460.
	findObj(MONSTER)->setPosition(700, 100);
	receive(FighterPushedBack{.instance_id = MONSTER, .x = 750, .y = 100, .distX = 60});
	tick(0.5);
	EXPECT_NEAR(findObj(MONSTER)->position().x, 760, 2);
	receive(FighterPushedBack{.instance_id = MONSTER, .x = 400, .y = 100, .distX = 60});
	tick(0.5);
	EXPECT_NEAR(findObj(MONSTER)->position().x, 460, 2);

	std::vector<std::string> sounds;
	the<Audio>().onPlay = [&](const std::string &file) { sounds.push_back(file); };
	// The death is reported twice, but its sound may play only once.
	for(int i = 0; i < 2; i++)
		receive(FighterLifeChanged{.instance_id = MONSTER, .hp = 0, .hp_lim = 0});
	// The callback refers to the local vector, so it must not outlive this test.
	the<Audio>().onPlay = nullptr;
	EXPECT_EQ(sounds, std::vector<std::string>{"sound/monster/232.wav"});
}

// The server controls this monster, so the client learns only from its actions that it has arrived.
TEST_F(OthersTest, MonsterThatJumpedIntoTheSceneCanAttack)
{
	constexpr ObjId MONSTER{10001};
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id, .self = DATA_SCENE_SELF{300, 100}});
	});
	the<SceneController>().enterScene(5000002);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(5000002) && the<Scene>().hero(); }));

	// With this state the monster joins the scene unseen and shows itself when it jumps in.
	receive(MonsterAddedToScene{.scene_id = currentSceneId(),
								.mon = {.instance_id = MONSTER, .mid = 42000001, .x = 900, .y = 400},
								.mon_init_config = DATA_MON_INIT_CONFIG{.state = "2"}});
	ASSERT_TRUE(findObj(MONSTER));
	EXPECT_FALSE(findObj(MONSTER)->visible());

	// The jump leads from 900, 400, where the monster was placed, to 700, 100. The two seconds
	// give it time to land before the skill is launched.
	receive(MonsterJumpedIn{currentSceneId(), MONSTER, 900, 400, 700, 100});
	tick(2);
	EXPECT_TRUE(findObj(MONSTER)->visible());

	receive(SkillMoveLaunched{
		.scene_id = currentSceneId(), .instance_id = MONSTER, .skill_id = 21001, .skill_lv = 1, .posture_index = 1});
	EXPECT_EQ(findObj(MONSTER)->getState(), ObjState::eSKILL);
}

// The map's monsters are preloaded under consecutive ids. One that arrives before the map is read shifts these ids.
TEST_F(OthersTest, MonstersHaveTheTypeThatTheServerSends)
{
	constexpr int SCENE = 5005001, PAPER_MAN = 42000053, LANTERN = 42000013;
	// EARLY arrives during loading and takes an id that the preloaded monsters would otherwise
	// use. The object prepared under FIRST_LANTERN may then have another type, so the type must
	// come from the message.
	constexpr ObjId EARLY{10006}, FIRST_LANTERN{10009};
	const auto makeMonsterMessage = [](ObjId id, int monster) {
		return MonsterAddedToScene{.scene_id = ObjId(SCENE),
								   .mon = {.instance_id = id, .mid = monster, .x = 900, .y = 60}};
	};
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id, .self = DATA_SCENE_SELF{300, 60}});
		player.push(makeMonsterMessage(EARLY, PAPER_MAN));
	});
	the<SceneController>().enterScene(SCENE);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(SCENE) && the<Scene>().hero(); }));
	receive(makeMonsterMessage(FIRST_LANTERN, LANTERN));
	// The cast gives null both for a missing object and for one that isn't a monster, so a single
	// assertion covers both.
	const auto *lantern = dynamic_cast<Monster *>(findObj(FIRST_LANTERN));
	ASSERT_TRUE(lantern);
	EXPECT_EQ(lantern->row.id, LANTERN);
}

// The server reports the fight from the moment it admits the player, long before his scene is loaded.
TEST_F(OthersTest, FightContinuesWhileThePlayerLoadsTheScene)
{
	constexpr ObjId RESPAWNED{10001};
	const ObjId self = the<Game>().getMainRole()->getInstID();
	// Only the health limit is set, so the monster is dead when the player enters.
	DATA_SCENE_MON monster{
		.instance_id = RESPAWNED, .mid = 42000053, .x = 900, .y = 500, .battle_attr = DATA_BATTLE_ATTR{.hpLim = 900}};
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id, .self = DATA_SCENE_SELF{300, 500}, .mons = {monster}});
		// The message already pushed has its own copy, in which the monster stays dead. Only the
		// revival carries the 900.
		monster.battle_attr->hp = 900;
		player.push(MonsterRevived{.scene_id = request.scene_id, .mon = monster});
		player.push(FighterLifeChanged{.instance_id = self, .hp = 70});
		player.push(AreaCleared{request.scene_id});
	});

	int nextMapRequests = 0;
	server().answer<EnterNextDungeon>([&](Player &, const EnterNextDungeon &) { nextMapRequests++; });

	the<SceneController>().enterScene(5005001);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(5005001) && the<Scene>().hero(); }));

	EXPECT_EQ(the<Scene>().hero()->attr.hp, 70);
	// The checks below are mostly about things that must not happen: a second monster, the removal
	// of the revived one and a request for the next map. Four seconds give them time to show.
	tick(4);
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eMonster).size(), 1u);
	EXPECT_TRUE(findObj(RESPAWNED) && findObj(RESPAWNED)->attr.hp > 0);
	EXPECT_EQ(nextMapRequests, 0);
	// The cleared area isn't the last one of this map, so the hero gets a place to walk to instead
	// of a new map.
	EXPECT_TRUE(the<BattleCourse>().getPendingNextAreaX());
}

// The server may have received the first request too early, and ignored it.
TEST_F(OthersTest, NextMapIsRequestedAgainWhenTheServerClearsTheLastAreaAgain)
{
	int nextMapRequests = 0;
	server().answer<EnterNextDungeon>([&](Player &, const EnterNextDungeon &) { nextMapRequests++; });
	server().answer<EnterScene>([](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id, .self = DATA_SCENE_SELF{300, 500}});
	});
	the<SceneController>().enterScene(5005001);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(5005001) && the<Scene>().hero(); }));
	// Goes to the last area first, because clearing an earlier one only opens the next area and
	// requests no map.
	while(the<MapLayer>().getNextArea())
		the<MapLayer>().goNextArea();

	// The handler only counts and never moves the player on, so the second message concerns the
	// same area and must lead to a second request.
	for(int expectedRequests : {1, 2}) {
		receive(AreaCleared{currentSceneId()});
		EXPECT_EQ(nextMapRequests, expectedRequests);
	}
}

// The second item reuses the cached figure of the first, so it has a figure before it joins the scene.
TEST_F(OthersTest, ItemsDroppedByTheServerLieOnTheGround)
{
	server().answer<EnterScene>([](Player &player, const EnterScene &request) {
		player.push(SceneEntered{.scene = request.scene_id, .self = DATA_SCENE_SELF{300, 100}});
	});
	the<SceneController>().enterScene(5000002);
	ASSERT_TRUE(wait([&] { return currentSceneId() == ObjId(5000002) && the<Scene>().hero(); }));

	for(const ObjId id : {ObjId(20001), ObjId(20002)}) {
		receive(ItemDropped{.scene_id = currentSceneId(),
							.instance_id = id,
							.reward_item = {.type = RewardType::eCoin},
							.x = 700,
							.y = 100});
		// Gives the item time to come down before its height is checked.
		tick(1);
		ASSERT_TRUE(findObj(id));
		EXPECT_EQ(findObj(id)->getCurrentFloatingHeight(), 0);
	}
}

TEST_F(OthersTest, NamesOfNearbyPlayersDoNotOverlap)
{
	const Vec2 heroPosition = the<Game>().getMainRole()->position();
	// The players stand at offsets of 0, 0 and 10, 5 and 20, 10 from the hero, so close that their
	// names would cover each other if nothing moved them apart.
	for(uint8_t i = 0; i < 3; i++)
		receive(PlayerEnteredScene{{.player_id = ObjId(77010 + i),
									.name = "路人" + std::to_string(i),
									.career = uint8_t(1 + i),
									.gender = 1,
									.lv = 9,
									.x = int16_t(heroPosition.x + 10 * i),
									.y = int16_t(heroPosition.y + 5 * i)}});
	tick(1);

	std::vector<Rect> names;
	for(Obj *fighter : the<Scene>().getObjs()) {
		const Node &name = fighter->nameNode().mNameTtf;
		if(!fighter->getName().empty() && name.visibleInTree())
			names.push_back(getNodeWorldSpaceRect(name));
	}
	// Without this check the loop below would also pass with an empty list.
	EXPECT_GE(names.size(), 3u);
	// As j stays below i, each pair is compared once and no name is compared with itself.
	for(size_t i = 0; i < names.size(); i++)
		for(size_t j = 0; j < i; j++)
			EXPECT_FALSE(names[i].intersects(names[j])) << "name " << i << " overlaps name " << j;
}
