#pragma once
#include "features/revels/RouletteWheel.h"
#include "ui/Screen.h"
#include "ui/widgets/Markup.h"

// An event with a wheel of fortune. There are two, each a class in DrawRouletteUI.cpp: one gives prizes, the other
// multiplies the gold of a recharge.
//
//	the<Screens>().show("DrawRouletteUI", {.number = ActivityKind::multiplier}); // otherwise it gives prizes
class DrawRouletteUI : public Screen<DrawRouletteUI> {
public:
	static constexpr const char *NAME = "DrawRouletteUI";
	static void showDlg(const ScreenArg &arg = {});

	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

protected:
	virtual void showFields(Node &fields) = 0; // the fields of the wheel are tagged from 1
	virtual int countDrawsLeft() const = 0;
	virtual std::string formatStatus() const { return {}; }
	virtual std::vector<Markup> formatRecords() const = 0; // recent draws of all players
	virtual void requestDraw() = 0;

	// Call it when the reply to requestDraw has arrived. `showPrize` is called when the pointer has reached the field.
	void drawRouletteRet(int result, int field, std::function<void()> showPrize);
	void resetPointer();

private:
	void onDrawTapped();
	void blockDraws();
	void allowDraws();

	std::optional<RouletteWheel> wheel; // created by initUI
};
