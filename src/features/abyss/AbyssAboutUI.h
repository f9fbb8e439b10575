#pragma once
#include "ui/Screen.h"

// The rules; all of it stands in the layout.
class AbyssAboutUI : public Screen<AbyssAboutUI> {
public:
	static constexpr const char *NAME = "AbyssAboutUI";
};
