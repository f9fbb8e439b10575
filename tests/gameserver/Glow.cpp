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
constexpr int OPENS_AT = 16; // the required player level
constexpr int LEVELS = 10, STARS_PER_LEVEL = 10;
constexpr int FIRST_LOOK = 7300; // the look of level 0, which shows nothing

constexpr int SAND = 91270001; // the material for each attempt

// The goods that protect the stars in a failed attempt, by the glow's level.
constexpr struct {
	int minLevel, goodsId;
} CHARMS[] = {{8, 91290003}, {5, 91290002}, {0, 91290001}};

int protectionCharm(int star)
{
	for(auto &charm : CHARMS)
		if(star / STARS_PER_LEVEL >= charm.minLevel)
			return charm.goodsId;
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
	star = std::max(star, (player.role.ga.shining_weapon - FIRST_LOOK) * STARS_PER_LEVEL);

	WeaponGlowState state{.star_lv = star, .cur_weapon = player.role.ga.shining_weapon};
	for(int level = 1; level <= LEVELS; level++) {
		const bool isReached = star / STARS_PER_LEVEL >= level;
		state.weapon_resources.push_back({level, FIRST_LOOK + level, isReached});
	}
	state.goods_prices.push_back({SAND, currentGoodsPrice(SAND)});
	for(const int charm : {91290001, 91290002, 91290003})
		state.goods_prices.push_back({charm, currentGoodsPrice(charm)});
	return state;
}

// ---------------------------------------------------------------- raising the glow

enum RaiseRefusal : uint8_t { NO_SAND = 2, HIGHEST_STAR = 3, NO_GOLD = 4, NO_CHARM = 5 };

// Takes the materials, and buys missing ones if the request allows it. Returns a refusal if nothing was taken, else 0.
uint8_t payForAttempt(Player &player, const ShiningWeaponRow &nextStar, const UpgradeWeaponGlow &request)
{
	const int charm = protectionCharm(player.data<Glow>().star);
	std::vector<GoodsNum> materials = nextStar.consume;
	if(request.use_protection)
		materials.push_back({charm, 1});

	int gold = 0;
	for(auto &material : materials) {
		const int missing = std::max(0, material.num - player.data<Bag>().count(material.goods_id));
		if(missing && !request.auto_buy)
			return material.goods_id == charm ? NO_CHARM : NO_SAND;
		gold += missing * currentGoodsPrice(material.goods_id);
	}
	if(!pay(player, RewardType::eGold, gold))
		return NO_GOLD;

	for(auto &material : materials) {
		const int owned = player.data<Bag>().count(material.goods_id);
		takeFromBag(player, material.goods_id, std::min(material.num, owned));
	}
	return 0;
}

// Returns 0 if the player paid for the attempt, whether or not it succeeded.
uint8_t tryToRaiseGlow(Player &player, const UpgradeWeaponGlow &request)
{
	auto &glow = player.data<Glow>();
	const ShiningWeaponRow *nextStar = table<ShiningWeaponCfg>().get(glow.star + 1);
	if(!nextStar)
		return HIGHEST_STAR;
	if(const uint8_t refusal = payForAttempt(player, *nextStar, request))
		return refusal;

	const bool succeeded = int(glow.random() % 10000) < nextStar->success_rate;
	if(succeeded) {
		glow.star++;
		return 0;
	}
	const bool canLoseStar = !request.use_protection && glow.star % STARS_PER_LEVEL > 0;
	if(canLoseStar && glow.random() % 2)
		glow.star--;
	return 0;
}

WeaponGlowUpgraded raiseGlow(Player &player, const UpgradeWeaponGlow &request)
{
	const auto &glow = player.data<Glow>();
	int attempts = 0;
	uint8_t refusal = 0;
	while(attempts < request.times && !refusal) {
		refusal = tryToRaiseGlow(player, request);
		if(!refusal)
			attempts++;
	}
	if(!attempts)
		return {refusal, glow.star};

	countActivityProgress(player, ActivityKind::todaysGlow, attempts);
	const ShiningWeaponRow *row = table<ShiningWeaponCfg>().get(glow.star);
	setAttributesFrom(player, "glow", row ? row->attr_add : std::vector<AttrValue>());
	return {0, glow.star};
}

// ---------------------------------------------------------------- choosing the look

void showGlow(Player &player, int level) // 0 for none
{
	enum Refusal : uint8_t { NOT_REACHED = 1, ALREADY_SHOWN = 2, IN_BATTLE = 4 };
	constexpr int GLOW_ATTRIBUTE = 50;

	const int oldLook = player.role.ga.shining_weapon;
	const auto refuse = [&](Refusal reason) { player.push(WeaponGlowChosen{reason, oldLook}); };
	if(!isTown(player.scene))
		return refuse(IN_BATTLE);
	if(level < 0 || level > player.data<Glow>().star / STARS_PER_LEVEL)
		return refuse(NOT_REACHED);
	const int newLook = level > 0 ? FIRST_LOOK + level : 0;
	if(newLook == oldLook)
		return refuse(level ? ALREADY_SHOWN : NOT_REACHED);

	player.push(WeaponGlowChosen{0, newLook});
	changeLook<PlayerWeaponGlowChanged>(player, GLOW_ATTRIBUTE, &DATA_GEN_ATTR::shining_weapon, newLook);
}

const Kept keptGlow("glow", [](Player &player, Archive &archive) {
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
		[](Player &player, const ChooseWeaponGlow &request) { showGlow(player, request.level); });
});
}
