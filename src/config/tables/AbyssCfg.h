#pragma once
#include "config/Table.h"

struct AbyssSeriesRow {
	int id = 0; // from 1 on
	std::string name;
	int open_lv = 0; // hero level that opens the series
	std::string icon; // half-length portrait, without ".png"
};

struct AbyssScene {
	int scene_res_id = 0;
	int rate = 0;
};

struct AbyssTicket {
	int ticketId = 0; // goods id
	int requiredNum = 0;
};

struct AbyssBarrierRow {
	int id = 0;
	std::string name;
	int serie_id = 0;
	int difficulty = 0; // 1: normal, 2: hard, otherwise: nightmare
	int open_lv = 0; // hero level that opens the barrier
	std::vector<AbyssScene> scenes;
	AbyssTicket ticket;
	std::vector<RewardEntry> dis_rewards; // rewards shown to the player
	std::string icon; // small picture, without ".jpg"
};

class AbyssCfg : public Table<AbyssSeriesRow> {
public:
	void load() override;
	const std::map<int, AbyssSeriesRow> &getSeries() const { return rows; }
	const AbyssSeriesRow *getSerie(int id) const { return get(id); }
	std::vector<const AbyssBarrierRow *> getBarriersFromSeriesID(int seriesId) const; // sorted by id
	const AbyssBarrierRow *getBarrierByID(int id) const { return findRow(barriers, id); }
	int getSceneByBarrier(int barrierId) const; // returns 0 if the barrier has no scene

private:
	std::map<int, AbyssBarrierRow> barriers;
};
