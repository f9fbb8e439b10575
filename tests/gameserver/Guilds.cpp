/*
 * Keeps the list of guilds and ties players to them. The list lives in a GuildHall in the data of
 * the first bot of Guild::ACCOUNT, and guilds() fills it on the first call, so other code reaches
 * it through guilds() or guildHall(). Membership is stored twice, as the guild pointer in the
 * player's data and as an entry in the guild's members. joinGuild and leaveGuild change both
 * before they call updateGuildInRole and sendGuildBadges, which read them. A request for a new
 * guild runs through createGuild, foundGuild and joinGuild.
 */
#include "gameserver/Guilds.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Passers.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_40.h"

// The guilds that exist from the beginning, and those that players create.
namespace {
// members includes the chief, so 1 means a chief alone. With 0 chiefOfflineDays the chief is
// always online.
constexpr struct {
	const char *name;
	int level, members;
	Guild::JoinRule joinRule;
	int chiefOfflineDays;
	const char *bulletin;
} FIRST_GUILDS[] = {
	{"夜航社", 5, 49, Guild::AFTER_APPROVAL, 0, "夜里行船，灯不灭，人不散。"},
	{"铁马堂", 5, 47, Guild::AFTER_APPROVAL, 0, "塞上来客，不问出处。能喝酒，能骑马，便是兄弟。"},
	{"归鹤庄", 4, 45, Guild::AFTER_APPROVAL, 0, "鹤去还来，庄门常开。"},
	{"晚照阁", 4, 39, Guild::NOBODY, 0, "日落之后不收新人，日出之前不谈旧事。"},
	{"赤绫门", 4, 41, Guild::AFTER_APPROVAL, 0, "一条红绫，系住百样人。"},
	{"寒江社", 3, 33, Guild::EVERYBODY, 9, "江上有鱼，锅里有汤。想来就来。"},
	{"青灯会", 3, 40, Guild::AFTER_APPROVAL, 0, "读书声里练刀声。"},
	{"松风寨", 3, 28, Guild::AFTER_APPROVAL, 1, "寨子不大，风景不错。"},
	{"半月楼", 2, 21, Guild::EVERYBODY, 0, "月圆喝酒，月缺赊酒。"},
	{"渡口帮", 2, 14, Guild::AFTER_APPROVAL, 0, "南来北往，先喝碗热茶。"},
	{"纸鸢坊", 1, 6, Guild::EVERYBODY, 0, "刚起的灶，缺人添柴。"},
	{"听雨斋", 1, 1, Guild::NOBODY, 0, "一个人，也算一家。"},
};

// All guilds, stored with the first guild member.
struct GuildHall {
	std::vector<std::shared_ptr<Guild>> guilds;
	// Kept apart from the size of the list, so that an id isn't given twice even if a guild leaves
	// the list.
	int foundedCount = 0;
};

GuildHall &guildHall(GameServer &server)
{
	guilds(server); // creates the first guilds if they don't exist yet
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>();
}

std::shared_ptr<Guild> addNewGuild(GuildHall &hall, const std::string &name)
{
	constexpr int FIRST_ID = 5001;
	const auto guild = std::make_shared<Guild>();
	// The 12 first guilds get the ids 5001 to 5012, and the next one founded gets 5013.
	guild->id = ObjId(FIRST_ID + hall.foundedCount);
	guild->name = name;

	hall.foundedCount++;
	hall.guilds.push_back(guild);
	return guild;
}

std::shared_ptr<Player> createGuildBot(GameServer &server, int number, int level)
{
	constexpr const char *FAMILY_NAMES[] = {"赵", "钱", "孙", "李", "周", "吴", "郑", "冯", "陈", "褚", "卫", "蒋",
											"沈", "韩", "杨", "朱", "秦", "许", "何", "吕", "施", "张", "孔"};
	constexpr const char *GIVEN_NAMES[] = {"三娘", "小楼", "铁柱", "望舒", "大年", "听雪", "阿蛮",
										   "九斤", "长庚", "素问", "不二", "青山", "半夏", "飞卿",
										   "石头", "挽灯", "十一", "远志", "玉楼", "守拙"};
	// 23 family names and 20 given names have no common divisor, so a pair repeats only after 460
	// numbers. The first guilds need 364.
	const std::string name =
		std::string(FAMILY_NAMES[number % std::size(FAMILY_NAMES)]) + GIVEN_NAMES[number % std::size(GIVEN_NAMES)];
	// Six numbers in a row cover each pair of career and gender: 0 to 2 have gender 1, 3 to 5 have
	// gender 2.
	const int career = 1 + number % 3, gender = 1 + number / 3 % 2;

	const auto player = server.createBot(GameServer::GUILD_BOTS + number, Guild::ACCOUNT, name, career, gender);
	player->role.ga.lv = level;
	fillAttributeRecord(player->role.ba, heroAttributesAtLevel(level));
	return player;
}

int highestFreePost(const Guild &guild)
{
	int post = GUILD_POSITION::CHIEF;
	// Higher numbers are lower posts. The loop ends at the latest at the first post without a
	// limit.
	while(!guild.hasFreePost(post))
		post++;
	return post;
}

// How long ago a bot was last online; 0 for a bot that is always online. A third of the members, except the chief, have
// been offline for some hours or days.
double secondsOfflineAtFirst(int memberIndex, int chiefOfflineDays)
{
	constexpr int HOUR = 3600;
	if(memberIndex == 0)
		return chiefOfflineDays * ONE_DAY_SECONDS;
	// Grows with the square of the index: member 5 was online about 3.6 hours ago, member 47 about
	// 13 days ago.
	if(memberIndex % 3 == 2)
		return memberIndex * memberIndex * HOUR / 7;
	return 0;
}

void createFirstGuilds(GameServer &server)
{
	constexpr int HIGHEST_MEMBER_LEVEL = 45, HIGHEST_GUILD_LEVEL = 5, WEALTH_PER_LEVEL = 12000;
	constexpr int CHIEF_CONTRIBUTION = 24600;
	int botNumber = 0;
	GuildHall hall;
	for(auto &row : FIRST_GUILDS) {
		const auto guild = addNewGuild(hall, row.name);
		guild->bulletin = row.bulletin;
		guild->level = row.level;
		guild->wealth = row.level * WEALTH_PER_LEVEL;
		guild->joinRule = row.joinRule;
		guild->unlockSkills();

		// Two levels less for each level that the guild lacks: 45 in a guild of level 5, 37 in one
		// of level 1. The members' levels then fall by one from bot to bot and start again at the
		// chief's after 17 bots.
		const int chiefLevel = HIGHEST_MEMBER_LEVEL - 2 * (HIGHEST_GUILD_LEVEL - row.level);
		for(int i = 0; i < row.members; i++) {
			const auto player = createGuildBot(server, botNumber, chiefLevel - i % 17);
			player->data<std::shared_ptr<Guild>>() = guild;
			const double offlineSeconds = secondsOfflineAtFirst(i, row.chiefOfflineDays);
			// The post is chosen before the bot is in the list, so the bot doesn't take a place
			// from itself. The first one becomes chief. Contributions fall quickly: 24600, 12300,
			// 8200.
			guild->members.push_back({.player = player.get(),
									  .position = uint8_t(highestFreePost(*guild)),
									  .totalContribution = CHIEF_CONTRIBUTION / (i + 1),
									  .lastOnline = offlineSeconds > 0 ? now() - offlineSeconds : 0});
			botNumber++;
		}
	}
	// The hall can be stored only now, because its place is the data of a bot that the loop has
	// created.
	server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>() = std::move(hall);
}

// Returns the code of the refusal, or 0.
uint8_t createGuild(Player &player, const std::string &name)
{
	enum Refusal : uint8_t { LEVEL_TOO_LOW = 2, NAME_TAKEN, INVALID_NAME, ALREADY_IN_GUILD };
	const OpenFunctionRow *function = table<OpenFunctionCfg>().get(FunctionIDS::Union);
	if(Guild::of(player))
		return ALREADY_IN_GUILD;
	// Without a row for this function, any level is enough.
	if(function && player.role.ga.lv < function->open_lv)
		return LEVEL_TOO_LOW;
	// The limit counts bytes, not characters: 18 bytes are six Chinese characters in UTF-8.
	if(name.empty() || name.size() > Guild::MAX_NAME_BYTES)
		return INVALID_NAME;
	if(std::ranges::count(guilds(player.server), name, &Guild::name))
		return NAME_TAKEN;

	// Nothing is founded until all checks have passed. The new guild has no members, so the player
	// must join as chief at once.
	joinGuild(foundGuild(player.server, name), player, GUILD_POSITION::CHIEF);
	return 0;
}

void onPlayerEntered(Player &player)
{
	if(player.role.ga.guild_id && !Guild::of(player))
		updateGuildInRole(player); // files from older servers lack the guilds
	if(Guild::of(player))
		sendGuildBadges(player);
}

const Feature guildCreation([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	server.answer<CreateGuild>([](Player &player, const CreateGuild &request) {
		const uint8_t refusal = createGuild(player, request.name);
		// The guild can be read here because createGuild has already stored it in the player's
		// data.
		return GuildCreated{refusal, refusal ? ObjId() : Guild::of(player)->id};
	});
});
}

// Don't found a guild while looping over the returned list, since adding to it can move its
// elements.
std::vector<std::shared_ptr<Guild>> &guilds(GameServer &server)
{
	if(server.rolesInAccount(Guild::ACCOUNT).empty())
		createFirstGuilds(server);
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>().guilds;
}

std::shared_ptr<Guild> foundGuild(GameServer &server, const std::string &name)
{
	// guildHall() creates the first guilds if necessary, so they get their ids before this one.
	const auto guild = addNewGuild(guildHall(server), name);
	guild->unlockSkills();
	return guild;
}

void updateGuildInRole(Player &player)
{
	enum Attribute : uint8_t { GUILD_ID = 41, GUILD_NAME, GUILD_POST = 45 };
	// Without a guild, the id, name and post are all cleared, which is how leaveGuild removes the
	// guild from the role and the client.
	const auto guild = Guild::of(player);
	auto &role = player.role.ga;
	role.guild_id = guild ? guild->id : ObjId();
	role.guild_name = guild ? guild->name : "";
	role.guild_pos = guildPost(player);
	player.push(HeroAttributesChanged{{{GUILD_ID, role.guild_id.lower32Bits()},
									   {.type = GUILD_NAME, .val_str = role.guild_name},
									   {GUILD_POST, role.guild_pos}}});
}

void sendGuildBadges(Player &player)
{
	constexpr size_t MAX_APPLICATION_COUNT = 255; // the message has one byte for it
	// Null after leaveGuild. The applications are read only if the post may approve them, so post
	// 0 must not have this right.
	const auto guild = Guild::of(player);
	auto &today = player.dailyData<GuildDay>();
	today.badgesSent = true;

	const bool mayApprove = isGuildActionAllowed(guildPost(player), GuildAction::approve);
	// Without the limit, 300 applications would arrive as 44.
	const size_t applications = mayApprove ? std::min(guild->applications.size(), MAX_APPLICATION_COUNT) : 0;
	player.push(GuildApplicationCount{uint8_t(applications)});
	today.isWelfareMarked = canClaimWelfare(player);
	player.push(GuildDailyRewardState{today.isWelfareMarked});
	sendBeastState(player);
	sendRedPacketCount(player);
}

void sendBadgesToOfficers(Guild &guild)
{
	for(auto &member : guild.members)
		if(isGuildActionAllowed(member.position, GuildAction::approve))
			sendGuildBadges(*member.player);
}

void joinGuild(const std::shared_ptr<Guild> &guild, Player &player, int post)
{
	// The player's applications to all guilds are settled.
	for(auto &otherGuild : guilds(player.server)) {
		// This includes an application to the guild that the player joins now. Officers hear of it
		// only where something was removed.
		const auto removedCount =
			std::erase_if(otherGuild->applications, [&](auto &application) { return application.player == &player; });
		if(removedCount > 0)
			sendBadgesToOfficers(*otherGuild);
	}

	player.data<std::shared_ptr<Guild>>() = guild;
	// The post is taken as given: neither the member limit nor hasFreePost is checked here. A bot
	// gets 0 and thus counts as always online.
	guild->members.push_back({.player = &player, .position = uint8_t(post), .lastOnline = isHuman(player) ? now() : 0});
	if(isHuman(player)) {
		updateGuildInRole(player);
		sendGuildBadges(player);
	}
}

void leaveGuild(Player &player)
{
	// The player must have a guild. This copy keeps it alive while the player's pointer is
	// cleared.
	const auto guild = Guild::of(player);
	std::erase_if(guild->members, [&](auto &member) { return member.player == &player; });
	player.data<std::shared_ptr<Guild>>() = nullptr;
	updateGuildInRole(player);
	sendGuildBadges(player);
}

int guildPost(Player &player)
{
	const auto guild = Guild::of(player);
	// Relies on the player being in the members of the guild that the player's data names;
	// otherwise findMember returns null.
	return guild ? guild->findMember(player.id)->position : 0;
}

bool isHuman(const Player &player)
{
	// Bots are recognized by their account, so a new account for bots must be added here. The
	// search goes through all bots, which matters in loops.
	for(const char *botAccount : {Passers::ACCOUNT, Guild::ACCOUNT})
		for(auto &bot : player.server.rolesInAccount(botAccount))
			if(bot.get() == &player)
				return false;
	return true;
}

std::vector<Player *> guildBotsForFights(const Guild &guild)
{
	constexpr size_t MAX_HELPERS = 9;
	std::vector<Player *> helpers;
	// Takes the first nine in the order of the list. In a first guild with an online chief and
	// unchanged members these are 0, 1, 3, 4, 6, 7, 9, 10 and 12.
	for(auto &member : guild.members)
		if(helpers.size() < MAX_HELPERS && !isHuman(*member.player) && member.secondsOffline() == 0)
			helpers.push_back(member.player);
	return helpers;
}

std::shared_ptr<Guild> Guild::of(Player &player)
{
	return player.data<std::shared_ptr<Guild>>();
}

// The pointer is valid only until a member joins or leaves.
Guild::Member *Guild::findMember(ObjId playerId)
{
	const auto it = std::ranges::find_if(members, [&](auto &member) { return member.player->id == playerId; });
	return it == members.end() ? nullptr : &*it;
}

Guild::Member &Guild::chief()
{
	// Needs a member in this post, so don't call it on a guild fresh from foundGuild.
	return *std::ranges::find(members, GUILD_POSITION::CHIEF, &Member::position);
}

int Guild::memberLimit() const
{
	const auto *row = table<GuildCfg>().getByLevel(level);
	// If the table lacks the level, the guild counts as exactly full.
	return row ? row->max_member : members.size();
}

int64_t Guild::power() const
{
	int64_t sum = 0;
	for(auto &member : members)
		sum += member.player->role.ba.power;
	return sum;
}

Guild::Application *Guild::findApplication(ObjId playerId)
{
	const auto it =
		std::ranges::find_if(applications, [&](auto &application) { return application.player->id == playerId; });
	return it == applications.end() ? nullptr : &*it;
}

bool Guild::hasFreePost(int post) const
{
	// Indexed by post. Post 0 stands for no guild and is never free; posts 1 to 5 have room for 23
	// members together.
	constexpr int PLACES_BY_POST[] = {0, 1, 2, 4, 6, 10};
	const bool hasNoLimit = post >= std::ssize(PLACES_BY_POST); // the last post
	return hasNoLimit || std::ranges::count(members, post, &Member::position) < PLACES_BY_POST[post];
}

int Guild::Member::secondsOffline() const
{
	// A connected player is online whatever lastOnline says.
	const bool isOnline = player->line || lastOnline == 0;
	return isOnline ? 0 : now() - lastOnline;
}
