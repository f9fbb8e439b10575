#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct DATA_TEAM_MEMBER;

// The player's team before its fight: three flags, and who is there stands in the light of his.
class Team3v3TeamUI : public Screen<Team3v3TeamUI> {
public:
	static constexpr const char *NAME = "Team3v3TeamUI";

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else the team would part

private:
	void showTeam();
	void changeReadyStatus();

	List<DATA_TEAM_MEMBER> *flags = nullptr;
	std::optional<double> lastMatching, lastCall; // taps, on the game clock
};
