/*
 * Reads the store's offers and the month cards into separate maps, both keyed by price, so a card
 * and an offer may cost the same.
 */
#include "config/tables/RechargeCfg.h"

template <class Fields> void fields(Fields &key, RechargeRow &row)
{
	key.rowId(row.id);
	key("amount", row.amount);
	key("title", row.title);
	key("extra_gold", row.extra_gold);
	key("is_recommend", row.is_recommend);
	key("is_double", row.is_double);
	key("icon", row.icon);
	key("productId", row.productId);
}

void RechargeCfg::load()
{
	readMainFile("ini/base_recharge.ini", &RechargeRow::amount);
	month_card = readMap("ini/base_month_card.ini", &RechargeRow::amount);
}
