#pragma once
#include "config/tables/GuildCfg.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// A guild technology at the guild's current level.
struct GuildTech : GuildSkillRow {
	int cur_level = 0; // 0 while the technology is locked; the other fields then describe level 1
	std::optional<int> skill_remain_time; // in seconds; only set if the player has studied the technology
};
bool canUpgradeTech(const GuildTech &tech); // the technology is unlocked, and not at the top level

// The manuals of the guild's four technologies.
class UnionTechUI : public Screen<UnionTechUI> {
public:
	static constexpr const char *NAME = "UnionTechUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void countDownOneSecond();
	List<GuildTech> *manuals = nullptr;
};
