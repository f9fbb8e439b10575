#pragma once
#include "ui/Screen.h"

// Explains the visitors of the barracks. The text is written in the layout.
class CampAboutUI : public Screen<CampAboutUI> {
public:
	static constexpr const char *NAME = "CampAboutUI";
};
