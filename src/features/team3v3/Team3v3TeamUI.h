#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct DATA_TEAM_MEMBER;

// The player's team before its fight, with a flag for each of the three members.
class Team3v3TeamUI : public Screen<Team3v3TeamUI> {
public:
	static constexpr const char *NAME = "Team3v3TeamUI";

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // Closing this screen would leave the team.

private:
	void showTeam();
	void toggleReady();

	List<DATA_TEAM_MEMBER> *flags = nullptr;
	// Times of the last taps that counted, on the game clock.
	std::optional<double> lastMatchingTap, lastGuildInvitationTap;
};
