/*
 * Changes the looks of heroes on the server side and checks what the client's figures then wear.
 * The fixture puts a second player into the town before the client enters the game, so tests can
 * watch the own hero as well as somebody else's figure. Most tests send a changed attribute with
 * changeLook(), give the resource time to load and read the result back from a bone of the
 * armature or from the children of the name node. The last test runs two clients against one
 * server instead and switches the current Runtime, which decides whose scene and controllers a
 * the<...>() lookup reaches.
 */
#include "gameserver/Looks.h"
#include "GameTest.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Armature.h"
#include "engine/Sprite.h"
#include "engine/Tcp.h"
#include "features/mount/MountController.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/title/TitleController.h"
#include "features/wing/WingController.h"
#include "gameserver/Finery.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_16.h"
#include "net/messages/pt_28.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"

namespace {
constexpr int MOUNT_ATTRIBUTE = 43, WING_ATTRIBUTE = 47, TITLE_ATTRIBUTE = 48, GLOW_ATTRIBUTE = 50;
constexpr const char *WING_BONE = "chibang_duiwei", *WEAPON_BONE = "wuqi_effect";

// The resource of the figure that is attached to a bone; empty for none.
std::string getAttachedResource(const Role &role, const char *bone)
{
	const Armature *figure = role.getArmature();
	const auto *worn = figure ? dynamic_cast<Armature *>(figure->attachedNode(bone)) : nullptr;
	// Cuts the name after the last slash. A name without a slash stays whole, because rfind() then
	// returns npos and npos + 1 is 0.
	return worn ? worn->armatureName().substr(worn->armatureName().rfind('/') + 1) : "";
}

bool showsTitle(Role &role, const std::string &title)
{
	// An unknown picture gives false: without the check for null, a sprite that has no frame would
	// match a picture that wasn't found.
	const FramePtr picture = the<Frames>().find(title);
	return std::ranges::any_of(role.nameNode().children(), [&](Node *child) {
		const auto *sprite = dynamic_cast<Sprite *>(child);
		return sprite && picture && sprite->frame() == picture;
	});
}

class LooksTest : public GameTest {
protected:
	LooksTest()
	{
		// The friend has to be in the town before enterGame(), so that his figure comes with the
		// scene.
		friendPlayer = server().createRole("friend", "友人", Career::eFefan, GenderType::Male);
		friendPlayer->scene = TOWN;
		enterGame();
		hero = server().findPlayerByName("灯影");
	}
	// Null while the friend has no figure in the scene, for example just after a return to town.
	// The figure is looked up on each call, since it doesn't survive a change of scene.
	Role *friendsFigure() { return dynamic_cast<Role *>(the<Scene>().findObj(friendPlayer->id)); }
	Role &heroFigure() { return *the<Game>().getMainRole(); }
	void changeWings(const std::shared_ptr<Player> &player, int wing)
	{
		changeLook<PlayerWingsChanged>(*player, WING_ATTRIBUTE, &DATA_GEN_ATTR::wing_id, wing);
	}

	std::shared_ptr<Player> friendPlayer, hero;
};
}

TEST_F(LooksTest, LastChosenWingsGlowAndTitleShowOnEveryHero)
{
	ASSERT_TRUE(friendsFigure());
	// The same steps run for both figures, since the own hero and another player's hero must react
	// alike.
	for(auto &player : {friendPlayer, hero}) {
		Role &figure = player == hero ? heroFigure() : *friendsFigure();
		changeWings(player, 1);
		changeWings(player, 2); // before the first wings have loaded
		EXPECT_TRUE(wait([&] { return getAttachedResource(figure, WING_BONE) == "7102"; }));

		const Node *wings = figure.getArmature()->attachedNode(WING_BONE);
		the<WingController>().load_wing(figure, 2);
		EXPECT_EQ(figure.getArmature()->attachedNode(WING_BONE), wings)
			<< "loading the same wings again keeps their animation";

		// Takes the wings off while the first ones may still be loading. The fixed time matters:
		// waiting for an empty bone could succeed before a late load attaches its wings.
		changeWings(player, 1);
		changeWings(player, 0);
		tick(2);
		EXPECT_EQ(getAttachedResource(figure, WING_BONE), "");
	}

	// The expected resource has a digit before the glow's number: 7301 becomes 37301 for the
	// friend, but 17301 for the hero in the tests below.
	changeLook<PlayerWeaponGlowChanged>(*friendPlayer, GLOW_ATTRIBUTE, &DATA_GEN_ATTR::shining_weapon, 7301);
	EXPECT_TRUE(wait([&] { return getAttachedResource(*friendsFigure(), WEAPON_BONE) == "37301"; }));
	// The stored data about the other player has to follow too, not just the visible figure.
	EXPECT_EQ(the<SceneController>().getOtherRoleInfo(friendPlayer->id)->shining_weapon, 7301);

	changeLook<PlayerWeaponGlowChanged>(*friendPlayer, GLOW_ATTRIBUTE, &DATA_GEN_ATTR::shining_weapon, 0);
	tick(0.2);
	EXPECT_EQ(getAttachedResource(*friendsFigure(), WEAPON_BONE), "");

	// Title 2 must put its picture at the name and title 0 must remove it again, so the expected
	// result is true in the first pass and false in the second.
	for(const int title : {2, 0}) {
		changeLook<PlayerTitleChanged>(*friendPlayer, TITLE_ATTRIBUTE, &DATA_GEN_ATTR::title_id, title);
		tick(0.2);
		EXPECT_EQ(showsTitle(*friendsFigure(), "7202.png"), title == 2);
	}
}

TEST_F(LooksTest, WingsChangedWhileASceneLoadsShowAfterwards)
{
	// Both events are triggered by hand, so the client believes that a scene is loading until
	// ON_ENTER_SCENE, while the friend's figure stays available. After two seconds the wings would
	// otherwise be visible, so the empty bone shows that they were held back.
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, TOWN.value());
	changeWings(friendPlayer, 2);
	tick(2);
	EXPECT_EQ(getAttachedResource(*friendsFigure(), WING_BONE), "");
	the<Event>().Trigger(ON_ENTER_SCENE, TOWN.value());
	EXPECT_TRUE(wait([&] { return getAttachedResource(*friendsFigure(), WING_BONE) == "7102"; }));
}

TEST_F(LooksTest, WingsAndGlowShowInAFight)
{
	// Both looks are set in town, so the figure in the fight has to take them over. The condition
	// asks for heroFigure() each time rather than keeping a reference across the change of scene.
	changeWings(hero, 2);
	changeLook<PlayerWeaponGlowChanged>(*hero, GLOW_ATTRIBUTE, &DATA_GEN_ATTR::shining_weapon, 7301);
	enterBarrier(41000201);
	EXPECT_TRUE(wait([&] {
		return getAttachedResource(heroFigure(), WING_BONE) == "7102" &&
			   getAttachedResource(heroFigure(), WEAPON_BONE) == "17301";
	}));
}

TEST_F(LooksTest, NewMountIsShownEvenIfThePreviousOneIsStillLoading)
{
	constexpr int SECOND_MOUNT = 42000804;
	// Nothing ticks between the two changes, so the second one comes before the first mount can
	// finish loading. The fixed three seconds also leave time for the first mount to arrive late
	// and wrongly replace the second.
	for(const int mount : {42000803, SECOND_MOUNT})
		changeLook<PlayerMountChanged>(*friendPlayer, MOUNT_ATTRIBUTE, &DATA_GEN_ATTR::mount_id, mount);
	tick(3);
	const Mount *shownMount = friendsFigure()->riding.mount();
	EXPECT_TRUE(shownMount && shownMount->mTpltID == SECOND_MOUNT);
}

TEST_F(LooksTest, JadeStoneGlowFollowsTheHeroOnAndOffAMount)
{
	Role &figure = *friendsFigure();
	// The glow hangs on the name node, so its height above the hero's origin is the sum of both y
	// positions. The value for a missing glow matches neither the mount's height nor 0, so a lost
	// effect fails both comparisons.
	const auto getGlowHeight = [&] {
		constexpr float NO_GLOW = -1000;
		for(Node *child : figure.nameNode().children())
			if(const auto *glow = dynamic_cast<SceneEffect *>(child))
				return figure.nameNode().position().y + glow->position().y;
		return NO_GLOW;
	};

	changeLook<PlayerMountChanged>(*friendPlayer, MOUNT_ATTRIBUTE, &DATA_GEN_ATTR::mount_id, 42000803);
	ASSERT_TRUE(wait([&] { return figure.riding.mount(); }));
	// The glow is added while the hero is already riding, so it must start at the mount's height;
	// dismounting then has to bring the same glow down to 0.
	figure.updateJadeStoneSuite(1);
	EXPECT_EQ(getGlowHeight(), figure.riding.mount()->getResourceHeight());

	changeLook<PlayerMountChanged>(*friendPlayer, MOUNT_ATTRIBUTE, &DATA_GEN_ATTR::mount_id, 0);
	ASSERT_TRUE(wait([&] { return !figure.riding.mount(); }));
	EXPECT_EQ(getGlowHeight(), 0);
}

TEST_F(LooksTest, OtherPlayersDoNotStandInFightingPoseInTown)
{
	enterBarrier(41000201);
	EXPECT_EQ(heroFigure().currentAnimation(), "fightIdle");
	the<GameMgr>().returnToMainScene();
	// The town can be ready before the other players have appeared, so the condition asks for
	// both.
	ASSERT_TRUE(wait([&] { return the<Game>().isTown() && friendsFigure(); }));
	EXPECT_EQ(friendsFigure()->currentAnimation(), "stand");
}

TEST_F(LooksTest, PlayerWhoWalkedDuringLoadingStandsAtHisDestination)
{
	enterBarrier(41000201);
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// The friend must not have a figure yet, or the test would only check ordinary walking. His
	// movement is therefore known before he appears, and he has to show up at the x of stop(),
	// 900, and not on the way.
	ASSERT_FALSE(friendsFigure());
	walk(*friendPlayer, 500, 100, 440, 0);
	stop(*friendPlayer, 900, 100);
	ASSERT_TRUE(wait([&] { return friendsFigure(); }));
	EXPECT_EQ(friendsFigure()->position().x, 900);
}

// Each player has a client of his own.
TEST_F(LooksTest, TwoPlayersSeeEachOthersNewWingsMountGlowAndTitle)
{
	// This pointer shares ownership with nothing: the empty first argument means that the second
	// client never deletes the network, which belongs to the first one.
	const auto network = std::shared_ptr<Tcp>(std::shared_ptr<void>(), &the<Tcp>());
	Runtime &firstRuntime = *Runtime::current();
	// Creating the client makes its runtime current, so the first runtime is remembered
	// beforehand. Sharing the network in prepare lets both clients reach the same server, while
	// each has its own data directory.
	Client second({.package = SOURCE_ROOT,
				   .data = files.path("others"),
				   .settings = {{"traffic_key_suffix", "123456789012"}},
				   .prepare = [&] {
					   Runtime::current()->provide<Tcp>(network);
					   the<Log>().onConsoleLine = [](const std::string &) {};
				   }});
	Runtime &secondRuntime = *Runtime::current();
	the<GameCfg>().loadAllTablesAtOnce();
	the<GameMgr>().gotoLoginScene();
	the<RoleController>().setRoleID(friendPlayer->id);
	logInWhenConnected("friend", "友人");
	the<GameSocket>().connect();
	// Runs both clients in turn for up to 900 frames, which are 30 seconds at 1/30 second each.
	// The second runtime is current again before the condition is checked, so conditions see the
	// second client's scene, and it stays current afterwards.
	const auto tickBothUntil = [&](auto condition) {
		for(int frame = 0; frame < 900; frame++) {
			second.tick(1 / 30.0);
			firstRuntime.makeCurrent();
			tick();
			secondRuntime.makeCurrent();
			if(condition())
				break;
		}
		return condition();
	};

	const auto wingsSeenBySecond = [&](ObjId playerId) {
		const auto *figure = dynamic_cast<Role *>(the<Scene>().findObj(playerId));
		return figure ? getAttachedResource(*figure, WING_BONE) : "";
	};

	ASSERT_TRUE(
		tickBothUntil([&] { return the<SceneEntry>().isEnterSceneCompleted() && the<Scene>().findObj(hero->id); }));

	firstRuntime.makeCurrent(); // the server uses the clock of this client
	giveWing(*hero, 2);
	giveWing(*friendPlayer, 9);
	the<WingController>().changeState(2);
	// A controller acts for the client whose runtime is current, so each change of wings needs its
	// own switch before it.
	secondRuntime.makeCurrent();
	the<WingController>().changeState(9);
	EXPECT_TRUE(tickBothUntil(
		[&] { return wingsSeenBySecond(hero->id) == "7102" && wingsSeenBySecond(friendPlayer->id) == "7101"; }));

	hero->data<Glow>().star = 12;
	giveTitle(*hero, 2);
	firstRuntime.makeCurrent();
	the<MountController>().change_mount(42000803);
	the<ShiningWeaponController>().use_weapon(1);
	the<TitleController>().wearTitle(2);
	secondRuntime.makeCurrent();
	EXPECT_TRUE(tickBothUntil([&] {
		auto *figure = dynamic_cast<Role *>(the<Scene>().findObj(hero->id));
		const Mount *mount = figure ? figure->riding.mount() : nullptr;
		return mount && mount->mTpltID == 42000803 && getAttachedResource(*figure, WEAPON_BONE) == "17301" &&
			   showsTitle(*figure, "7202.png");
	}));

	// Now the opposite view: friendsFigure() and heroFigure() look into the current client's
	// scene, so the first runtime has to be current.
	firstRuntime.makeCurrent();
	EXPECT_TRUE(wait([&] {
		return getAttachedResource(*friendsFigure(), WING_BONE) == "7101" &&
			   getAttachedResource(heroFigure(), WING_BONE) == "7102";
	}));
}
