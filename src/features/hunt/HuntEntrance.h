#pragma once
#include "ui/Screen.h"

struct HuntGroundRow;

// The screen on which the player chooses a hunting ground.
class HuntEntrance : public Screen<HuntEntrance> {
public:
	static constexpr const char *NAME = "HuntEntrance";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void createGroundList();
	void startHunt() const;

	const HuntGroundRow *selectedGround = nullptr;
};
