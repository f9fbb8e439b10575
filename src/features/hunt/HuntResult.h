#pragma once
#include "ui/Screen.h"

// What the hunt brought. It stands when the server has taken note, and leads back to the entrance.
class HuntResult : public Screen<HuntResult> {
public:
	static constexpr const char *NAME = "HuntResult";

	explicit HuntResult(int ground) : ground(ground) {}
	std::vector<int> onPullData() override;
	void initUI() override;

private:
	const int ground;
};
