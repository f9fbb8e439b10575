#pragma once
#include "ui/Screen.h"

// Lets the player choose a vein to mine.
class CampWarResUI : public Screen<CampWarResUI> {
public:
	static constexpr const char *NAME = "CampWarResUI";

	void initUI() override;
};
