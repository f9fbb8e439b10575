/*
 * Works out a hero's battle attributes and power from the level plus the gains of each source, and
 * tells the client. A change enters through setAttributesFrom, which swaps the list of one source
 * and then has everything recalculated from the level up, so replacing a source can't leave
 * remains of its old values. The result lands in player.role.ba, from which the message is built.
 */
#include "gameserver/Strength.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Player.h"
#include "gameserver/Welfare.h"

namespace {
using namespace BattleAttribute;

// Links an attribute type to its field in the hero and in the record, so that the loops below need
// no switch. A type without a row here changes no field, though its power is still counted.
constexpr struct {
	int type;
	double BattleAttr::*heroField;
	int DATA_BATTLE_ATTR::*recordField; // null for hp, which isn't an int in messages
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

const Kept gains("gains", [](Player &player, Archive &archive) { archive(player.data<AttributeGains>().bySource); });
}

DATA_BATTLE_ATTR makeAttributeRecord(const std::vector<AttrValue> &values)
{
	// Several values of the same type add up. Health raises the limit, and the current health
	// follows it, so the record shows full health.
	DATA_BATTLE_ATTR record;
	for(auto &[type, value] : values) {
		if(type == hp) {
			record.hpLim += value;
			record.hp = record.hpLim;
		}
		for(auto &attribute : ATTRIBUTES)
			if(attribute.type == type && attribute.recordField)
				record.*attribute.recordField += value;
		record.power += count_ba_attr_power(type, value);
	}
	return record;
}

void recalculateAttributes(Player &player)
{
	constexpr int FIRST_MOUNT_LEVEL = 9; // the player level that brings the first mount
	auto &gainsBySource = player.data<AttributeGains>().bySource;
	if(player.role.ga.lv >= FIRST_MOUNT_LEVEL)
		// Until the player upgrades the mount, use the attributes of the untrained first one.
		gainsBySource.try_emplace("mount", mountAttributes(player));

	BattleAttr hero = heroAttributesAtLevel(player.role.ga.lv);
	fillAttributeRecord(player.role.ba, hero);
	// This is the power after filling the record from the level alone. The gains add theirs in the
	// loop, and the sum is stored after the second fill so that it has the last word.
	int power = player.role.ba.power;
	for(auto &[source, gains] : gainsBySource)
		for(auto &[type, value] : gains) {
			for(auto &attribute : ATTRIBUTES)
				if(attribute.type == type)
					hero.*attribute.heroField += value;
			power += count_ba_attr_power(type, value); // the client's screens calculate it in the same way
		}

	// Has to come after the loop, because the gains may have raised hpLim.
	hero.hp = hero.hpLim;
	fillAttributeRecord(player.role.ba, hero);
	player.role.ba.power = power;
}

void updateAndSendAttributes(Player &player)
{
	constexpr int POWER_ATTRIBUTE = 37;
	// Counted before recalculating, since the comparison at the end needs the number that belonged
	// to the old power.
	const int oldClaimableCount = countClaimableActivities(player);
	recalculateAttributes(player);

	const auto &record = player.role.ba;
	HeroAttributesChanged message;
	for(auto &attribute : ATTRIBUTES) {
		const int value = attribute.recordField ? record.*attribute.recordField : int(record.hp);
		message.attrs.push_back({uint8_t(attribute.type), value});
	}
	message.attrs.push_back({POWER_ATTRIBUTE, record.power});
	player.push(message);

	if(countClaimableActivities(player) != oldClaimableCount) // one of the events gives rewards for the hero's power
		sendBadgeCounts(player);
}

void setAttributesFrom(Player &player, const std::string &source, std::vector<AttrValue> attributes)
{
	// An empty list takes away what the source gave.
	player.data<AttributeGains>().bySource[source] = std::move(attributes);
	updateAndSendAttributes(player);
}
