#pragma once
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"

// Shows that opponents are being searched for. The countdown only shows that time passes; nothing happens at its end.
class GuildBattleMatchingUI : public Screen<GuildBattleMatchingUI> {
public:
	static constexpr const char *NAME = "GuildBattleMatchingUI";
	void initUI() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // leaving the screen would cancel the search

private:
	void startCountdown();
	CountDown clock;
};
