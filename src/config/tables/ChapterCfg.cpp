/*
 * Loads the chapters and finds the elite barriers that offer a wanted item. The search goes from
 * the chapters of the elite type to their barriers in BarrierCfg, then checks the rewards shown
 * before the fight. BarrierCfg must therefore be loaded before getEliteBarriers is called.
 */
#include "config/tables/ChapterCfg.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/EquipRewards.h"
#include "core/Enums.h"
#include "engine/Runtime.h"

template <class Fields> void fields(Fields &key, ChapterRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("type", row.type);
}

void ChapterCfg::load()
{
	readMainFile("ini/base_chapter.ini");
}

std::vector<const ChapterRow *> ChapterCfg::getChaptersByType(int type) const
{
	return findRowsByField(rows, &ChapterRow::type, type);
}

std::vector<const BarrierRow *> ChapterCfg::getEliteBarriers(int goodsType, int id) const
{
	std::vector<const BarrierRow *> list;
	for(const ChapterRow *chapter : getChaptersByType(DungeonType::eElite)) {
		const auto barriers = the<BarrierCfg>().getBarriersInChapter(chapter->id);
		// The map is keyed by chapter_order, so the barriers of a chapter are added in that order.
		// The first missing number ends the walk through the chapter.
		for(int order = 1; order <= countKeysUntilGap(barriers); order++) {
			const BarrierRow *barrier = barriers.at(order);
			const auto &rewards = barrier->possible_reward;
			// A goodsType other than these two matches nothing and gives an empty list.
			const bool hasFragment = goodsType == GoodType::eEquipFragment && containsGoods(rewards, id);
			const bool hasEquipment = goodsType == GoodType::eEquip && containsEquipForPart(rewards, id);
			if(hasFragment || hasEquipment)
				list.push_back(barrier);
		}
	}
	return list;
}
