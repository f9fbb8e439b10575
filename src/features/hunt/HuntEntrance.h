#pragma once
#include "ui/Screen.h"

struct HuntGroundRow;

// Where a hunting ground is chosen, each painted on a hide.
class HuntEntrance : public Screen<HuntEntrance> {
public:
	static constexpr const char *NAME = "HuntEntrance";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void listGrounds();
	void hunt() const;

	const HuntGroundRow *ground = nullptr; // the chosen one
};
