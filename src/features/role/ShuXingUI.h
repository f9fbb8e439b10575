#pragma once
#include "ui/Screen.h"

// A place for attributes yet to come. Nothing in the game opens it.
class ShuXingUI : public Screen<ShuXingUI> {
public:
	static constexpr const char *NAME = "ShuXingUI";
	void resizeStage() override {}
};
