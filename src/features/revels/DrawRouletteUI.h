#pragma once
#include "engine/Timers.h"
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// A wheel of fortune with eight fields. There are two: one gives prizes, the other multiplies the gold of a recharge.
//
//	the<Screens>().show("DrawRouletteUI", {.number = ActivityKind::multiplier}); // otherwise it gives prizes
class DrawRouletteUI : public Screen<DrawRouletteUI> {
public:
	static constexpr const char *NAME = "DrawRouletteUI";
	explicit DrawRouletteUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	enum class LampPattern { rest, run, cheer };

	void createLamps();
	void initMultiplierWheel();
	void showPrizes();
	void showMultipliers();
	void showDrawsLeft();
	void requestSpin();
	void setSpinButtonEnabled(bool enabled);
	template <class Turned> void drawRouletteRet(const Turned &turned);
	void spinToField(int field, std::function<void()> showPrize);
	void setPointerAngle(float degrees, float lastStepDegrees);
	void onFieldPassed(int field);
	void resetPointer();
	void onMultiplierLost();
	void setLampPattern(LampPattern pattern);
	static bool isLampLit(LampPattern pattern, int lamp, int step);
	static double getStepSeconds(LampPattern pattern);

	const bool isMultiplierWheel;
	Timer spinTimer;
	int shownField = 0;
};
