#pragma once
#include "engine/Runtime.h"
#include <algorithm>
#include <optional>
#include <string_view>

// The functions whose processor time can be measured while the game runs: the main functions of each frame, and
// functions that may keep the player waiting. Each of them begins with
//
//	const Monitored here("Scene::step");
inline constexpr std::string_view WATCHED[] = {"Game::update",
											   "Scene::step",
											   "Scene::sweep",
											   "Obj::step",
											   "Obj::think",
											   "Obj::beAtk",
											   "Obj::launchSkillMove",
											   "BattleCourse::advance",
											   "MapView::follow",
											   "Huds::updateView",
											   "EffectMgr::update",
											   "ObjMgr::create",
											   "Graph::loadAnimate",
											   "SceneEntry::enterScene",
											   "SceneController::enterScene",
											   "StoryMgr::playStory",
											   "GameSocket::send",
											   "GameSocket::dispatch",
											   "Screens::show",
											   "GameCfg::loadConfigFiles",
											   "SoundManager::playEffect",
											   "handleTestCmd"};

// The name of a watched function. Other names are a compile error.
class WatchedFunction {
public:
	template <size_t SIZE>
	consteval WatchedFunction(const char (&name)[SIZE]) : index(std::ranges::find(WATCHED, name) - std::begin(WATCHED))
	{
		if(index == std::ssize(WATCHED))
			throw "not watched";
	}
	const int index;
};

// Measures the total processor time of one watched function. The time of a recursive call counts only once.
class FunctionMonitor {
public:
	enum class MatchKind { nothing, module, function };
	struct SearchResult {
		MatchKind what = MatchKind::nothing;
		std::optional<int> function; // index in WATCHED, if the function was found
	};
	static SearchResult findFunction(std::string_view moduleOrFunction, std::string_view method);

	bool isTracking() const { return tracked.has_value(); }
	void start(int function);
	struct Times {
		double total, inFunction; // processor seconds since `start`: of the whole game, and of the function
	};
	Times stop();

	void onFunctionEntered(int function);
	void onFunctionReturned(int function);

private:
	std::optional<int> tracked;
	double started = 0, sum = 0, enteredAt = 0;
	int depth = 0;
};

class Monitored {
public:
	explicit Monitored(WatchedFunction function) : function(function.index)
	{
		the<FunctionMonitor>().onFunctionEntered(this->function);
	}
	~Monitored() { the<FunctionMonitor>().onFunctionReturned(function); }
	Monitored(const Monitored &) = delete;

private:
	const int function;
};
