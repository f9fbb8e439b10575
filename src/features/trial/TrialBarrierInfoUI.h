#pragma once
#include "ui/Screen.h"

// A booklet on the trials, which stands in its layout.
class TrialBarrierInfoUI : public Screen<TrialBarrierInfoUI> {
public:
	static constexpr const char *NAME = "TrialBarrierInfoUI";
};
