#pragma once
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"

// The beacon burns while opponents are looked for. Its number only tells that time passes.
class GuildBattleMatchingUI : public Screen<GuildBattleMatchingUI> {
public:
	static constexpr const char *NAME = "GuildBattleMatchingUI";
	void initUI() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override { return true; } // else he would no longer be looked for

private:
	void count();
	CountDown clock;
};
