#pragma once
#include "ui/Screen.h"

struct AbyssBarrierRow;
struct AbyssSeriesRow;

// The barriers behind one gate of the abyss, each harder than the one before. The player who opens a room chooses the
// barrier, and whether to pay five times the tickets for five times the rewards.
class AbyssBarrierSelectUI : public Screen<AbyssBarrierSelectUI> {
public:
	static constexpr const char *NAME = "AbyssBarrierSelectUI";
	explicit AbyssBarrierSelectUI(const AbyssSeriesRow &series) : series(series) {}

	void initUI() override;
	void finishAnimation() override;
	const AbyssBarrierRow *chosenBarrier() const { return barrier; }

private:
	void selectBarrier(const AbyssBarrierRow &barrier);
	void setRewardMultiplier(int multiplier);
	void challenge() const;

	const AbyssSeriesRow &series;
	const AbyssBarrierRow *barrier = nullptr;
	int rewardMultiplier = 1; // 1, or 5 for five times the rewards and tickets
};
