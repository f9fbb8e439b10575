#pragma once
#include "ui/Screen.h"

// A place for attributes yet to come.
class ShuXingUI : public Screen<ShuXingUI> {
public:
	static constexpr const char *NAME = "ShuXingUI";
	void resizeStage() override {}
};
