#pragma once
#include "features/general/GeneralLook.h"
#include "ui/Screen.h"
#include "ui/UnwantedTaps.h"

// Chooses the team for a fight: up to three of the player's generals, in the order in which they are tapped.
class ExpeditionTeamUI : public Screen<ExpeditionTeamUI> {
public:
	static constexpr const char *NAME = "ExpeditionTeamUI";
	explicit ExpeditionTeamUI(int barrier) : barrier(barrier) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void createLists();
	void showTab(int career);
	void showTeam();
	bool isInTeam(int general) const { return std::ranges::find(team, general) != team.end(); }
	void onGeneralTapped(int general);
	void challenge();
	void requestFight() const;

	const int barrier;
	std::vector<int> team; // the chosen generals, by the ids of their table rows
	bool hasLoadedDefaultTeam = false; // don't load it again over the player's changes
	List<int> *generalList = nullptr, *teamList = nullptr;
	// Detects double taps on each general. The first tap adds the general to the team, and the second would remove him.
	std::map<int, DoubleTapFilter> generalTaps;
	std::vector<GeneralStage> stages;
};
