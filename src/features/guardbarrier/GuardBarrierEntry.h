#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct GuardLevel;
struct GuardBarrierRow;

// Stone lanterns in the snow, one for each level. In the light of an open one stands whoever will come for it.
class GuardBarrierEntry : public Screen<GuardBarrierEntry> {
public:
	static constexpr const char *NAME = "GuardBarrierEntry";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void showRecord(); // how often the chosen level can be played, and when
	int getSelectedLevel() const; // 0 while there is none

private:
	void renderLevel(ListItem &cell, const GuardLevel &level) const;
	void select(const GuardLevel &level);
	const GuardLevel *selected() const; // as the controller knows it now
	void challenge();
	void buyTimes();
	void clearRest();

	List<GuardLevel> *levels = nullptr;
	List<RewardItem> *gains = nullptr, *firstGains = nullptr;
};
