#pragma once
#include "ui/Screen.h"

// A bridge of magpies: everybody brings lanterns, and the whole town builds it.
class DoubleSevenActUI : public Screen<DoubleSevenActUI> {
public:
	static constexpr const char *NAME = "DoubleSevenActUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	Node &magpie(int which) const; // of the bridge, from 1
	void sendMagpie();
};

// Its rules, as a page of their own. Nothing leads here yet.
class DoubleSevenAboutUI : public Screen<DoubleSevenAboutUI> {
public:
	static constexpr const char *NAME = "DoubleSevenAboutUI";
};
