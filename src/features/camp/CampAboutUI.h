#pragma once
#include "ui/Screen.h"

// Who comes to the barracks and what he brings; all of it stands in the layout.
class CampAboutUI : public Screen<CampAboutUI> {
public:
	static constexpr const char *NAME = "CampAboutUI";
};
