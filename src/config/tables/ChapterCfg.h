#pragma once
#include "config/Table.h"

struct BarrierRow;

struct ChapterRow {
	int id = 0; // for a chapter of the story, this is also its page on the map, from 1
	std::string name;
	int type = 0; // a DungeonType
};

class ChapterCfg : public Table<ChapterRow> {
public:
	void load() override;
	std::vector<const ChapterRow *> getChaptersByType(int type) const;

	// Returns the elite barriers where the player can get certain goods. For the goodsType eEquipFragment, `id` is the
	// goods id of a fragment. For eEquip, it is the part of the body that wears the equipment.
	std::vector<const BarrierRow *> getEliteBarriers(int goodsType, int id) const;
};
