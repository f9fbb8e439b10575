#pragma once
#include "net/messages/pt_58.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class Matching;

// The tournament as far as it is: nobody fights, players are matched for points, or the best meet round after round.
class MarsUI : public Screen<MarsUI> {
public:
	static constexpr const char *NAME = "MarsUI";
	static void reShow(); // closes, and opens with what is true now

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else he would no longer be looked for
	void showTickets();

private:
	void buildSelection();
	void buildRounds();
	void showSelection();
	void showRounds();
	void showMatching();
	void toggleMatching();
	void selectTab(int tab);
	void turnPairings(int by);
	void showRankRewards();
	void buyTicket();

	Matching *opponent = nullptr;
	List<DATA_MARS_SELECTION_RANK_PLAYER> *points = nullptr, *ranking = nullptr;
	List<DATA_MARS_MATCH> *pairings = nullptr;
};

// Who has won all tournaments so far.
class MarsHallOfFameUI : public Screen<MarsHallOfFameUI> {
public:
	static constexpr const char *NAME = "MarsHallOfFameUI";
	std::vector<int> onPullData() override;
	void initUI() override;
};
