#include "config/tables/PortalCfg.h"
#include "scene/HeroTest.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/NPC.h"
#include "scene/actors/Portal.h"

using enum ObjState::Value;

class AutoPathTest : public HeroTest {
protected:
	AutoPathTest() { defineSkills({{}}); }
	template <class T> T &placeInScene(std::shared_ptr<T> obj, Vec2 at)
	{
		obj->setPosition(at);
		obj->loadAnimate();
		scene.objJoinScene(obj);
		return *obj;
	}
	MainRole &role = addHero({100, 100});
	AutoPath &path = role.path;
};

TEST_F(AutoPathTest, HeroWalksToHisGoalUntilThePlayerSteers)
{
	path.autoFindPath({.autoFindPathType = AutoFindPathType::ePosition, .position = {500, 100}});
	run(0.5);
	EXPECT_TRUE(path.isFindingPath());

	// The newest goal counts.
	path.autoFindPath({.autoFindPathType = AutoFindPathType::ePosition, .position = {300, 200}});
	EXPECT_TRUE(path.isFindingPath());
	run(1);
	EXPECT_EQ(role.position(), (Vec2{300, 200}));
	EXPECT_FALSE(path.isFindingPath());

	auto &friendly = placeInScene(std::make_shared<NPC>(1, BODY), {900, 200});
	path.autoFindPath({.npcid = ObjId(999)}); // there is no such NPC
	EXPECT_FALSE(path.isFindingPath());
	path.autoFindPath({.npcid = friendly.getInstID()});
	run(0.5);
	EXPECT_GT(role.position().x, 450);
	moveStick({-90, 0});
	run(0.5);
	EXPECT_FALSE(path.isFindingPath());
	EXPECT_LT(role.position().x, 450);
}

// Scenes are connected in the order of their ids, so the portal to scene 7 also leads towards scene 9.
TEST_F(AutoPathTest, PathToAnotherSceneContinuesBehindThePortal)
{
	files.write("ini/portal.ini", "[1]\ntargetSceneID=7\nportalType=0\n[2]\ntargetSceneID=8\nportalType=2\n");
	the<PortalCfg>().load();
	for(int id : {1, 2})
		placeInScene(std::make_shared<Obj>(BODY, ObjType::ePortal), {100.f + 200 * id, 100}).mTpltID = id;
	path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = 9});
	run(0.1);
	role.stand(); // as when a screen opens
	EXPECT_FALSE(path.isFindingPath());

	path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = 9});
	run(1);
	EXPECT_EQ(role.position(), (Vec2{300, 100}));
	EXPECT_TRUE(path.isFindingPath());

	scene.objLeaveScene(role);
	EXPECT_TRUE(path.isFindingPath());
	scene.objJoinScene(std::static_pointer_cast<Obj>(role.shared_from_this()));

	path.cancelAutoFindPath();
	path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = -1}); // no portal leads there
	EXPECT_FALSE(path.isFindingPath());
}

// The hero may already stand inside a portal when the player logs in. The portal stays closed until his path leads
// through it.
TEST_F(AutoPathTest, HeroStandingInAPortalUsesItOnlyIfHisPathLeadsThrough)
{
	files.write("ini/portal.ini", "[1]\nres_id=" + std::to_string(BODY) + "\ntargetSceneID=7\nportalType=0\n");
	the<PortalCfg>().load();
	placeInScene(Portal::create(1), role.position()).mTpltID = 1;
	run(0.1);
	EXPECT_FALSE(role.mIgnoreJs);
	path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = 9});
	run(0.1);
	EXPECT_TRUE(role.mIgnoreJs);
}

// An escort battle is lost once all the escorted people are dead, so the total includes those who no longer follow.
TEST_F(AutoPathTest, RemovedFollowersStillCountAsEscorted)
{
	Followers &followers = *role.followers;
	auto &firstPerson = addFighter(ObjType::eEscapeNPC, {100, 0}),
		 &secondPerson = addFighter(ObjType::eEscapeNPC, {200, 0});
	followers.addFollower(firstPerson);
	followers.addFollower(firstPerson);
	followers.addFollower(secondPerson);
	followers.EscapeNPCDead();
	followers.removeFollower(firstPerson);
	followers.removeFollower(role);

	EXPECT_EQ(followers.getFollowers().size(), 1u);
	EXPECT_EQ(followers.getEscapeNPCCount(), 2);
	EXPECT_EQ(followers.getEscapeNPCDeadCount(), 1);
	followers.updateFollowersActArea({0, 0, 50, 50});
	EXPECT_EQ(secondPerson.actArea, (Rect{0, 0, 50, 50}));
	EXPECT_FALSE(firstPerson.actArea);
}
