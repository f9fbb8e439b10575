#pragma once
#include "features/campwar/CampWarCurtain.h"
#include <optional>

// The search for a vein to rob. A magnifying glass moves in front of the closed curtain until the server has replied.
// If the screen closes meanwhile, the search ends without a result.
class TargetSearch {
public:
	static constexpr int MAGNIFYING_GLASS_EFFECT = 1703;

	TargetSearch(CampWarCurtain &curtain, std::function<void(int result)> onFinished);

	void start();
	bool isRunning() const { return running; }
	void setResult(int newResult) { result = newResult; } // result code of the server

private:
	void showMagnifyingGlass();
	void finishIfReplied();

	CampWarCurtain &curtain;
	const std::function<void(int result)> onFinished;
	bool running = false;
	std::optional<int> result; // empty until the server has replied
	int checksLeft = 0; // the search fails if there is no reply at the last check
};
