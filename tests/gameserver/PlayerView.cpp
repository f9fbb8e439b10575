/*
 * Answers two requests that a player's client can make about another player: a profile to look at,
 * and a comparison of power between the two. Both answers are built on demand from the current
 * role data. What each system adds to a player is looked up by name in AttributeGains; the profile
 * takes it as an attribute record, while the comparison turns it into a number. These names must
 * match the ones under which the gains were stored, so a renamed source has to be changed here
 * too.
 */
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Generals.h"
#include "gameserver/Ladders.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Skills.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"
#include "ui/CombatPower.h"

// What players may see of each other: how they look and fight, and what their power is made of.
namespace {
// ---------------------------------------------------------------- the profile

std::vector<DATA_OTHER_SKILL_INFO> learntSkills(Player &player)
{
	std::vector<DATA_OTHER_SKILL_INFO> skills;
	// Skills that aren't activated are left out, so the viewer gets the ones in use and not the
	// full list.
	for(auto &skill : skillsOf(player))
		if(skill.activated)
			skills.push_back({skill.id, skill.level, skill.activated, skill.seq});
	return skills;
}

DATA_BATTLE_ATTR attributesFrom(Player &player, const std::string &source)
{
	return makeAttributeRecord(player.data<AttributeGains>().bySource[source]);
}

PlayerProfile makeProfile(Player &player)
{
	const auto &role = player.role.ga;
	const auto &stable = player.data<Stable>();
	// Designated initializers must follow the order in which PlayerProfile declares its members,
	// so a new field belongs at its declared place.
	PlayerProfile profile{.player_id = player.id,
						  .gen_info = {.name = role.name,
									   .lv = role.lv,
									   .career = role.career,
									   .gender = role.gender,
									   .guild_name = role.guild_name,
									   .power = player.role.ba.power,
									   .arena_rank = Ladder(player, FunctionIDS::Arena).rank()},
						  .battle_info = player.role.ba,
						  .skill_info = learntSkills(player),
						  .mount_info = {stable.rank, stable.trainLevel, attributesFrom(player, "mount")},
						  .wing_id = role.wing_id,
						  .title_id = role.title_id,
						  .jade_stone_suite_id = role.jade_stone_suite_id,
						  .shining_weapon = role.shining_weapon};
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		profile.equip_info.push_back(item);
	for(auto &[id, weapon] : player.data<SacredWeapons>().all)
		profile.sacredWeapon_info.push_back({id, weapon.star, weapon.level});
	profile.sacredWeapon_ba = attributesFrom(player, "sacredweapon");
	for(auto &[id, general] : player.data<Generals>().owned)
		profile.general_info.push_back({id, general.star_lv, general.lv, general.power});
	profile.general_ba = attributesFrom(player, "generals");
	return profile;
}

// ---------------------------------------------------------------- the comparison of power

int powerFrom(Player &player, const std::string &source)
{
	return count_ba_attr_list_power(player.data<AttributeGains>().bySource[source]);
}

int powerFromJade(Player &player)
{
	int power = 0;
	// The power is calculated for each stone separately and then summed over the holes of all worn
	// items.
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		for(auto &hole : item.equip_info->hole_infos)
			power += count_ba_attr_list_power(table<GoodsCfg>().get_goods_battle_attribute(hole.base_goods_id));
	return power;
}

DATA_PLAYER_POWER_INFO makePowerInfo(Player &player)
{
	const auto &role = player.role.ga;
	// Used twice: taken off the equipment and listed in its own row. With 300 from "equip", 100
	// from "weapon" and 50 from jade, the rows show 350 and 50, which again make 400.
	const int jadePower = powerFromJade(player);
	// The attributes of worn items include those of their jade stones, which have a row of their own.
	const int equipPower = powerFrom(player, "equip") + powerFrom(player, "weapon") - jadePower;

	DATA_PLAYER_POWER_INFO info{.career = role.career,
								.gender = role.gender,
								.name = role.name,
								.lv = role.lv,
								.vip_lv = role.vip,
								.total_power = player.role.ba.power,
								.equip_power = equipPower,
								.sacred_weapon_power = powerFrom(player, "sacredweapon"),
								.mount_power = powerFrom(player, "mount") + powerFrom(player, "mountgear"),
								.jade_stone_power = jadePower,
								.attform_power = powerFrom(player, "formations"),
								.wing_power = powerFrom(player, "wing"),
								.title_power = powerFrom(player, "title"),
								.general_power = powerFrom(player, "generals")};
	const int listedPower = info.equip_power + info.sacred_weapon_power + info.mount_power + info.jade_stone_power +
							info.attform_power + info.wing_power + info.title_power + info.general_power;
	// Power that no row explains is shown as base power: with a total of 1000 and 650 listed, 350.
	// The rows are calculated apart from the total, so if they exceed it, the base stays at 0.
	info.base_power = std::max(0, info.total_power - listedPower);
	return info;
}

const Feature playerView([](GameServer &server) {
	server.answer<RequestPlayerProfile>(
		[](Player &player, const RequestPlayerProfile &request) -> std::optional<PlayerProfile> {
			const auto other = findPlayerById(player.server, request.player_id);
			return other ? std::optional(makeProfile(*other)) : std::nullopt;
		});
	server.answer<RequestPowerComparison>([](Player &player, const RequestPowerComparison &request) {
		// The answer needs two sides, so a player who can't be found is replaced by the asking
		// player. The profile request gives no value in that case.
		const auto other = findPlayerById(player.server, request.other_player_id);
		return PowerComparison{makePowerInfo(player), makePowerInfo(other ? *other : player)};
	});
});
}
