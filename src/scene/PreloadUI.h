#pragma once
#include "engine/Node.h"

class Layout;
class Label;
class ProcessBar;

// What the player looks at while a scene is made ready: a picture and a hint for his level, and how far it is.
class PreloadUI : public Node {
public:
	PreloadUI();

	void setTotal(int steps);
	void setCurrent(int step); // from 1; what is out of range is ignored
	float getPercentage() const;

private:
	void showPicture(int level);
	void showTip(int level);
	void showProgress();

	std::shared_ptr<Layout> layout;
	std::shared_ptr<ProcessBar> mProgressBar;
	int mTotal = 0, mCurrent = 0;
};
