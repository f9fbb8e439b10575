/*
 * Builds the messages that show guilds, members and applications to a player, and stores two guild
 * settings. The lists of guilds and the player's own guild state all take their ranks from
 * guildsByPower, so they agree as long as no power changes. Nothing is cached: each request sorts
 * and reads the current state again.
 */
#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Guilds.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_40.h"

// Replies that describe guilds, their members and applications.
namespace {
constexpr int GUILDS_PER_PAGE = 8;

std::vector<std::shared_ptr<Guild>> guildsByPower(GameServer &server)
{
	// A copy, so that sorting leaves the server's own list in its order. Guilds of equal power
	// keep that order and therefore don't swap ranks between requests.
	auto sortedGuilds = guilds(server);
	std::ranges::stable_sort(sortedGuilds, std::greater(), &Guild::power);
	return sortedGuilds;
}

// `playerId` is the player who looks at the guild.
DATA_GUILD_INFO makeGuildInfo(Guild &guild, int rank, ObjId playerId)
{
	// Tells only whether the viewer is already waiting here, not whether the guild is full or
	// closed.
	enum ApplyState : uint8_t { MAY_APPLY = 1, HAS_APPLIED };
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
			.apply_state = guild.findApplication(playerId) ? HAS_APPLIED : MAY_APPLY};
}

GuildList makeGuildPage(Player &player, const RequestGuildList &request)
{
	const auto sortedGuilds = guildsByPower(player.server);
	const int guildCount = sortedGuilds.size();
	// Rounds up: 17 guilds give (17 + 7) / 8 = 3 pages.
	const int pageCount = (guildCount + GUILDS_PER_PAGE - 1) / GUILDS_PER_PAGE;
	// Page 0 becomes 1, and a page past the end becomes the last. std::clamp needs an upper bound
	// of at least 1, so this relies on there being a guild.
	const int page = std::clamp<int>(request.page, 1, pageCount);
	const int firstIndex = (page - 1) * GUILDS_PER_PAGE;

	GuildList reply{int16_t(page), int16_t(pageCount)};
	// Page 2 covers the indexes 8 to 15, thus the ranks 9 to 16. The last page may be shorter.
	for(int i = firstIndex; i < std::min(firstIndex + GUILDS_PER_PAGE, guildCount); i++)
		reply.guild_infos.push_back(makeGuildInfo(*sortedGuilds[i], i + 1, player.id));
	return reply;
}

GuildsFound searchGuilds(Player &player, const FindGuilds &request)
{
	GuildsFound reply;
	int rank = 0;
	for(auto &guild : guildsByPower(player.server)) {
		// Counted before the name is compared, so a match shows its rank among all guilds and not
		// among the matches.
		rank++;
		// Matches any part of the name, byte by byte and with case. An empty text matches every
		// guild.
		const bool isMatch = guild->name.find(request.mapping_str) != std::string::npos;
		if(isMatch)
			reply.guild_infos.push_back(makeGuildInfo(*guild, rank, player.id));
	}
	return reply;
}

GuildState makeGuildState(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return {.ret = 1};

	const auto sortedGuilds = guildsByPower(player.server);
	// Compares shared pointers, so it finds this very guild. Index 0 is rank 1.
	const int rank = 1 + (std::ranges::find(sortedGuilds, guild) - sortedGuilds.begin());
	const auto &today = player.dailyData<GuildDay>();
	return {.guild_id = guild->id,
			.guild_lv = uint8_t(guild->level),
			.guild_rank = int16_t(rank),
			.guild_name = guild->name,
			.chief_name = guild->chief().player->role.ga.name,
			.num_current = int16_t(guild->members.size()),
			.num_limit = int16_t(guild->memberLimit()),
			.wealth = guild->wealth,
			.power = int(guild->power()),
			.inner_bulletin = guild->bulletin,
			.daily_donate = today.contribution,
			.total_donate = guild->findMember(player.id)->totalContribution,
			.current_donate = *currencyAmount(player, RewardType::eGuildDonate),
			.remain_donate_coin = remainingCoinDonation(player),
			.remain_donate_gold = remainingGoldDonation(player),
			.remain_worship_times = remainingWorships(player),
			.today_reward_take = today.welfareClaimed,
			.guild_battle_welfare = guild->battleWelfare,
			.guild_boss_option = guild->bossOption};
}

GuildMembers makeMemberList(Player &player, const RequestGuildMembers &)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return {};

	GuildMembers reply;
	for(auto &member : guild->members) {
		const auto &role = member.player->role;
		reply.guild_members.push_back({.id = member.player->id,
									   .name = role.ga.name,
									   .lv = int16_t(role.ga.lv),
									   .position = member.position,
									   .daily_donate = member.player->dailyData<GuildDay>().contribution,
									   .total_donate = member.totalContribution,
									   .current_donate = *currencyAmount(*member.player, RewardType::eGuildDonate),
									   .power = role.ba.power,
									   .last_login_time = member.secondsOffline()});
	}
	return reply;
}

GuildApplications makeApplicationList(Player &player, const RequestGuildApplications &)
{
	// Without the right to approve, the player gets an empty list rather than a refusal. The check
	// also protects the use of the guild below, which a player without one doesn't have.
	if(!isGuildActionAllowed(guildPost(player), GuildAction::approve))
		return {};

	GuildApplications reply;
	// The time goes out as the moment of applying, without fractions of a second, and not as the
	// time waited.
	for(auto &[applicant, since] : Guild::of(player)->applications) {
		const auto &role = applicant->role.ga;
		reply.guild_apply_items.push_back({.apply_id = applicant->id,
										   .player_name = role.name,
										   .career = role.career,
										   .gender = role.gender,
										   .lv = role.lv,
										   .power = applicant->role.ba.power,
										   .apply_time = int(since)});
	}
	return reply;
}

GuildAdmissionSet setJoinRule(Player &player, const SetGuildAdmission &request)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1 };
	// NOBODY is the highest rule, so larger values are refused, with the same code as a missing
	// right. applyToGuild reads the stored rule, and applications that are already waiting stay.
	if(!isGuildActionAllowed(guildPost(player), GuildAction::approve) || request.apply_type > Guild::NOBODY)
		return {NOT_ALLOWED};
	Guild::of(player)->joinRule = request.apply_type;
	return {};
}

GuildBossCallersSet setBossCallers(Player &player, const SetGuildBossCallers &request)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1 };
	if(!isGuildActionAllowed(guildPost(player), GuildAction::setBossCall))
		return {NOT_ALLOWED};
	Guild::of(player)->bossOption = request.option;
	return {};
}

const Feature guildRecords([](GameServer &server) {
	// The handler returns no reply of its own; the badges that it sends are the answer.
	server.answer<RequestGuildApplicationCount>(
		[](Player &player, const RequestGuildApplicationCount &) { sendGuildBadges(player); });
	server.answer<FindGuilds>(searchGuilds);
	server.answer<RequestGuildList>(makeGuildPage);
	answerAndUpdateDaily<RequestGuildState>(server, makeGuildState);
	server.answer<RequestGuildMembers>(makeMemberList);
	server.answer<RequestGuildApplications>(makeApplicationList);
	server.answer<SetGuildAdmission>(setJoinRule);
	server.answer<SetGuildBossCallers>(setBossCallers);
});
}

// Sends the same message as the answer to RequestGuildState, but without a request. A player
// without a guild gets the one with ret = 1.
void sendGuildState(Player &player)
{
	player.push(makeGuildState(player));
}
