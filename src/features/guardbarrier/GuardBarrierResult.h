#pragma once
#include "ui/Screen.h"

// The result of a run, with all rewards. When this screen closes, the player always leaves the scene.
class GuardBarrierResult : public Screen<GuardBarrierResult> {
public:
	static constexpr const char *NAME = "GuardBarrierResult";

	void initUI() override;
	void refresh() override;
	void hideCompletely() override;
};
