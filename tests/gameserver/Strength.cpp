#include "gameserver/Strength.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Player.h"
#include "gameserver/Welfare.h"

namespace {
constexpr int POWER = 37, FIRST_MOUNT_AT = 9;

using namespace BattleAttribute;
constexpr struct {
	int type;
	double BattleAttr::*value;
	int DATA_BATTLE_ATTR::*told; // the attribute in messages; null for hp, which isn't an int there
} ATTRIBUTES[] = {
	{hp, &BattleAttr::hpLim, nullptr},
	{total_defence, &BattleAttr::total_defence, &DATA_BATTLE_ATTR::total_defence},
	{hit, &BattleAttr::hit, &DATA_BATTLE_ATTR::hit},
	{dodge, &BattleAttr::dodge, &DATA_BATTLE_ATTR::dodge},
	{crit, &BattleAttr::crit, &DATA_BATTLE_ATTR::crit},
	{tenacity, &BattleAttr::tenacity, &DATA_BATTLE_ATTR::tenacity},
	{ap, &BattleAttr::ap, &DATA_BATTLE_ATTR::ap},
	{block, &BattleAttr::block, &DATA_BATTLE_ATTR::block},
	{total_attack, &BattleAttr::total_attack, &DATA_BATTLE_ATTR::total_attack},
	{accuracy, &BattleAttr::accuracy, &DATA_BATTLE_ATTR::accuracy},
};

const Kept gains("gains", [](Player &player, Archive &chest) { chest(player.data<AttributeGains>().bySource); });
}

DATA_BATTLE_ATTR makeAttributeRecord(const std::vector<AttrValue> &values)
{
	DATA_BATTLE_ATTR ba;
	for(auto &[type, value] : values) {
		for(auto &attribute : ATTRIBUTES)
			if(attribute.type == type && attribute.told)
				ba.*attribute.told += value;
		if(type == hp)
			ba.hp = ba.hpLim += value;
		ba.power += count_ba_attr_power(type, value);
	}
	return ba;
}

void recalculateAttributes(Player &player)
{
	BattleAttr hero = heroAttributesAtLevel(player.role.ga.lv);
	fillAttributeRecord(player.role.ba, hero);
	int power = player.role.ba.power;
	if(player.role.ga.lv >= FIRST_MOUNT_AT)
		// Until the player upgrades the mount, use the attributes of the untrained first one.
		player.data<AttributeGains>().bySource.try_emplace("mount", mountAttributes(player));
	for(auto &[source, gains] : player.data<AttributeGains>().bySource)
		for(auto &[type, value] : gains) {
			for(auto &attribute : ATTRIBUTES)
				if(attribute.type == type)
					hero.*attribute.value += value;
			power += count_ba_attr_power(type, value); // the client's screens calculate it in the same way
		}
	hero.hp = hero.hpLim;
	fillAttributeRecord(player.role.ba, hero);
	player.role.ba.power = power;
}

void updateAndSendAttributes(Player &player)
{
	const int waiting = countClaimableActivities(player);
	recalculateAttributes(player);
	const auto &ba = player.role.ba;
	HeroAttributesChanged message;
	for(auto &attribute : ATTRIBUTES)
		message.attrs.push_back({uint8_t(attribute.type), attribute.told ? ba.*attribute.told : int(ba.hp)});
	message.attrs.push_back({POWER, ba.power});
	player.push(message);
	if(countClaimableActivities(player) != waiting) // one of the events gives rewards for the hero's power
		sendBadgeCounts(player);
}

void setAttributesFrom(Player &player, const std::string &source, std::vector<AttrValue> attributes)
{
	player.data<AttributeGains>().bySource[source] = std::move(attributes);
	updateAndSendAttributes(player);
}
