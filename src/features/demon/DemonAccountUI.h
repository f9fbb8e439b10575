#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"

// The result of a fight against a demon, shown at the end of the fight. The player returns to town when it closes.
class DemonAccountUI : public Screen<DemonAccountUI> {
public:
	static constexpr const char *NAME = "DemonAccountUI";
	explicit DemonAccountUI(const DemonFightResult &result) : result(result) {}
	void initUI() override;
	void hideCompletely() override;

private:
	const DemonFightResult result;
};
