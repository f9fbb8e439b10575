/*
 * Loads the kinds of items and the costs of raising equipment quality, and answers lookups by
 * goods id. Most values go straight from a key into a row member, while the drop places and other
 * sources pass through small text parsers first. ATTRIBUTE_KEYS connects both directions: `fields`
 * uses it to fill the attribute array, and get_goods_battle_attribute() uses it to read the array
 * back. The lookups accept unknown ids and return a fallback.
 */
#include "config/tables/GoodsCfg.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/Texts.h"

// The key in the file for each BattleAttribute. Two keys differ from the name of their attribute.
static constexpr std::pair<const char *, int> ATTRIBUTE_KEYS[] = {
	{"hp", BattleAttribute::hp},
	{"force", BattleAttribute::force},
	{"ext_attack", BattleAttribute::ext_attack},
	{"int_attack", BattleAttribute::int_attack},
	{"ext_defence", BattleAttribute::total_defence},
	{"int_defence", BattleAttribute::int_defence},
	{"hit", BattleAttribute::hit},
	{"dodge", BattleAttribute::dodge},
	{"crit", BattleAttribute::crit},
	{"tenacity", BattleAttribute::tenacity},
	{"ap", BattleAttribute::ap},
	{"block", BattleAttribute::block},
	{"blessing", BattleAttribute::blessing},
	{"attack", BattleAttribute::total_attack},
	{"accuracy", BattleAttribute::accuracy},
	{"cursing", BattleAttribute::cursing},
};

static std::vector<std::string> parseDropPlaces(const std::string &text)
{
	auto places = split(text, "#");
	// Ensures that the parsed list has a first element: a text without any parts gives one empty
	// string instead of an empty list.
	if(places.empty())
		places.emplace_back();
	return places;
}

// Treats every character that isn't a letter as a separator, so brackets, commas and digits all
// become spaces before the split. The text is taken by value because it is overwritten here.
static std::vector<std::string> letterRuns(std::string text)
{
	// The cast is needed because std::isalpha is undefined for negative values, which a plain char
	// can have for bytes outside ASCII.
	for(char &letter : text)
		if(!std::isalpha(static_cast<unsigned char>(letter)))
			letter = ' ';
	return split(text, " ");
}

template <class Fields> void fields(Fields &key, GoodsRow &row)
{
	key.rowId(row.id);
	key("goods_name", row.goods_name);
	key("icon", row.icon);
	key("intro", row.intro);
	key("type", row.type);
	key("subtype", row.subtype);
	key("level", row.level);
	key("career", row.career);
	key("color", row.color);
	key("suit_id", row.suit_id);
	key("max_overlap", row.max_overlap);
	key("sell_price", row.sell_price);
	key("can_sell", row.can_sell);
	key("other_data", row.other_data);
	key("decompose_items", row.decompose_items);
	key("from_barriers", row.from_barriers, parseDropPlaces);
	key("output", row.output, letterRuns);
	// Each attribute has its own key in the file. The enum value is used directly as the array
	// index, so it must stay below the size of `attributes`.
	for(auto &[name, attribute] : ATTRIBUTE_KEYS)
		key(name, row.attributes[attribute]);
}

template <class Fields> void fields(Fields &key, EquipUpgradeRow &row)
{
	key.rowId(row.id);
	key("target_equip_id", row.target_equip_id);
	key("need_goods", row.need_goods);
	key("need_coin", row.need_coin);
}

GoodsCfg::GoodsCfg() = default;
GoodsCfg::~GoodsCfg() = default;

void GoodsCfg::load()
{
	// The tables stay empty on a battle server, so the lookups below give their fallbacks there.
	// The mode has to be set before load() runs.
	if(the<GameCfg>().serverMode)
		return;
	readMainFile("ini/base_goods.ini");
	upgrade_equip_quality = readMap<EquipUpgradeRow>("ini/base_equip_upgrade_quality.ini");
}

int GoodsCfg::get_icon(int id) const
{
	const GoodsRow *row = get(id);
	// An unknown item is treated like one without its own icon: in both cases the goods id serves
	// as the icon number.
	return row && row->icon ? row->icon : id;
}

std::string GoodsCfg::get_goods_name(int id) const
{
	const GoodsRow *row = get(id);
	return row ? row->goods_name : std::string();
}

std::map<int, int> GoodsCfg::get_goods_battle_attribute(int id) const
{
	const GoodsRow *row = get(id);
	if(!row) {
		ccwarn("unknown goods id %d", id);
		return {};
	}
	std::map<int, int> amounts;
	// Zero and negative amounts are left out, so callers must read a missing attribute as "no
	// bonus". An item with hp 100 and hit 0 gives a map with hp alone.
	for(auto &[key, attribute] : ATTRIBUTE_KEYS)
		if(row->attributes[attribute] > 0)
			amounts[attribute] = row->attributes[attribute];
	return amounts;
}
