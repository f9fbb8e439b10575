#pragma once
#include "features/general/GeneralLook.h"
#include "ui/Screen.h"
#include "ui/SecondTap.h"

// Who marches: up to three of the player's generals, in the order in which they are called.
class ExpeditionTeamUI : public Screen<ExpeditionTeamUI> {
public:
	static constexpr const char *NAME = "ExpeditionTeamUI";
	explicit ExpeditionTeamUI(int barrier) : barrier(barrier) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showTab(int career);
	void showTeam();
	bool marches(int general) const { return std::ranges::find(team, general) != team.end(); }
	void tapped(int general);
	void challenge();
	void march() const;

	const int barrier;
	std::vector<int> team; // by their rows
	bool begun = false; // the player has a team to change
	List<int> *generals = nullptr, *chosen = nullptr;
	std::map<int, SecondTap> calls; // on each general: the second would send him away again
	std::vector<GeneralStage> stages;
};
