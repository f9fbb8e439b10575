#pragma once
#include "ui/Screen.h"

// The rules. All of the content is in the layout.
class ExpeditionAboutUI : public Screen<ExpeditionAboutUI> {
public:
	static constexpr const char *NAME = "ExpeditionAboutUI";
};
