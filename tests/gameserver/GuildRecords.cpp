#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Guilds.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_40.h"

// Replies that describe guilds, their members and applications.
namespace {
constexpr int PAGE = 8; // guilds per page of the list

std::vector<std::shared_ptr<Guild>> byPower(GameServer &server)
{
	auto all = guilds(server);
	std::ranges::stable_sort(all, std::greater(), &Guild::power);
	return all;
}

DATA_GUILD_INFO infoOf(Guild &guild, int rank, ObjId reader)
{
	const Player &chief = *guild.chief().player;
	const auto &role = chief.role.ga;
	return {.rank = int16_t(rank),
			.guild_id = guild.id,
			.guild_name = guild.name,
			.chief_id = chief.id,
			.chief_name = role.name,
			.chief_career = role.career,
			.chief_gender = role.gender,
			.chief_lv = int16_t(role.lv),
			.chief_vip = uint8_t(role.vip),
			.lv = uint8_t(guild.level),
			.num_current = int16_t(guild.members.size()),
			.num_limit = int16_t(guild.memberLimit()),
			.power = guild.power(),
			.inner_bulletin = guild.bulletin,
			.apply_state = uint8_t(guild.applicationOf(reader) ? 2 : 1)};
}

SCMD40030 pageOf(Player &reader, int page)
{
	const auto all = byPower(reader.server);
	const int pages = (all.size() + PAGE - 1) / PAGE;
	page = std::clamp(page, 1, pages);
	SCMD40030 told{int16_t(page), int16_t(pages)};
	for(size_t i = (page - 1) * PAGE; i < std::min<size_t>(page * PAGE, all.size()); i++)
		told.guild_infos.push_back(infoOf(*all[i], i + 1, reader.id));
	return told;
}

SCMD40029 search(Player &reader, const std::string &name)
{
	SCMD40029 told;
	int rank = 0;
	for(auto &guild : byPower(reader.server))
		if(rank++; guild->name.find(name) != std::string::npos)
			told.guild_infos.push_back(infoOf(*guild, rank, reader.id));
	return told;
}

SCMD40031 recordOf(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return {.ret = 1};
	const auto ranks = byPower(player.server);
	const auto &day = player.today<GuildDay>();
	return {.guild_id = guild->id,
			.guild_lv = uint8_t(guild->level),
			.guild_rank = int16_t(1 + (std::ranges::find(ranks, guild) - ranks.begin())),
			.guild_name = guild->name,
			.chief_name = guild->chief().player->role.ga.name,
			.num_current = int16_t(guild->members.size()),
			.num_limit = int16_t(guild->memberLimit()),
			.wealth = guild->wealth,
			.power = int(guild->power()),
			.inner_bulletin = guild->bulletin,
			.daily_donate = day.contribution,
			.total_donate = guild->find(player.id)->total,
			.current_donate = *purse(player, RewardType::eGuildDonate),
			.remain_donate_coin = coinsToDonate(player),
			.remain_donate_gold = goldToDonate(player),
			.remain_worship_times = worshipsLeft(player),
			.today_reward_take = day.welfare,
			.guild_battle_welfare = guild->battleWelfare,
			.guild_boss_option = guild->bossOption};
}

SCMD40032 membersOf(Player &player)
{
	SCMD40032 told;
	if(const auto guild = Guild::of(player))
		for(auto &member : guild->members)
			told.guild_members.push_back({.id = member.player->id,
										  .name = member.player->role.ga.name,
										  .lv = int16_t(member.player->role.ga.lv),
										  .position = member.position,
										  .daily_donate = member.player->today<GuildDay>().contribution,
										  .total_donate = member.total,
										  .current_donate = *purse(*member.player, RewardType::eGuildDonate),
										  .power = member.player->role.ba.power,
										  .last_login_time = member.secondsAway()});
	return told;
}

SCMD40034 applicationsTo(Player &officer)
{
	SCMD40034 told;
	if(isGuildActionAllowed(postOf(officer), GuildAction::approve))
		for(auto &[player, since] : Guild::of(officer)->applications) {
			const auto &role = player->role.ga;
			told.guild_apply_items.push_back({.apply_id = player->id,
											  .player_name = role.name,
											  .career = role.career,
											  .gender = role.gender,
											  .lv = role.lv,
											  .power = player->role.ba.power,
											  .apply_time = int(since)});
		}
	return told;
}

const Feature records([](GameServer &server) {
	server.answer<CCMD40019>([](Player &player, const CCMD40019 &) { tellWhatWaits(player); });
	server.answer<CCMD40029>([](Player &player, const CCMD40029 &asked) { return search(player, asked.mapping_str); });
	server.answer<CCMD40030>([](Player &player, const CCMD40030 &asked) { return pageOf(player, asked.page); });
	answerByDay<CCMD40031>(server, recordOf);
	server.answer<CCMD40032>([](Player &player, const CCMD40032 &) { return membersOf(player); });
	server.answer<CCMD40034>([](Player &player, const CCMD40034 &) { return applicationsTo(player); });
	server.answer<CCMD40040>([](Player &player, const CCMD40040 &asked) {
		const bool may = isGuildActionAllowed(postOf(player), GuildAction::approve) && asked.apply_type <= 2;
		if(may)
			Guild::of(player)->joinRule = asked.apply_type;
		return SCMD40040{!may};
	});
	server.answer<CCMD40106>([](Player &player, const CCMD40106 &asked) {
		const bool may = isGuildActionAllowed(postOf(player), GuildAction::setBossCall);
		if(may)
			Guild::of(player)->bossOption = asked.option;
		return SCMD40106{!may};
	});
});
}
