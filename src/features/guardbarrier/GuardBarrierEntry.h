#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct GuardLevel;
struct GuardBarrierRow;

// The levels, each shown as a lantern. An unlocked one also shows the silhouette of its enemy.
class GuardBarrierEntry : public Screen<GuardBarrierEntry> {
public:
	static constexpr const char *NAME = "GuardBarrierEntry";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void showRecord(); // the selected level's remaining attempts and cooldown
	int getSelectedLevel() const; // 0 while there is none

private:
	void renderLevel(ListItem &cell, const GuardLevel &level) const;
	void select(const GuardLevel &level);
	const GuardLevel *selected() const; // the controller's latest record
	void challenge();
	void buyTimes();
	void clearRest();

	List<GuardLevel> *levels = nullptr;
	List<RewardItem> *gains = nullptr, *firstGains = nullptr;
};
