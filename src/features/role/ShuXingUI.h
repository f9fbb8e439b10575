#pragma once
#include "ui/Screen.h"

// An empty screen, meant for attributes. Nothing in the game opens it.
class ShuXingUI : public Screen<ShuXingUI> {
public:
	static constexpr const char *NAME = "ShuXingUI";
	void resizeStage() override {}
};
