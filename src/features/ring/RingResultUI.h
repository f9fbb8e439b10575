/*
 * The ladder's result screen with the ring's figures and arena points.
 */
#pragma once
#include "features/ladder/LadderResult.h"

class RingResultUI : public Screen<RingResultUI, LadderResult> {
public:
	static constexpr const char *NAME = "RingResultUI";
	using Screen::Screen;
	void initUI() override;
};
