#pragma once
#include "ui/Screen.h"

// The morning after a guard: what it has brought, beside the lamp. Whatever closes it leads out of there.
class GuardBarrierResult : public Screen<GuardBarrierResult> {
public:
	static constexpr const char *NAME = "GuardBarrierResult";

	void initUI() override;
	void refresh() override;
	void hideCompletely() override;
};
