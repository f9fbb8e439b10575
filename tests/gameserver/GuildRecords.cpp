#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Guilds.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_40.h"

// Replies that describe guilds, their members and applications.
namespace {
constexpr int PAGE = 8; // guilds per page of the list

std::vector<std::shared_ptr<Guild>> guildsByPower(GameServer &server)
{
	auto all = guilds(server);
	std::ranges::stable_sort(all, std::greater(), &Guild::power);
	return all;
}

DATA_GUILD_INFO makeGuildInfo(Guild &guild, int rank, ObjId reader)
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
			.apply_state = uint8_t(guild.findApplication(reader) ? 2 : 1)};
}

GuildList makeGuildPage(Player &reader, int page)
{
	const auto all = guildsByPower(reader.server);
	const int pages = (all.size() + PAGE - 1) / PAGE;
	page = std::clamp(page, 1, pages);
	GuildList message{int16_t(page), int16_t(pages)};
	for(size_t i = (page - 1) * PAGE; i < std::min<size_t>(page * PAGE, all.size()); i++)
		message.guild_infos.push_back(makeGuildInfo(*all[i], i + 1, reader.id));
	return message;
}

GuildsFound searchGuilds(Player &reader, const std::string &name)
{
	GuildsFound message;
	int rank = 0;
	for(auto &guild : guildsByPower(reader.server))
		if(rank++; guild->name.find(name) != std::string::npos)
			message.guild_infos.push_back(makeGuildInfo(*guild, rank, reader.id));
	return message;
}

GuildState makeOwnGuildInfo(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return {.ret = 1};
	const auto ranks = guildsByPower(player.server);
	const auto &day = player.dailyData<GuildDay>();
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
			.total_donate = guild->findMember(player.id)->totalContribution,
			.current_donate = *currencyAmount(player, RewardType::eGuildDonate),
			.remain_donate_coin = remainingCoinDonation(player),
			.remain_donate_gold = remainingGoldDonation(player),
			.remain_worship_times = remainingWorships(player),
			.today_reward_take = day.welfareClaimed,
			.guild_battle_welfare = guild->battleWelfare,
			.guild_boss_option = guild->bossOption};
}

GuildMembers makeMemberList(Player &player)
{
	GuildMembers message;
	if(const auto guild = Guild::of(player))
		for(auto &member : guild->members)
			message.guild_members.push_back(
				{.id = member.player->id,
				 .name = member.player->role.ga.name,
				 .lv = int16_t(member.player->role.ga.lv),
				 .position = member.position,
				 .daily_donate = member.player->dailyData<GuildDay>().contribution,
				 .total_donate = member.totalContribution,
				 .current_donate = *currencyAmount(*member.player, RewardType::eGuildDonate),
				 .power = member.player->role.ba.power,
				 .last_login_time = member.secondsOffline()});
	return message;
}

GuildApplications makeApplicationList(Player &officer)
{
	GuildApplications message;
	if(isGuildActionAllowed(guildPost(officer), GuildAction::approve))
		for(auto &[player, since] : Guild::of(officer)->applications) {
			const auto &role = player->role.ga;
			message.guild_apply_items.push_back({.apply_id = player->id,
												 .player_name = role.name,
												 .career = role.career,
												 .gender = role.gender,
												 .lv = role.lv,
												 .power = player->role.ba.power,
												 .apply_time = int(since)});
		}
	return message;
}

const Feature records([](GameServer &server) {
	server.answer<RequestGuildApplicationCount>(
		[](Player &player, const RequestGuildApplicationCount &) { sendGuildBadges(player); });
	server.answer<FindGuilds>(
		[](Player &player, const FindGuilds &asked) { return searchGuilds(player, asked.mapping_str); });
	server.answer<RequestGuildList>(
		[](Player &player, const RequestGuildList &asked) { return makeGuildPage(player, asked.page); });
	answerAndUpdateDaily<RequestGuildState>(server, makeOwnGuildInfo);
	server.answer<RequestGuildMembers>(
		[](Player &player, const RequestGuildMembers &) { return makeMemberList(player); });
	server.answer<RequestGuildApplications>(
		[](Player &player, const RequestGuildApplications &) { return makeApplicationList(player); });
	server.answer<SetGuildAdmission>([](Player &player, const SetGuildAdmission &asked) {
		const bool may = isGuildActionAllowed(guildPost(player), GuildAction::approve) && asked.apply_type <= 2;
		if(may)
			Guild::of(player)->joinRule = asked.apply_type;
		return GuildAdmissionSet{!may};
	});
	server.answer<SetGuildBossCallers>([](Player &player, const SetGuildBossCallers &asked) {
		const bool may = isGuildActionAllowed(guildPost(player), GuildAction::setBossCall);
		if(may)
			Guild::of(player)->bossOption = asked.option;
		return GuildBossCallersSet{!may};
	});
});
}
