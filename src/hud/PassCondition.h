#pragma once
#include "core/Enums.h"
#include "engine/Layout.h"

class Gauge;
struct BarrierRow;

// What has to be done to win, at the top of the battle's HUD, and how far that is.
class PassCondition : public Node {
public:
	static std::shared_ptr<PassCondition> create(const BarrierRow &barrier); // null when there is nothing to show
	// A time within which it has to be done; null for none.
	static std::shared_ptr<PassCondition> timeLimit(double seconds, TimerType::Value timer);
	// What a mode has to say beside one of its icons, as it is in each frame.
	static std::shared_ptr<PassCondition> create(const std::string &icon, std::function<std::string()> words);
	// For some seconds it stands there in words.
	static constexpr double STAYS = 5, FADES = 1;
	static std::shared_ptr<Node> banner(const std::string &words);

	PassCondition();
	void beRescued(); // one more captive
	bool measuresRoad() const { return road; } // shows how far the hero is on a road that ends
	void showProgress(const std::string &head); // somebody's way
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
