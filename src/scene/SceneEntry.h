#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <functional>
#include <optional>

class MainRole;
struct SceneKind;
struct SceneRow;

// Takes the player from one scene to the next when the server says so, see SceneController. Behind the preload screen,
// the old scene is cleared, the map is read, and the objects that it needs are created. Then the scene's story plays,
// and only after that the hero enters.
class SceneEntry {
public:
	using Call = std::function<void()>;

	// Without a position, the hero starts where the scene's table says. The callback adds players and monsters before
	// the story of the scene begins. While a scene is loading, another one has to wait, and only the latest request is
	// kept.
	void enterScene(int64_t scene, std::optional<Vec2> position, Call onLoaded);
	bool isEnterSceneCompleted() const { return completed; }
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

	void queueSceneRequest(Request request);
	void leaveScene(int64_t newScene);
	void loadScene();
	void preloadFigures();
	void onPreloaded();
	void realEnterScene(int64_t scene);
	void resetHeroAttributes(MainRole &hero, const SceneKind &kind);
	void placeHero(MainRole &hero, Vec2 position);
	void addHero(MainRole &hero);
	void equipSacredWeapon(MainRole &hero);
	void enterBattle(int loopMapId);
	void enterTown();

	Request current;
	std::optional<Request> next; // the scene that was requested while the current one loads
	int entryCount = 0;
	bool loading = false, completed = true, firstTown = true;
};
