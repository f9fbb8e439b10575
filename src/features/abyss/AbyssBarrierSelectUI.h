#pragma once
#include "ui/Screen.h"

struct AbyssBarrierRow;
struct AbyssSeriesRow;

// The stairs behind a gate: each landing is harder than the one above it. The leader chooses where to, and whether he
// pays for one reward or for five.
class AbyssBarrierSelectUI : public Screen<AbyssBarrierSelectUI> {
public:
	static constexpr const char *NAME = "AbyssBarrierSelectUI";
	explicit AbyssBarrierSelectUI(const AbyssSeriesRow &series) : series(series) {}

	void initUI() override;
	void finishAnimation() override;
	const AbyssBarrierRow *chosen() const { return barrier; }

private:
	void choose(const AbyssBarrierRow &barrier);
	void chooseRewards(int times);
	void challenge() const;

	const AbyssSeriesRow &series;
	const AbyssBarrierRow *barrier = nullptr;
	int rewards = 1; // times as many
};
