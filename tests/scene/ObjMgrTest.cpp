/*
 * Checks that the object manager spreads preloading over frames, gives requested objects
 * consecutive ids and refuses a second preload while one is running. The tests queue requests,
 * start the preload and count the ticks until its callback, compared with a run that has nothing
 * queued.
 */
#include "scene/ObjMgr.h"
#include "GameTest.h"
#include "battle/fighter/Obj.h"
#include "config/GameCfg.h"
#include "scene/Scene.h"

namespace {
constexpr int ROBBER = 42000001;

class ObjMgrTest : public GameTest {
protected:
	ObjMgrTest() { the<GameCfg>().loadAllTablesAtOnce(); }

	// Runs the requested preloads and returns the number of frames until the callback.
	int countPreloadFrames()
	{
		bool done = false;
		the<ObjMgr>().startPreload([&] { done = true; });
		int frames = 0;
		// The limit of 100 frames turns a callback that never comes into a wrong count instead of
		// an endless loop.
		while(!done && frames < 100) {
			tick(1 / 30.0);
			frames++;
		}
		return frames;
	}
};
}

TEST_F(ObjMgrTest, PreloadsOneObjectPerStep)
{
	auto &objects = the<ObjMgr>();
	const int idle = countPreloadFrames();
	const ObjId first = objects.requestPreload(ObjType::eMonster, ROBBER);
	const ObjId second = objects.requestPreload(ObjType::eMonster, ROBBER);
	EXPECT_EQ(second.value(), first.value() + 1);
	EXPECT_FALSE(objects.requestPreload(ObjType::eMainRole, 1));
	objects.requestArmCache(101, 2);
	EXPECT_EQ(countPreloadFrames(), idle + 2); // the first of three steps runs at once
	const auto bandit = objects.getWithInstID(second);
	ASSERT_TRUE(bandit);
	EXPECT_EQ(bandit->getInstID(), second);
	EXPECT_FALSE(objects.getWithInstID(ObjId()));

	// The next preload removes the old objects, one per step.
	objects.clearPreload();
	EXPECT_FALSE(objects.getWithInstID(first));
	// Two old objects make two steps, and the first runs at once, so one frame is added.
	EXPECT_EQ(countPreloadFrames(), idle + 1);
	// The local pointer is now the sole owner, so the manager has let go of the object.
	EXPECT_EQ(bandit.use_count(), 1);
}

TEST_F(ObjMgrTest, OnlyOnePreloadRunsAtATime)
{
	auto &objects = the<ObjMgr>();
	std::string done;
	objects.startPreload([&] { done += "a"; });
	objects.startPreload([&] { done += "b"; });
	EXPECT_FALSE(objects.requestPreload(ObjType::eMonster, ROBBER));
	tick(1);
	EXPECT_EQ(done, "a");
	EXPECT_EQ(errors.size(), 1);
	errors.clear();
}
