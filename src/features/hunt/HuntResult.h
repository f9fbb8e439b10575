#pragma once
#include "ui/Screen.h"

// The result of a hunt. It opens when the server has answered, and leads back to the entrance.
class HuntResult : public Screen<HuntResult> {
public:
	static constexpr const char *NAME = "HuntResult";

	explicit HuntResult(int ground) : ground(ground) {}
	std::vector<int> onPullData() override;
	void initUI() override;

private:
	const int ground;
};
