#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"

// What a fight against a demon has brought, where it was fought. It leads back to town.
class DemonAccountUI : public Screen<DemonAccountUI> {
public:
	static constexpr const char *NAME = "DemonAccountUI";
	explicit DemonAccountUI(const DemonFightResult &result) : result(result) {}
	void initUI() override;
	void hideCompletely() override;

private:
	const DemonFightResult result;
};
