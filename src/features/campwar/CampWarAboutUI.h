#pragma once
#include "ui/Screen.h"

// The rules of the camp war: its layout says all.
class CampWarAboutUI : public Screen<CampWarAboutUI> {
public:
	static constexpr const char *NAME = "CampWarAboutUI";
};
