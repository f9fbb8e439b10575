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
	static std::shared_ptr<PassCondition> createTimeLimit(double seconds, TimerType::Value timer);
	// Shows a text of the game mode beside an icon. `getText` is called each frame.
	static std::shared_ptr<PassCondition> create(const std::string &icon, std::function<std::string()> getText);
	// Creates a text that explains the condition. It stays for STAYS seconds and then fades out in FADES seconds.
	static constexpr double STAYS = 5, FADES = 1;
	static std::shared_ptr<Node> createBanner(const std::string &text);

	PassCondition();
	void onCaptiveRescued(); // updates the number of rescued captives
	bool showsLoopMapProgress() const { return hasLoopMapProgress; }
	void showProgressBar(const std::string &portraitFile);
	void setProgress(float percent);

private:
	void showCondition(const std::string &icon, const std::string &text);
	bool showResistCondition(const BarrierRow &barrier);
	bool showRescueCondition(const BarrierRow &barrier);
	bool showTimeCondition(double seconds, TimerType::Value type);
	bool showEscortCondition(const BarrierRow &barrier);
	bool showKillCondition(const BarrierRow &barrier);
	bool showEliminateCondition(const BarrierRow &barrier);
	void showRescuedCount();

	const std::shared_ptr<Layout> form;
	Gauge *bar = nullptr;
	int captives = 0, rescued = 0;
	bool hasLoopMapProgress = false;
};
