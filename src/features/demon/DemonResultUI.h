#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"

// The result of the last fight, shown in town. The player can share a demon that is still alive with friends.
class DemonResultUI : public Screen<DemonResultUI> {
public:
	static constexpr const char *NAME = "DemonResultUI";
	explicit DemonResultUI(const DemonFightResult &result) : result(result) {}
	void initUI() override;

private:
	const DemonFightResult result;
};
