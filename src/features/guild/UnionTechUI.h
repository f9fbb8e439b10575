#pragma once
#include "config/tables/GuildCfg.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// A technology of the guild, as far as it has got there.
struct GuildTech : GuildSkillRow {
	int cur_level = 0; // 0: not open yet, and the row is that of its first level
	std::optional<int> skill_remain_time; // seconds; only of one that the player has studied
};
bool mayRise(const GuildTech &tech); // it is open, and not at the top

// The manuals of the guild's four technologies.
class UnionTechUI : public Screen<UnionTechUI> {
public:
	static constexpr const char *NAME = "UnionTechUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void passSecond();
	List<GuildTech> *manuals = nullptr;
};
