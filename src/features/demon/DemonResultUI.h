#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"

// How the last fight went, back in town. Friends can be told where a demon is that still lives.
class DemonResultUI : public Screen<DemonResultUI> {
public:
	static constexpr const char *NAME = "DemonResultUI";
	explicit DemonResultUI(const DemonFightResult &result) : result(result) {}
	void initUI() override;

private:
	const DemonFightResult result;
};
