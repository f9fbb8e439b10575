#pragma once
#include "ui/Screen.h"

class ListItem;
class RankRewards;
struct RankRewardRow;

// What each place on a ladder earns, once a day: everybody's, and the player's own, which he takes here. Base of the
// screens of the ladders.
class LadderRewards : public DialogUI {
public:
	void initUI() override;
	void refresh() override;
	enum State { READY = 1, TAKEN }; // as the server says it; anything else: nothing to take

protected:
	struct Own {
		int rank, state; // none: 0 or less
	};

	// The ladder is named as in its texts: "ring". Its rewards come at this hour.
	LadderRewards(std::string ladder, const RankRewards &rewards, int hour);
	virtual Own own() const = 0;
	virtual void take() = 0; // once the reply is heard the screen has to be refreshed: see `refreshOn`

private:
	void showOwn();
	void showBracket(ListItem &cell, const RankRewardRow &row) const;
	std::string say(const char *what) const;

	const std::string ladder;
	const RankRewards &rewards;
	const int hour;
};
