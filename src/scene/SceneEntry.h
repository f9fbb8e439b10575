#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <functional>
#include <optional>

struct SceneRow;

// Takes the player from one scene to the next when the server says so, see SceneController. Behind the preload screen,
// the old scene is cleared, the map is read, and the objects that it needs are created. Then the scene's story plays,
// and only after that the hero enters.
class SceneEntry {
public:
	using Call = std::function<void()>;

	// Without a position, the hero starts where the scene's table says. The callback adds players and monsters before
	// the story of the scene begins. While a scene is loading, a request for another one has to wait, and replaces one
	// that is waiting already. A repeated request for the loading scene is ignored.
	void enterScene(int64_t scene, std::optional<Vec2> position, Call onLoaded);
	bool isEnterSceneCompleted() const { return phase == Phase::entered; }
	bool isInTown() const;
	// Whether the player is in a fight or on the way to one. This is already true while the town's screens close, so
	// that closing a screen can't open another one.
	bool isInFight() const;
	// Wraps a callback, so that it does nothing once the player has left for another scene.
	Call whileInScene(Call call) const;

private:
	struct Request {
		int64_t scene = 0;
		std::optional<Vec2> heroPosition;
		Call onLoaded;
	};
	enum class Phase { leaving, loading, story, entered };

	void queueSceneRequest(Request request);

	// The steps of an entry, in this order
	void closeScreens(const SceneRow &newScene);
	void leaveScene(int64_t oldScene, int64_t newScene);
	void loadScene(); // reads the map and preloads the figures, behind the preload screen
	void onPreloaded(); // adds the objects, and plays the story of the scene
	void realEnterScene(); // the hero enters
	void enterBattle(int loopMapId);

	Phase phase = Phase::entered;
	Request current;
	std::optional<Request> next; // the scene that was requested while the current one loads
	int entryCount = 0;
	bool isFirstTown = true; // the player hasn't been in a town yet
};
