#pragma once
#include "ui/Screen.h"

// Shows the rules of the expedition. The layout contains all of the text.
class ExpeditionAboutUI : public Screen<ExpeditionAboutUI> {
public:
	static constexpr const char *NAME = "ExpeditionAboutUI";
};
