#pragma once
#include "ui/Screen.h"

// The magpie bridge: all players submit lanterns and build it together.
class DoubleSevenActUI : public Screen<DoubleSevenActUI> {
public:
	static constexpr const char *NAME = "DoubleSevenActUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	Node &getMagpie(int number) const; // a magpie of the bridge, numbered from 1
	void playMagpieFlight();
};

// The rules of the magpie bridge. Nothing opens this screen yet.
class DoubleSevenAboutUI : public Screen<DoubleSevenAboutUI> {
public:
	static constexpr const char *NAME = "DoubleSevenAboutUI";
};
