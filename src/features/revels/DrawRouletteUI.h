#pragma once
#include "engine/Timers.h"
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// A wheel of fortune with eight fields. There are two: one gives prizes, the other multiplies the gold of a recharge.
//
//	the<Screens>().show("DrawRouletteUI", {.number = 47}); // the one that multiplies
class DrawRouletteUI : public Screen<DrawRouletteUI> {
public:
	static constexpr const char *NAME = "DrawRouletteUI";
	explicit DrawRouletteUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	enum class Lamps { rest, run, cheer };

	void showPrizes();
	void showMultipliers();
	void showChances();
	void turn();
	void letTurn(bool now);
	template <class Turned> void drawRouletteRet(const Turned &turned);
	void spin(int field, std::function<void()> won);
	void point(float degrees, float step);
	void passField(int field);
	void resetPointer();
	void loseMultiplier();
	void light(Lamps how);

	const bool multiplies;
	Timer spinning;
	int passed = 0;
};
