#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class MenuItem;
struct DATA_ARENA_DEFENDER;

// The main screen of the arena: the player's rank and points, and the opponents that can be challenged.
class ArenaUI : public Screen<ArenaUI> {
public:
	static constexpr const char *NAME = "ArenaUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void hideCompletely() override;
	Node *findTutorialTarget(const std::string &what) override; // returns the first opponent's challenge button

private:
	void initButtons();
	void showPlayer();
	void showRankReward(int rank);
	void showCooldown();
	void showUnreadReportsAndReward();
	void renderDefender(ListItem &cell, const DATA_ARENA_DEFENDER &defender);
	void challengeDefender(const DATA_ARENA_DEFENDER &defender, MenuItem &button);
	void askToClearCooldown();

	List<DATA_ARENA_DEFENDER> *defenders = nullptr;
	bool showsReward = false; // whether the screen shows that a reward can be claimed
};
