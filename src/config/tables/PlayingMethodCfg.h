#pragma once
#include "config/Table.h"

struct PlayingMethodRow {
	int id = 0;
	int type = 0; // list that shows the mode: 1 play, 2 battle
	int act_id = 0; // a FunctionIDS
	std::string act_time, desc, rewards;
	int need_level = 0;
	std::vector<int> time_table; // opening times in seconds since midnight; empty if always open
};

// The game modes that the screen with the grid of functions shows. The getters return them by `act_id`.
class PlayingMethodCfg : public Table<PlayingMethodRow> {
public:
	void load() override;
	std::map<int, const PlayingMethodRow *> getPlayItems() const { return getItemsOfType(1); }
	std::map<int, const PlayingMethodRow *> getBattleItems() const { return getItemsOfType(2); }

private:
	std::map<int, const PlayingMethodRow *> getItemsOfType(int type) const;
};
