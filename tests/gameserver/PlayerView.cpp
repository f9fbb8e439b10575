#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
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
Player *playerById(const GameServer &server, ObjId id)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &role : roles)
			if(role->id == id)
				return role.get();
	return nullptr;
}

std::vector<DATA_OTHER_SKILL_INFO> learntSkills(Player &player)
{
	std::vector<DATA_OTHER_SKILL_INFO> all;
	for(auto &skill : skillsOf(player))
		if(skill.activated)
			all.push_back({skill.id, skill.level, skill.activated, skill.seq});
	return all;
}

DATA_BATTLE_ATTR attributesFrom(Player &player, const std::string &source)
{
	return makeAttributeRecord(player.data<AttributeGains>().bySource[source]);
}

PlayerProfile makePlayerDetails(Player &player)
{
	const auto &role = player.role.ga;
	const auto &stable = player.data<Stable>();
	PlayerProfile details{.player_id = player.id,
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
		details.equip_info.push_back(item);
	for(auto &[id, weapon] : player.data<SacredWeapons>().all)
		details.sacredWeapon_info.push_back({id, weapon.star, weapon.level});
	details.sacredWeapon_ba = attributesFrom(player, "sacredweapon");
	for(auto &[id, general] : player.data<Generals>().owned)
		details.general_info.push_back({id, general.star_lv, general.lv, general.power});
	details.general_ba = attributesFrom(player, "generals");
	return details;
}

int powerFrom(Player &player, const std::string &source)
{
	return count_ba_attr_list_power(player.data<AttributeGains>().bySource[source]);
}

int powerFromJade(Player &player)
{
	int power = 0;
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		for(auto &hole : item.equip_info->hole_infos)
			power += count_ba_attr_list_power(table<GoodsCfg>().get_goods_battle_attribute(hole.base_goods_id));
	return power;
}

DATA_PLAYER_POWER_INFO makePowerInfo(Player &player)
{
	const auto &role = player.role.ga;
	DATA_PLAYER_POWER_INFO info{.career = role.career,
								.gender = role.gender,
								.name = role.name,
								.lv = role.lv,
								.vip_lv = role.vip,
								.total_power = player.role.ba.power,
								.equip_power =
									powerFrom(player, "equip") + powerFrom(player, "weapon") - powerFromJade(player),
								.sacred_weapon_power = powerFrom(player, "sacredweapon"),
								.mount_power = powerFrom(player, "mount") + powerFrom(player, "mountgear"),
								.jade_stone_power = powerFromJade(player),
								.attform_power = powerFrom(player, "formations"),
								.wing_power = powerFrom(player, "wing"),
								.title_power = powerFrom(player, "title"),
								.general_power = powerFrom(player, "generals")};
	info.base_power = std::max(0, info.total_power - info.equip_power - info.sacred_weapon_power - info.mount_power -
									  info.jade_stone_power - info.attform_power - info.wing_power - info.title_power -
									  info.general_power);
	return info;
}

const Feature playerView([](GameServer &server) {
	server.answer<RequestPlayerProfile>(
		[](Player &player, const RequestPlayerProfile &asked) -> std::optional<PlayerProfile> {
			Player *other = playerById(player.server, asked.player_id);
			return other ? std::optional(makePlayerDetails(*other)) : std::nullopt;
		});
	server.answer<RequestPowerComparison>([](Player &player, const RequestPowerComparison &asked) {
		Player *other = playerById(player.server, asked.other_player_id);
		return PowerComparison{makePowerInfo(player), makePowerInfo(other ? *other : player)};
	});
});
}
