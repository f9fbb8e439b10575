#pragma once
#include "engine/Stage.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

struct BootRecord;

// The application's shell: it starts the game, switches between its scenes and ends the run.
class GameMgr {
public:
	GameMgr();
	~GameMgr();

	static constexpr double FADE = 0.4; // seconds, of every switch

	// What the program adds: the feature controllers in starting order, and the developers' scenes, one of which takes
	// the game's place when `testScene` or `simulator_mode` names it; "true" after loading.
	std::vector<std::function<void()>> startList;
	std::map<std::string, std::function<std::shared_ptr<Stage>()>> testScenes;

	void go(const BootRecord &record);
	void endLoadingScene();
	void gotoLoginScene();
	void gotoCreationScene();
	void gotoCharacterSelectScene();
	void createGame(); // once a run; later calls start the runner again in the same scene
	std::shared_ptr<Stage> getGameScene() const; // or, before it exists, the latest login scene, or null
	float getScaleFactor() const { return scale; } // of screens on the design resolution
	float getTouchScale() const { return std::max(scale, 1.f); } // of what fingers steer with: never smaller than drawn
	float getSceneScaleFactor() const { return sceneScale; } // fills the window's height, too
	void returnToMainScene(); // from a play mode to town

	void reset(); // ends the run after this tick; the next one begins at boot
	bool wantsReset() const { return resetWanted; }
	void quit() { quitWanted = true; }
	bool wantsToQuit() const { return quitWanted; }

private:
	void init_sdk(const BootRecord &record);
	void setScaleFactor();
	std::shared_ptr<Stage> firstScene();
	std::shared_ptr<Stage> titleScene();
	void fadeTo(const std::shared_ptr<Stage> &next);

	std::shared_ptr<Stage> loginScene, gameScene;
	float scale = 1, sceneScale = 1;
	bool resetWanted = false, quitWanted = false;
};
