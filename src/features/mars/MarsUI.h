#pragma once
#include "net/messages/pt_58.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class Matching;

// The screen of the tournament. It shows the current phase: no tournament, the selection by points, or the knockout
// rounds.
class MarsUI : public Screen<MarsUI> {
public:
	static constexpr const char *NAME = "MarsUI";
	static void reShow(); // opens the screen again with the current data

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // leaving the screen would end the matchmaking
	void showTickets();

private:
	void initSelectionPhase();
	void initKnockoutRounds();
	void showSelectionPhase();
	void showKnockoutRounds();
	void showMatchingState();
	void toggleMatching();
	void selectTab(int tab);
	std::vector<DATA_MARS_MATCH> getMatchesOfTab(int tab) const;
	void turnPairingsPage(int step);
	void showRankRewards();
	void askToBuyTicket();

	Matching *opponent = nullptr;
	List<DATA_MARS_SELECTION_RANK_PLAYER> *pointRanking = nullptr, *ranking = nullptr;
	List<DATA_MARS_MATCH> *pairings = nullptr;
};

// The winners of all past tournaments.
class MarsHallOfFameUI : public Screen<MarsHallOfFameUI> {
public:
	static constexpr const char *NAME = "MarsHallOfFameUI";
	std::vector<int> onPullData() override;
	void initUI() override;
};
