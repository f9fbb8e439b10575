#pragma once
#include "ui/Screen.h"

// Explains the trials. The text is in the layout.
class TrialBarrierInfoUI : public Screen<TrialBarrierInfoUI> {
public:
	static constexpr const char *NAME = "TrialBarrierInfoUI";
};
