#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "engine/Stage.h"

class BattleShow;
class MainRole;
class Obj;

// Runs the game scene. It owns the layers and the hero, and updates the parts of a battle once a frame in a fixed
// order. It doesn't know the modes: their differences are in SceneKind.cpp and in each SceneFeature.
class Game {
public:
	Game();
	~Game();

	void start(Stage &stage); // creates the layers on the first call

	// A layer by its depth, such as LayerOrder::eObjLayer or eBackgroundLayer + 2. Null before `start`.
	Node *layer(int depth) const;
	Node *getGameLayer() const { return gameLayer; } // parent of the layers, moved by the camera; null before `start`
	// Tag of the layers that a loop map or the boat adds. Layers without a tag would stay when the game is paused, see
	// PausedLayers.
	static constexpr int MODE_LAYER = 100;
	Vec2 getScreenPosition(const Obj &obj) const;

	int64_t getSceneID() const { return sceneId; } // 0 before the first scene
	int getSceneType() const { return sceneType; } // a SceneType::Value
	bool isTown() const { return sceneType == SceneType::stTown; }
	void setSceneID(int64_t id);
	// Chooses whether the server decides the battles in this scene. Call before the scene is entered.
	void calcBattleControlledByRemoteFlag(int64_t scene);
	bool isBattleControlledByRemote() const;

	// The player's hero. He is the same object all the time, except while he has another body. Between two scenes, he
	// belongs to none.
	MainRole *getMainRole() const { return mainRole.get(); }
	void createMainRole(); // resets the hero if he exists
	void clearMainRole();
	void setMainRole(std::shared_ptr<MainRole> newBody); // for BodyChanges

private:
	void createLayers(Stage &stage);
	void subscribeToTouches();
	void frame(double dt); // calls `update` once or, for short steps, several times
	void update(double dt);
	void sortObjects();
	void resetMainRole();

	Node *gameLayer = nullptr;
	std::unique_ptr<BattleShow> show;
	Subscription hudSubscription;
	double lastSortTime = 0;
	int64_t sceneId = 0;
	int sceneType = 0;
	std::shared_ptr<MainRole> mainRole;
};
