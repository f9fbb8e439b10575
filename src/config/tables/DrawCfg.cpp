/*
 * Loads the four prize pools of the lottery, each keyed by the goods id and not by the row's own
 * id, so that a prize can be found by what it gives. The golden pool is the main table, and get()
 * searches only that one.
 */
#include "config/tables/DrawCfg.h"

template <class Fields> void fields(Fields &key, DrawRow &row)
{
	key.rowId(row.id);
	key("goods_id", row.goods_id);
	key("goods_num", row.goods_num);
	key("weight", row.weight);
}

template <class Fields> void fields(Fields &key, GoldenDrawRow &row)
{
	key.rowId(row.id);
	key("goods_id", row.goods_id);
	key("goods_num", row.goods_num);
	key("spec", row.spec);
	key("init_weight", row.init_weight);
	key("inc_weight", row.inc_weight);
	key("inc_drawtimes", row.inc_drawtimes);
}

void DrawCfg::load()
{
	breezes = readMap("ini/base_draw_breeze.ini", &DrawRow::goods_id);
	breezes10 = readMap("ini/base_draw_breeze10.ini", &DrawRow::goods_id);
	readMainFile("ini/base_draw_golden.ini", &GoldenDrawRow::goods_id);
	goldens10 = readMap("ini/base_draw_golden10.ini", &DrawRow::goods_id);
}

// Goods outside the main golden pool count as not special, even if they are in `goldens10`, whose
// rows have no `spec`.
bool DrawCfg::checkGoldenSpecByID(int goodsId) const
{
	const GoldenDrawRow *row = get(goodsId);
	return row && row->spec == 1;
}
