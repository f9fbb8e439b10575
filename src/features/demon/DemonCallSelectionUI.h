#pragma once
#include "ui/Screen.h"

// Two censers: for gold one of them calls a demon of its colour.
class DemonCallSelectionUI : public Screen<DemonCallSelectionUI> {
public:
	static constexpr const char *NAME = "DemonCallSelectionUI";
	void initUI() override;

private:
	void enable(bool to);
};
