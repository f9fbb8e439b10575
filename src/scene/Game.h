#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "engine/Stage.h"
#include "engine/Timers.h"
#include "net/ObjId.h"
#include "scene/PausedLayers.h"
#include <deque>
#include <optional>

class BattleShow;
class MainRole;
class Obj;

// Runs the game scene. It owns the layers, and updates the parts of a battle once a frame in a fixed order. It doesn't
// know the modes: their differences are in SceneKind.cpp and in each SceneFeature.
class Game {
public:
	Game();
	~Game();

	void start(Stage &stage); // creates the layers on the first call
	void update(double dt);

	// A layer by its depth, such as LayerOrder::eObjLayer or eBackgroundLayer + 2. Null before `start`.
	Node *layer(int depth) const;
	Node *getGameLayer() const { return gameLayer; } // parent of the layers, moved by the camera; null before `start`
	// Tag of the layer that a loop map adds. Layers without a tag would stay when the game is paused, see PausedLayers.
	static constexpr int MODE_LAYER = 100;

	int64_t getSceneID() const { return sceneId; } // 0 before the first scene
	int getSceneType() const { return sceneType; } // a SceneType::Value
	bool isTown() const { return sceneType == SceneType::stTown; }
	void setSceneID(int64_t id);

	// The player's hero. He is the same object all the time, except while he has another body. Between two scenes, he
	// belongs to none.
	MainRole *getMainRole() const { return mainRole.get(); }
	void createMainRole(); // resets the hero if he exists
	void clearMainRole();
	// Replaces the hero's body at the end of the frame, or at once between two scenes. After `seconds`, he gets his own
	// back.
	void mainRoleChangeBody(std::shared_ptr<MainRole> newBody, std::optional<double> seconds = {});
	void otherRoleChangeBody(Obj &last, std::shared_ptr<Obj> newBody);
	Vec2 getScreenPosition(const Obj &obj) const;

	void calcBattleControlledByRemoteFlag(int64_t scene); // sets whether the server decides the battles in this scene
	bool isBattleControlledByRemote() const;
	// Pauses the fight, its clock and its figures, but not the engine's time. Meanwhile, `getPauseLayer` holds the
	// layers.
	void pause();
	void resume();
	bool getPauseState() const;
	Node *getPauseLayer() const { return pausedLayers.layersParent(); } // null unless the game is paused
	void slowDown(double seconds = 3, double scale = 0.15); // `seconds` are real time
	void slowDownEnd();

private:
	void frame(double dt); // calls `update` once or, for short steps, several times
	void applyPendingBodyChanges();
	struct NextBody {
		std::shared_ptr<MainRole> body;
		std::optional<double> seconds; // until the hero gets his own body back
	};
	void changeHeroBody(const NextBody &next);
	void createLayers(Stage &stage);
	void subscribeToTouches();
	void changeBodyOfOtherRole();

	Node *gameLayer = nullptr;
	PausedLayers pausedLayers;
	std::unique_ptr<BattleShow> show;
	Subscription hudSubscription;
	double lastSortTime = 0;
	std::shared_ptr<void> slowMotion; // time is scaled while this exists
	Timer slowMotionEnd;
	int64_t sceneId = 0;
	int sceneType = 0;
	std::shared_ptr<MainRole> mainRole;
	std::optional<NextBody> nextBody;
	std::deque<std::pair<ObjId, std::shared_ptr<Obj>>> nextOtherBodies;
};
