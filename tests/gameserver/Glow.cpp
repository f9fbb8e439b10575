#include "config/tables/MountCfg.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Finery.h"
#include "gameserver/Kept.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_15.h"

// The glow of weapons, which is raised star by star.
namespace {
constexpr int GLOW = 50, FIRST_LOOK = 7300, LEVELS = 10, OPENS_AT = 16;
enum Raise { NO_SAND = 2, AT_TOP = 3, NO_GOLD = 4, NO_CHARM = 5 };
enum Wear { NOT_GAINED = 1, WORN_ALREADY = 2, IN_BATTLE = 4 };

constexpr struct {
	int level, goods;
} CHARMS[] = {{8, 91290003}, {5, 91290002}, {0, 91290001}};

int protectionCharm(int star)
{
	for(auto &charm : CHARMS)
		if(star / 10 >= charm.level)
			return charm.goods;
	return 0;
}

int currentGoodsPrice(int goodsId)
{
	const GoodsPriceRow *row = table<MountCfg>().getLucky(goodsId);
	return row ? row->currency_value : 0;
}

WeaponGlowState makeGlowState(Player &player)
{
	int &star = player.data<Glow>().star;
	// A hero who wears a glow has reached its level, even if the server hasn't stored any stars.
	star = std::max(star, (player.role.ga.shining_weapon - FIRST_LOOK) * 10);
	WeaponGlowState all{.star_lv = star, .cur_weapon = player.role.ga.shining_weapon};
	for(int level = 1; level <= LEVELS; level++)
		all.weapon_resources.push_back({level, FIRST_LOOK + level, uint8_t(star / 10 >= level)});
	for(int goods : {91270001, 91290001, 91290002, 91290003})
		all.goods_prices.push_back({goods, currentGoodsPrice(goods)});
	return all;
}

// Takes the materials, and buys missing ones if the request allows it. Returns a refusal if nothing was taken, else 0.
int payForRaise(Player &player, const ShiningWeaponRow &row, const UpgradeWeaponGlow &asked, int star)
{
	std::vector<GoodsNum> needs = row.consume;
	if(asked.use_protection)
		needs.push_back({protectionCharm(star), 1});
	int gold = 0;
	for(auto &need : needs) {
		const int lacks = std::max(0, need.num - player.data<Bag>().count(need.goods_id));
		if(lacks && !asked.auto_buy)
			return need.goods_id == protectionCharm(star) ? NO_CHARM : NO_SAND;
		gold += lacks * currentGoodsPrice(need.goods_id);
	}
	if(!pay(player, RewardType::eGold, gold))
		return NO_GOLD;
	for(auto &need : needs)
		takeFromBag(player, need.goods_id, std::min(need.num, player.data<Bag>().count(need.goods_id)));
	return 0;
}

WeaponGlowUpgraded raiseGlow(Player &player, const UpgradeWeaponGlow &asked)
{
	auto &glow = player.data<Glow>();
	auto &rules = table<ShiningWeaponCfg>();
	int refused = 0, done = 0;
	for(; done < asked.times; done++) {
		const ShiningWeaponRow *next = rules.get(glow.star + 1);
		refused = next ? payForRaise(player, *next, asked, glow.star) : int(AT_TOP);
		if(refused)
			break;
		if(int(glow.random() % 10000) < next->success_rate)
			glow.star++;
		else if(!asked.use_protection && glow.star % 10 > 0 && glow.random() % 2)
			glow.star--;
	}
	if(!done)
		return {uint8_t(refused), glow.star};
	countActivityProgress(player, ActivityKind::todaysGlow, done);
	const ShiningWeaponRow *now = rules.get(glow.star);
	setAttributesFrom(player, "glow", now ? now->attr_add : std::vector<AttrValue>());
	return {0, glow.star};
}

void wearGlow(Player &player, int level)
{
	const int look = level > 0 ? FIRST_LOOK + level : 0;
	const auto answer = [&](int ret) {
		player.push(WeaponGlowChosen{uint8_t(ret), ret ? player.role.ga.shining_weapon : look});
	};
	if(!isTown(player.scene))
		return answer(IN_BATTLE);
	if(level < 0 || level > player.data<Glow>().star / 10)
		return answer(NOT_GAINED);
	if(look == player.role.ga.shining_weapon)
		return answer(level ? WORN_ALREADY : NOT_GAINED);
	answer(0);
	changeLook<PlayerWeaponGlowChanged>(player, GLOW, &DATA_GEN_ATTR::shining_weapon, look);
}

const Kept star("glow", [](Player &player, Archive &archive) {
	auto &glow = player.data<Glow>();
	archive(glow.star, glow.random);
});

const Feature glow([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		if(player.role.ga.lv >= OPENS_AT)
			player.push(makeGlowState(player)); // for the badge in town, even before the player opens the screen
	});
	server.answer<RequestWeaponGlowState>(
		[](Player &player, const RequestWeaponGlowState &) { return makeGlowState(player); });
	server.answer<UpgradeWeaponGlow>(raiseGlow);
	server.answer<ChooseWeaponGlow>(
		[](Player &player, const ChooseWeaponGlow &asked) { wearGlow(player, asked.level); });
});
}
