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
constexpr int WING = 47, TITLE = 48, GLOW = 50;
constexpr const char *BACK = "chibang_duiwei", *HAND = "wuqi_effect";

// The resource of the figure that is attached to a bone; empty for none.
std::string on(const Role &who, const char *bone)
{
	const Armature *figure = who.getArmature();
	const auto *worn = figure ? dynamic_cast<Armature *>(figure->attachedNode(bone)) : nullptr;
	return worn ? worn->armatureName().substr(worn->armatureName().rfind('/') + 1) : "";
}

bool bears(Role &who, const std::string &title)
{
	const FramePtr picture = the<Frames>().find(title);
	return std::ranges::any_of(who.nameNode().children(), [&](Node *child) {
		const auto *sprite = dynamic_cast<Sprite *>(child);
		return sprite && picture && sprite->frame() == picture;
	});
}

class LooksTest : public GameTest {
protected:
	LooksTest()
	{
		other = server().createRole("friend", "友人", Career::eFefan, GenderType::Male);
		other->scene = TOWN;
		enterGame();
		hero = server().findPlayerByName("灯影");
	}
	Role *friendsFigure() { return dynamic_cast<Role *>(the<Scene>().findObj(other->id)); }
	Role &heroFigure() { return *the<Game>().getMainRole(); }
	void wears(const std::shared_ptr<Player> &who, int wing)
	{
		changeLook<SCMD28004>(*who, WING, &DATA_GEN_ATTR::wing_id, wing);
	}

	std::shared_ptr<Player> other, hero;
};
}

TEST_F(LooksTest, LastChosenWingsGlowAndTitleShowOnEveryHero)
{
	ASSERT_TRUE(friendsFigure());
	for(auto &who : {other, hero}) {
		Role &figure = who == hero ? heroFigure() : *friendsFigure();
		wears(who, 1);
		wears(who, 2); // before the first wings have loaded
		EXPECT_TRUE(wait([&] { return on(figure, BACK) == "7102"; }));
		const Node *wings = figure.getArmature()->attachedNode(BACK);
		the<WingController>().load_wing(figure, 2);
		EXPECT_EQ(figure.getArmature()->attachedNode(BACK), wings)
			<< "loading the same wings again keeps their animation";
		wears(who, 1);
		wears(who, 0);
		tick(2);
		EXPECT_EQ(on(figure, BACK), "");
	}
	changeLook<SCMD15073>(*other, GLOW, &DATA_GEN_ATTR::shining_weapon, 7301);
	EXPECT_TRUE(wait([&] { return on(*friendsFigure(), HAND) == "37301"; }));
	EXPECT_EQ(the<SceneController>().getOtherRoleInfo(other->id)->shining_weapon, 7301);
	changeLook<SCMD15073>(*other, GLOW, &DATA_GEN_ATTR::shining_weapon, 0);
	tick(0.2);
	EXPECT_EQ(on(*friendsFigure(), HAND), "");
	for(const int title : {2, 0}) {
		changeLook<SCMD28014>(*other, TITLE, &DATA_GEN_ATTR::title_id, title);
		tick(0.2);
		EXPECT_EQ(bears(*friendsFigure(), "7202.png"), title == 2);
	}
}

TEST_F(LooksTest, WingsChangedWhileASceneLoadsShowAfterwards)
{
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, TOWN.value());
	wears(other, 2);
	tick(2);
	EXPECT_EQ(on(*friendsFigure(), BACK), "");
	the<Event>().Trigger(ON_ENTER_SCENE, TOWN.value());
	EXPECT_TRUE(wait([&] { return on(*friendsFigure(), BACK) == "7102"; }));
}

TEST_F(LooksTest, WingsAndGlowShowInAFight)
{
	wears(hero, 2);
	changeLook<SCMD15073>(*hero, GLOW, &DATA_GEN_ATTR::shining_weapon, 7301);
	enterBarrier(41000201);
	EXPECT_TRUE(wait([&] { return on(heroFigure(), BACK) == "7102" && on(heroFigure(), HAND) == "17301"; }));
}

TEST_F(LooksTest, SecondMountShowsWhenTheFirstIsStillLoading)
{
	constexpr int MOUNT = 43, SECOND = 42000804;
	for(const int mount : {42000803, SECOND})
		changeLook<SCMD16007>(*other, MOUNT, &DATA_GEN_ATTR::mount_id, mount);
	tick(3);
	const Mount *under = friendsFigure()->riding.mount();
	EXPECT_TRUE(under && under->mTpltID == SECOND);
}

TEST_F(LooksTest, JadeStoneGlowFollowsTheHeroOnAndOffAMount)
{
	constexpr int MOUNT = 43;
	Role &figure = *friendsFigure();
	const auto glowsAt = [&] {
		for(Node *child : figure.nameNode().children())
			if(const auto *glow = dynamic_cast<SceneEffect *>(child))
				return figure.nameNode().position().y + glow->position().y;
		return -1000.f;
	};
	changeLook<SCMD16007>(*other, MOUNT, &DATA_GEN_ATTR::mount_id, 42000803);
	ASSERT_TRUE(wait([&] { return figure.riding.mount(); }));
	figure.updateJadeStoneSuite(1);
	EXPECT_EQ(glowsAt(), figure.riding.mount()->getResourceHeight());
	changeLook<SCMD16007>(*other, MOUNT, &DATA_GEN_ATTR::mount_id, 0);
	ASSERT_TRUE(wait([&] { return !figure.riding.mount(); }));
	EXPECT_EQ(glowsAt(), 0);
}

TEST_F(LooksTest, OtherPlayersDoNotStandInFightingPoseInTown)
{
	enterBarrier(41000201);
	EXPECT_EQ(heroFigure().currentAnimation(), "fightIdle");
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([&] { return the<Game>().isTown() && friendsFigure(); }));
	EXPECT_EQ(friendsFigure()->currentAnimation(), "stand");
}

TEST_F(LooksTest, PlayerWhoMovedWhileTheTownLoadedStandsAtHisGoal)
{
	enterBarrier(41000201);
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	ASSERT_FALSE(friendsFigure());
	walk(*other, 500, 100, 440, 0);
	stop(*other, 900, 100);
	ASSERT_TRUE(wait([&] { return friendsFigure(); }));
	EXPECT_EQ(friendsFigure()->position().x, 900);
}

// Each player has a client of his own.
TEST_F(LooksTest, TwoPlayersSeeEachOthersNewWingsMountGlowAndTitle)
{
	const auto network = std::shared_ptr<Tcp>(std::shared_ptr<void>(), &the<Tcp>());
	Runtime &mine = *Runtime::current();
	Client second({.package = SOURCE_ROOT,
				   .data = files.path("others"),
				   .settings = {{"traffic_key_suffix", "123456789012"}},
				   .prepare = [&] {
					   Runtime::current()->provide<Tcp>(network);
					   the<Log>().onConsoleLine = [](const std::string &) {};
				   }});
	Runtime &theirs = *Runtime::current();
	the<GameCfg>().loadConfigFiles({}, {});
	the<GameMgr>().gotoLoginScene();
	the<RoleController>().setRoleID(other->id);
	logInWhenConnected("friend", "友人");
	the<GameSocket>().connect();
	const auto both = [&](auto until) {
		for(int frame = 0; frame < 900; frame++) {
			second.tick(1 / 30.0);
			mine.makeCurrent();
			tick();
			theirs.makeCurrent();
			if(until())
				break;
		}
		return until();
	};
	const auto seenBySecond = [&](ObjId who) {
		const auto *figure = dynamic_cast<Role *>(the<Scene>().findObj(who));
		return figure ? on(*figure, BACK) : "";
	};
	ASSERT_TRUE(both([&] { return the<SceneEntry>().isEnterSceneCompleted() && the<Scene>().findObj(hero->id); }));

	mine.makeCurrent(); // the server uses the clock of this client
	giveWing(*hero, 2);
	giveWing(*other, 9);
	the<WingController>().changeState(2);
	theirs.makeCurrent();
	the<WingController>().changeState(9);
	EXPECT_TRUE(both([&] { return seenBySecond(hero->id) == "7102" && seenBySecond(other->id) == "7101"; }));

	hero->data<Glow>().star = 12;
	giveTitle(*hero, 2);
	mine.makeCurrent();
	the<MountController>().change_mount(42000803);
	the<ShiningWeaponController>().use_weapon(1);
	the<TitleController>().wearTitle(2);
	theirs.makeCurrent();
	EXPECT_TRUE(both([&] {
		auto *figure = dynamic_cast<Role *>(the<Scene>().findObj(hero->id));
		const Mount *mount = figure ? figure->riding.mount() : nullptr;
		return mount && mount->mTpltID == 42000803 && on(*figure, HAND) == "17301" && bears(*figure, "7202.png");
	}));
	mine.makeCurrent();
	EXPECT_TRUE(wait([&] { return on(*friendsFigure(), BACK) == "7101" && on(heroFigure(), BACK) == "7102"; }));
}
