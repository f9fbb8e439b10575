#pragma once
#include "features/ladder/LadderResult.h"

// How a fight in the ring has ended.
class RingResultUI : public Screen<RingResultUI, LadderResult> {
public:
	static constexpr const char *NAME = "RingResultUI";
	using Screen::Screen;
	void initUI() override;
};
