#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct GuardLevel;
struct GuardBarrierRow;

// The list of levels. Each level is shown as a lantern, an unlocked level also with the silhouette of the enemy.
class GuardBarrierEntry : public Screen<GuardBarrierEntry> {
public:
	static constexpr const char *NAME = "GuardBarrierEntry";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void showAttemptsAndCooldown(); // updates the selected level's remaining attempts and cooldown
	int getSelectedLevel() const; // 0 if no level is selected

private:
	void renderLevel(ListItem &cell, const GuardLevel &level) const;
	void select(const GuardLevel &level);
	const GuardLevel *getSelectedLevelData() const; // the controller's latest data of the selected level
	void challenge();
	void buyAttempts();
	void askToClearCooldown();

	List<GuardLevel> *levels = nullptr;
	List<RewardItem> *gains = nullptr, *firstGains = nullptr;
};
