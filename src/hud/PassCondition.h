#pragma once
#include "core/Enums.h"
#include "engine/Layout.h"

class Gauge;
struct BarrierRow;

// The condition for winning a battle and its progress, at the top of the HUD.
class PassCondition : public Node {
public:
	static std::shared_ptr<PassCondition> create(const BarrierRow &barrier); // null when there is nothing to show
	// Shows a time limit. Returns null if `seconds` is 0.
	static std::shared_ptr<PassCondition> timeLimit(double seconds, TimerType::Value timer);
	// Shows a text of the game mode beside an icon. `words` is called each frame.
	static std::shared_ptr<PassCondition> create(const std::string &icon, std::function<std::string()> words);
	// A text that explains the condition, and fades out after some seconds.
	static constexpr double STAYS = 5, FADES = 1;
	static std::shared_ptr<Node> banner(const std::string &words);

	PassCondition();
	void beRescued(); // counts another rescued captive
	bool measuresRoad() const { return road; } // whether it shows the hero's progress on a road
	void showProgress(const std::string &head); // shows a progress bar with this portrait
	void setProgress(float percent);

private:
	void say(const std::string &icon, const std::string &words);
	bool resist(const BarrierRow &barrier);
	bool rescue(const BarrierRow &barrier);
	bool strike(double seconds, TimerType::Value timer);
	bool escort(const BarrierRow &barrier);
	bool kill(const BarrierRow &barrier);
	bool eliminate(const BarrierRow &barrier);
	void countRescued();

	const std::shared_ptr<Layout> form;
	Gauge *bar = nullptr;
	int captives = 0, rescued = 0;
	bool road = false;
};
