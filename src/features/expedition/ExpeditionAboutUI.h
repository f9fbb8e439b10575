#pragma once
#include "ui/Screen.h"

// The rules; all of it stands in the layout.
class ExpeditionAboutUI : public Screen<ExpeditionAboutUI> {
public:
	static constexpr const char *NAME = "ExpeditionAboutUI";
};
