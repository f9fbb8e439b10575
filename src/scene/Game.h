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

// The runner of the game scene. It owns the layers, and calls the parts of a battle once a frame in an order that is
// binding. It knows no mode: what differs between them is a row of SceneKind.cpp or a SceneFeature.
class Game {
public:
	Game();
	~Game();

	void start(Stage &stage); // once a run
	void update(double dt);

	// By its depth: LayerOrder::eObjLayer, eBackgroundLayer + 2. Null before the start.
	Node *layer(int depth) const;
	Node *getGameLayer() const { return gameLayer; } // holds them; its place is the camera. Null before the start
	static constexpr int MODE_LAYER = 100; // the tag of one more, which a map mode adds

	int64_t getSceneID() const { return sceneId; } // 0 before the first
	int getSceneType() const { return sceneType; } // SceneType
	bool isTown() const { return sceneType == SceneType::stTown; }
	void setSceneID(int64_t id);

	// The player's hero. He is one for the run, until he takes on another body, and stands in no scene between two.
	MainRole *getMainRole() const { return mainRole.get(); }
	void createMainRole(); // or makes him as he was at first
	void clearMainRole();
	// On the next frame, at the old one's place; between two scenes at once. A transformation ends after its seconds.
	void mainRoleChangeBody(std::shared_ptr<MainRole> next, std::optional<double> seconds = {});
	void otherRoleChangeBody(Obj &last, std::shared_ptr<Obj> next);
	Vec2 onScreen(const Obj &obj) const; // where it stands

	void calcBattleControlledByRemoteFlag(int64_t scene); // who decides there, from now on
	bool isBattleControlledByRemote() const;
	// The fight, its clock and its figures; the engine's time runs on. The layers hang elsewhere meanwhile.
	void pause();
	void resume();
	bool getPauseState() const;
	Node *getPauseLayer() const { return pausedLayers.node(); } // null unless it is paused
	void slowDown(double seconds = 3, double scale = 0.15); // of the player's time
	void slowDownEnd();

private:
	void frame(double dt);
	void changeBodies();
	void changeHerosBody(const std::shared_ptr<MainRole> &next);
	void listenForTouches();

	Node *gameLayer = nullptr;
	PausedLayers pausedLayers;
	std::unique_ptr<BattleShow> show;
	Subscription hudsHear;
	double sortedAt = 0;
	std::shared_ptr<void> slowMotion; // while it is held
	Timer slowMotionEnd;
	int64_t sceneId = 0;
	int sceneType = 0;
	std::shared_ptr<MainRole> mainRole, nextBody;
	std::optional<double> bodySeconds;
	std::deque<std::pair<ObjId, std::shared_ptr<Obj>>> otherBodies;
};
