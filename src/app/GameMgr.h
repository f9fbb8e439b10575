#pragma once
#include "engine/Stage.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

struct BootRecord;

// Starts the game, switches between its stages (title, loading, login, game) and ends the run.
class GameMgr {
public:
	GameMgr();
	~GameMgr();

	static constexpr double FADE = 0.4; // seconds for each change of stages

	// Filled by the program. `startList` starts the feature controllers, in this order. `testScenes` are developer
	// scenes, by name. One of them replaces the game if the setting `testScene` or `simulator_mode` names it. But the
	// scene "true" only replaces the login, after the tables have been loaded.
	std::vector<std::function<void()>> startList;
	std::map<std::string, std::function<std::shared_ptr<Stage>()>> testScenes;

	void go(const BootRecord &record);
	void endLoadingScene();
	void gotoLoginScene();
	void gotoCreationScene();
	void gotoCharacterSelectScene();
	void createGame(); // creates the game stage; later calls restart the game in the same stage
	std::shared_ptr<Stage> getGameScene() const; // the login stage until the game starts; may be null
	float getScaleFactor() const { return scale; } // scale of screens made for the design resolution
	float getTouchScale() const { return std::max(scale, 1.f); } // scale of touch controls, which are never shrunk
	float getSceneScaleFactor() const { return sceneScale; } // scale that fills the height of the window
	void returnToMainScene(); // leaves a play mode and returns to town

	void reset(); // restarts the game after this tick, beginning with Boot
	bool isResetRequested() const { return resetWanted; }
	void quit() { quitWanted = true; }
	bool isQuitRequested() const { return quitWanted; }

private:
	void init_sdk(const BootRecord &record);
	void setScaleFactor();
	std::shared_ptr<Stage> createFirstScene();
	std::shared_ptr<Stage> createTitleScene();
	void fadeTo(const std::shared_ptr<Stage> &newStage);

	std::shared_ptr<Stage> loginScene, gameScene;
	float scale = 1, sceneScale = 1;
	bool resetWanted = false, quitWanted = false;
};
