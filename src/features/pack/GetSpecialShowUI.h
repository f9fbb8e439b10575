#pragma once
#include "features/pack/SpiritArrivals.h"
#include "ui/Screen.h"

struct SpiritProgress;

// Announces new spirits, and leads to the sacred weapon or general that they activate or upgrade.
class GetSpecialShowUI : public Screen<GetSpecialShowUI> {
public:
	static constexpr const char *NAME = "GetSpecialShowUI";
	explicit GetSpecialShowUI(const ScreenArg &arg);

	void initUI() override;
	void refresh() override;
	bool blocksInterruptions() const override { return true; } // the player must read the message first

private:
	void onGoAct();
	void showWeaponOrGeneral();
	void showProgress(const SpiritProgress &progress);

	const SpiritArrival arrival;
};

// Lists the new spirits of several kinds. Nothing in the game opens this screen.
class GetMultiSpecialShowUI : public Screen<GetMultiSpecialShowUI> {
public:
	static constexpr const char *NAME = "GetMultiSpecialShowUI";
	explicit GetMultiSpecialShowUI(const ScreenArg &arg);

	void initUI() override;

private:
	std::vector<SpiritArrival> arrivals;
};
