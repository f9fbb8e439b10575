#pragma once
#include "config/Table.h"

// A quick-time event, which starts when the monster `mon_id` dies.
struct QTERow {
	int id = 0, mon_id = 0;
	double duration = 0; // seconds
	std::vector<RewardEntry> reward;
};

class QTECfg : public Table<QTERow> {
public:
	void load() override;
	const QTERow *getQTEById(int id) const { return get(id); }
	const QTERow *getQTEByMonId(int monsterId) const;

private:
	std::map<int, const QTERow *> sAllQTEByMonId;
};
