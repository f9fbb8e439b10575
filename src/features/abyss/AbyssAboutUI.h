#pragma once
#include "ui/Screen.h"

// The rules of the abyss, written in the layout. Nothing in the game opens this dialog.
class AbyssAboutUI : public Screen<AbyssAboutUI> {
public:
	static constexpr const char *NAME = "AbyssAboutUI";
};
