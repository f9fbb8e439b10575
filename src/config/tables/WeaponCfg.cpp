/*
 * Loads the career weapons as the main rows and four further tables about weapon stones into maps
 * of their own. Most lookups go by row id, but weapons and stones are also searched by a pair of
 * values. The pointers returned lead into the loaded tables, so callers don't own them.
 */
#include "config/tables/WeaponCfg.h"

// Ordered by number of stones: position 0 is for 2 stones, position 5 for 7.
static constexpr const char *SUIT_KEYS[] = {"attr_list_2", "attr_list_3", "attr_list_4",
											"attr_list_5", "attr_list_6", "attr_list_7"};

template <class Fields> void fields(Fields &key, WeaponRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("career", row.career);
	key("forge_step", row.forge_step);
	key("required_lv", row.required_lv);
	key("inlay_num", row.inlay_num);
	key("attr_list", row.attr_list);
	key("forge_need_goods", row.forge_need_goods);
	key("forge_need_coin", row.forge_need_coin);
	key("desc", row.desc);
}

template <class Fields> void fields(Fields &key, WeaponStoneRow &row)
{
	key.rowId(row.id);
	key("stone_id", row.stone_id);
	key("name", row.name);
	key("lv", row.lv);
	key("exp_limit", row.exp_limit);
	key("swallowed_exp", row.swallowed_exp);
	key("ba_type", row.ba_type);
	key("ba_value", row.ba_value);
}

template <class Fields> void fields(Fields &key, WeaponStoneSuitRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("goods_list", row.goods_list);
	// The number of stones is itself the index of the bonus: 5 stones read SUIT_KEYS[3],
	// "attr_list_5", into attr_list[5]. Slots 0 and 1 stay empty.
	for(int num = 2; num <= 7; num++)
		key(SUIT_KEYS[num - 2], row.attr_list[num]);
}

template <class Fields> void fields(Fields &key, WeaponStoneExchangeRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("spirit_num", row.spirit_num);
}

template <class Fields> void fields(Fields &key, WeaponStoneDrawRow &row)
{
	key.rowId(row.id);
	key("place_name", row.place_name);
	key("coin", row.coin);
	key("next_place_rate", row.next_place_rate);
	key("vip_next_place_rate", row.vip_next_place_rate);
}

void WeaponCfg::load()
{
	readMainFile("ini/base_weapon.ini");
	weapon_stones = readMap<WeaponStoneRow>("ini/base_weapon_stone.ini");
	weapon_stone_suits = readMap<WeaponStoneSuitRow>("ini/base_weapon_stone_suit.ini");
	weapon_stone_exchanges = readMap<WeaponStoneExchangeRow>("ini/base_weapon_stone_exchange.ini");
	weapon_stone_draws = readMap<WeaponStoneDrawRow>("ini/base_weapon_stone_draw.ini");
}

const WeaponRow *WeaponCfg::get_weapon(int career, int forgeStep) const
{
	// The rows are keyed by id, so the pair has to be searched for; the first match wins.
	for(auto &[id, row] : all())
		if(row.career == career && row.forge_step == forgeStep)
			return &row;
	return nullptr;
}

const WeaponStoneRow *WeaponCfg::get_weapon_stone(int goodsId, int level) const
{
	// Compares the goods id with stone_id, not with the row id, since the levels of a stone are
	// separate rows.
	for(auto &[id, row] : weapon_stones)
		if(row.stone_id == goodsId && row.lv == level)
			return &row;
	return nullptr;
}
