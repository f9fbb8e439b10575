#pragma once
#include "features/guild/UnionTechUI.h"

// Upgrades a guild technology. Shows the current and the next level, and what the upgrade costs the guild.
class UnionTechUpgradeUI : public Screen<UnionTechUpgradeUI> {
public:
	static constexpr const char *NAME = "UnionTechUpgradeUI";
	explicit UnionTechUpgradeUI(GuildTech tech) : tech(std::move(tech)) {}
	void initUI() override;

private:
	void showTech();
	GuildTech tech;
};

class UnionTechDescUI : public Screen<UnionTechDescUI> {
public:
	static constexpr const char *NAME = "UnionTechDescUI";
	explicit UnionTechDescUI(GuildTech tech) : tech(std::move(tech)) {}
	void initUI() override;

private:
	const GuildTech tech;
};

// Explains guild technologies. All of its content is in the layout.
class UnionTechAbout : public Screen<UnionTechAbout> {
public:
	static constexpr const char *NAME = "UnionTechAbout";
};
