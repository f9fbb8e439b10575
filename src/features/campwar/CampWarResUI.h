#pragma once
#include "ui/Screen.h"

// Which vein is dug next.
class CampWarResUI : public Screen<CampWarResUI> {
public:
	static constexpr const char *NAME = "CampWarResUI";

	void initUI() override;
};
