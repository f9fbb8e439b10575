#pragma once
#include "engine/Runtime.h"
#include <algorithm>
#include <optional>
#include <string_view>

// The functions with a processor time that can be measured while the game runs: the main functions of each frame, and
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
	consteval WatchedFunction(const char (&name)[SIZE]) : place(std::ranges::find(WATCHED, name) - std::begin(WATCHED))
	{
		if(place == std::ssize(WATCHED))
			throw "not watched";
	}
	const int place;
};

// Measures the total processor time of one watched function. The time of a recursive call counts only once.
class FunctionMonitor {
public:
	enum class Named { nothing, module, function };
	struct Found {
		Named what = Named::nothing;
		std::optional<int> function; // index in WATCHED, if the function was found
	};
	static Found find(std::string_view name, std::string_view method);

	bool tracking() const { return tracked.has_value(); }
	void start(int function);
	struct Times {
		double all, inFunction; // seconds
	};
	Times stop();

	void entered(int function);
	void returned(int function);

private:
	std::optional<int> tracked;
	double started = 0, sum = 0, since = 0;
	int depth = 0;
};

class Monitored {
public:
	explicit Monitored(WatchedFunction function) : function(function.place)
	{
		the<FunctionMonitor>().entered(this->function);
	}
	~Monitored() { the<FunctionMonitor>().returned(function); }
	Monitored(const Monitored &) = delete;

private:
	const int function;
};
