#pragma once
#include "GameTest.h"
#include "config/tables/StoryCfg.h"
#include "core/Log.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/Scene.h"

// The hero in an empty scene, in which stories can play.
class StoryTest : public GameTest {
protected:
	StoryTest()
	{
		enterGame();
		the<Game>().start(*the<Theatre>().stage());
		the<Game>().createMainRole();
		the<Scene>().areas.current = Rect{0, 60, 1600, 160};
		the<Log>().debugBuild = true; // problems of stories are only logged in debug builds
		the<Log>().notifyDebugLog = [this](const std::string &line) {
			const bool isFromStory = line.find("[Story") != line.npos; // the name of the source file
			if(isFromStory)
				storyLog += line + "\n";
		};
	}

	// Plays a story with a single step, without any taps, and returns how many seconds it took.
	double playStep(const std::string &action, const std::string &params)
	{
		constexpr double TIMEOUT_SECONDS = 20, STEP_SECONDS = 0.1;
		constexpr int SCENE = 7;
		the<Files>().setSearchPaths(
			{files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"});
		files.write("ini/storys.ini", "[1]\nscene_id=7\nstage=11\nsteps=1\n");
		files.write("ini/storysteps.ini", "[1]\nstep_id=1\naction=" + action + "\nparams=" + params + "\n");
		the<StoryCfg>().load();

		bool hasEnded = false;
		the<StoryMgr>().playStory(SCENE, {StoryMoment::areaCleared, 1}, [&] {
			hasEnded = true;
			finalCamera = the<StoryMgr>().getCameraPosition();
		});
		double passed = 0;
		while(!hasEnded && passed < TIMEOUT_SECONDS) {
			tick(STEP_SECONDS);
			passed += STEP_SECONDS;
		}
		return passed;
	}

	std::string storyLog; // what the stories have logged, that is, their problems
	Vec2 finalCamera; // its position at the end of the last step
};
