#pragma once
#include "engine/Node.h"

class Layout;
class Label;
class ProcessBar;

// The loading screen: a picture and a hint for the player's level, and a progress bar.
class PreloadUI : public Node {
public:
	PreloadUI();

	void setTotal(int steps);
	void setCurrent(int step); // the first step is 1; ignored if out of range
	float getPercentage() const;

private:
	void showPicture(int heroLevel);
	void showTip(int heroLevel);
	void showProgress();

	std::shared_ptr<Layout> layout;
	std::shared_ptr<ProcessBar> mProgressBar;
	int mTotal = 0, mCurrent = 0;
};
