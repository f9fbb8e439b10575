#pragma once
#include "ui/Screen.h"

// The rules of the camp war, written in the layout.
class CampWarAboutUI : public Screen<CampWarAboutUI> {
public:
	static constexpr const char *NAME = "CampWarAboutUI";
};
