#pragma once
#include "ui/Screen.h"

// Two incense burners. For gold, one calls a purple demon and the other an orange one.
class DemonCallSelectionUI : public Screen<DemonCallSelectionUI> {
public:
	static constexpr const char *NAME = "DemonCallSelectionUI";
	void initUI() override;

private:
	void setButtonsEnabled(bool enabled);
};
