#pragma once
#include "features/pack/SpiritArrivals.h"
#include "ui/Screen.h"

struct SpiritProgress;

// Tells of spirits that came, and leads to what can be woken or raised with them.
class GetSpecialShowUI : public Screen<GetSpecialShowUI> {
public:
	static constexpr const char *NAME = "GetSpecialShowUI";
	explicit GetSpecialShowUI(const ScreenArg &arg);

	void initUI() override;
	void refresh() override;
	bool holdsPlayer() const override { return true; } // until he has read it

private:
	void onGoAct();
	void showTarget();
	void showProgress(const SpiritProgress &progress);

	const SpiritArrival arrival;
};

// The same for several at once, as a list. Nothing in the game opens it.
class GetMultiSpecialShowUI : public Screen<GetMultiSpecialShowUI> {
public:
	static constexpr const char *NAME = "GetMultiSpecialShowUI";
	explicit GetMultiSpecialShowUI(const ScreenArg &arg);

	void initUI() override;

private:
	std::vector<SpiritArrival> arrivals;
};
