#pragma once
#include "features/guild/UnionTechUI.h"

// Its next level beside the present one, and what that costs the guild.
class UnionTechUpgradeUI : public Screen<UnionTechUpgradeUI> {
public:
	static constexpr const char *NAME = "UnionTechUpgradeUI";
	explicit UnionTechUpgradeUI(GuildTech tech) : tech(std::move(tech)) {}
	void initUI() override;

private:
	void showTech();
	GuildTech tech;
};

// What it does.
class UnionTechDescUI : public Screen<UnionTechDescUI> {
public:
	static constexpr const char *NAME = "UnionTechDescUI";
	explicit UnionTechDescUI(GuildTech tech) : tech(std::move(tech)) {}
	void initUI() override;

private:
	const GuildTech tech;
};

// How technologies work at all: only its layout.
class UnionTechAbout : public Screen<UnionTechAbout> {
public:
	static constexpr const char *NAME = "UnionTechAbout";
};
