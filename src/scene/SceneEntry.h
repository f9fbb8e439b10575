#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <functional>
#include <optional>

class MainRole;
struct SceneKind;
struct SceneRow;

// Takes the player from one scene to the next. The server orders it: see SceneController. Behind the preload screen the
// old scene goes, the map is read and what it needs is made; then the scene's story plays, and only after that the hero
// stands there.
class SceneEntry {
public:
	using Call = std::function<void()>;

	// Without a place the hero begins where the scene's table says. `loaded` fills the scene before its story begins.
	// While a scene is made ready, another one waits; the newest wins.
	void enterScene(int64_t scene, std::optional<Vec2> at, Call loaded);
	bool isEnterSceneCompleted() const { return completed; }
	bool isInTown() const;
	// He fights, or is on his way into a fight; already while the old screens close, which may open others.
	bool isInFight() const;
	// For what takes its time: nothing once the player has left for another scene.
	Call whileHere(Call call) const;

private:
	struct Request {
		int64_t scene = 0;
		std::optional<Vec2> at;
		Call loaded;
	};

	void wait(Request next);
	void leaveScene(int64_t next);
	void prepare();
	void requestFigures();
	void preloaded();
	void realEnterScene(int64_t scene);
	void strengthen(MainRole &hero, const SceneKind &kind);
	void place(MainRole &hero, Vec2 at);
	void join(MainRole &hero);
	void enterBattle(int loop);
	void enterTown();

	Request now;
	std::optional<Request> next; // while this one is made ready
	int entries = 0;
	bool loading = false, completed = true, firstTown = true;
};
