#pragma once
#include "ui/Screen.h"

// The rules; all of it stands in the layout. Nothing in the game opens it.
class AbyssAboutUI : public Screen<AbyssAboutUI> {
public:
	static constexpr const char *NAME = "AbyssAboutUI";
};
