#pragma once
#include "config/Table.h"

struct BarrierRow;

struct ChapterRow {
	int id = 0; // for a story chapter also its page on the map, from 1 on
	std::string name;
	int type = 0; // DungeonType
};

class ChapterCfg : public Table<ChapterRow> {
public:
	void load() override;
	std::vector<const ChapterRow *> getChaptersByType(int type) const;

	// The elite barriers that may give a fragment by its goods id (GoodType eEquipFragment), or any equipment of a part
	// of the body (eEquip).
	std::vector<const BarrierRow *> getEliteBarriers(int goodsType, int id) const;
};
