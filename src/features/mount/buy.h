#pragma once
#include "ui/Screen.h"

class PurchaseCount;

// Sells charms for strengthening mounts. Nothing in the game opens this screen.
class buy : public Screen<buy> {
public:
	static constexpr const char *NAME = "buy";

	void initUI() override;

private:
	void selectCharm(int charm);

	int selectedCharm = 1;
	std::shared_ptr<PurchaseCount> count;
};
