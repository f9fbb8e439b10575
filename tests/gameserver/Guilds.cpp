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
constexpr size_t LONGEST_NAME = 18; // bytes
enum CreateRefusal : uint8_t { LEVEL = 2, NAME_TAKEN, BAD_NAME, IN_GUILD };

constexpr struct {
	const char *name;
	int level, members;
	uint8_t joinRule;
	int away; // for how many days its chief has been offline
	const char *bulletin;
} FIRST_GUILDS[] = {
	{"夜航社", 5, 49, 0, 0, "夜里行船，灯不灭，人不散。"},
	{"铁马堂", 5, 47, 0, 0, "塞上来客，不问出处。能喝酒，能骑马，便是兄弟。"},
	{"归鹤庄", 4, 45, 0, 0, "鹤去还来，庄门常开。"},
	{"晚照阁", 4, 39, 2, 0, "日落之后不收新人，日出之前不谈旧事。"},
	{"赤绫门", 4, 41, 0, 0, "一条红绫，系住百样人。"},
	{"寒江社", 3, 33, 1, 9, "江上有鱼，锅里有汤。想来就来。"},
	{"青灯会", 3, 40, 0, 0, "读书声里练刀声。"},
	{"松风寨", 3, 28, 0, 1, "寨子不大，风景不错。"},
	{"半月楼", 2, 21, 1, 0, "月圆喝酒，月缺赊酒。"},
	{"渡口帮", 2, 14, 0, 0, "南来北往，先喝碗热茶。"},
	{"纸鸢坊", 1, 6, 1, 0, "刚起的灶，缺人添柴。"},
	{"听雨斋", 1, 1, 2, 0, "一个人，也算一家。"},
};

struct GuildHall {
	std::vector<std::shared_ptr<Guild>> guilds;
	int foundedCount = 0;
};

GuildHall &guildHall(GameServer &server)
{
	guilds(server);
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>();
}

std::shared_ptr<Guild> addNewGuild(GuildHall &hall, const std::string &name)
{
	constexpr int FIRST_ID = 5001;
	const auto guild = std::make_shared<Guild>();
	guild->id = ObjId(FIRST_ID + hall.foundedCount++);
	guild->name = name;
	hall.guilds.push_back(guild);
	return guild;
}

std::shared_ptr<Player> createGuildBot(GameServer &server, int number, int level)
{
	constexpr const char *FAMILY[] = {"赵", "钱", "孙", "李", "周", "吴", "郑", "冯", "陈", "褚", "卫", "蒋",
									  "沈", "韩", "杨", "朱", "秦", "许", "何", "吕", "施", "张", "孔"};
	constexpr const char *GIVEN[] = {"三娘", "小楼", "铁柱", "望舒", "大年", "听雪", "阿蛮", "九斤", "长庚", "素问",
									 "不二", "青山", "半夏", "飞卿", "石头", "挽灯", "十一", "远志", "玉楼", "守拙"};
	const auto player =
		server.createBot(GameServer::GUILD_BOTS + number, Guild::ACCOUNT,
						 std::string(FAMILY[number % std::size(FAMILY)]) + GIVEN[number % std::size(GIVEN)],
						 1 + number % 3, 1 + number / 3 % 2);
	player->role.ga.lv = level;
	fillAttributeRecord(player->role.ba, heroAttributesAtLevel(level));
	return player;
}

int highestFreePost(const Guild &guild)
{
	int post = GUILD_POSITION::CHIEF;
	while(!guild.hasFreePost(post))
		post++;
	return post;
}

void createFirstGuilds(GameServer &server)
{
	constexpr int LEVEL = 45, HOUR = 3600;
	int number = 0;
	GuildHall hall;
	for(auto &row : FIRST_GUILDS) {
		const auto guild = addNewGuild(hall, row.name);
		guild->bulletin = row.bulletin;
		guild->level = row.level;
		guild->wealth = row.level * 12000;
		guild->joinRule = row.joinRule;
		guild->unlockSkills();
		for(int i = 0; i < row.members; i++, number++) {
			const auto player = createGuildBot(server, number, LEVEL - 2 * (5 - row.level) - i % 17);
			player->data<std::shared_ptr<Guild>>() = guild;
			const double away = i == 0 ? row.away * ONE_DAY_SECONDS : i % 3 == 2 ? i * i * HOUR / 7 : 0;
			guild->members.push_back(
				{player.get(), uint8_t(highestFreePost(*guild)), 24600 / (i + 1), away > 0 ? now() - away : 0});
		}
	}
	server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>() = std::move(hall);
}

uint8_t createGuild(Player &player, const std::string &name)
{
	const OpenFunctionRow *row = table<OpenFunctionCfg>().get(FunctionIDS::Union);
	if(Guild::of(player))
		return IN_GUILD;
	if(row && player.role.ga.lv < row->open_lv)
		return LEVEL;
	if(name.empty() || name.size() > LONGEST_NAME)
		return BAD_NAME;
	if(std::ranges::count(guilds(player.server), name, &Guild::name))
		return NAME_TAKEN;
	const auto guild = addNewGuild(guildHall(player.server), name);
	guild->unlockSkills();
	joinGuild(guild, player, GUILD_POSITION::CHIEF);
	return 0;
}

const Feature hall([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		if(player.role.ga.guild_id && !Guild::of(player))
			updateGuildInRole(player); // memberships are lost when the server restarts
		if(Guild::of(player))
			sendGuildBadges(player);
	});
	server.answer<CreateGuild>([](Player &player, const CreateGuild &asked) {
		const uint8_t ret = createGuild(player, asked.name);
		return GuildCreated{ret, ret ? ObjId() : Guild::of(player)->id};
	});
});
}

std::vector<std::shared_ptr<Guild>> &guilds(GameServer &server)
{
	if(server.rolesInAccount(Guild::ACCOUNT).empty())
		createFirstGuilds(server);
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<GuildHall>().guilds;
}

void updateGuildInRole(Player &player)
{
	enum Attribute : uint8_t { GUILD = 41, NAME, POST = 45 };
	const auto guild = Guild::of(player);
	auto &role = player.role.ga;
	role.guild_id = guild ? guild->id : ObjId();
	role.guild_name = guild ? guild->name : "";
	role.guild_pos = guildPost(player);
	player.push(HeroAttributesChanged{
		{{GUILD, role.guild_id.lower32Bits()}, {.type = NAME, .val_str = role.guild_name}, {POST, role.guild_pos}}});
}

void sendGuildBadges(Player &player)
{
	const auto guild = Guild::of(player);
	const bool answers = isGuildActionAllowed(guildPost(player), GuildAction::approve);
	player.dailyData<GuildDay>().badgesSent = true;
	player.push(GuildApplicationCount{uint8_t(answers ? std::min<size_t>(guild->applications.size(), 255) : 0)});
	player.push(GuildDailyRewardState{guild && !player.dailyData<GuildDay>().welfareClaimed});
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
	for(auto &other : guilds(player.server))
		if(std::erase_if(other->applications, [&](auto &application) { return application.player == &player; }))
			sendBadgesToOfficers(*other);
	player.data<std::shared_ptr<Guild>>() = guild;
	guild->members.push_back({&player, uint8_t(post), 0, isHuman(player) ? now() : 0});
	if(isHuman(player)) {
		updateGuildInRole(player);
		sendGuildBadges(player);
	}
}

void leaveGuild(Player &player)
{
	const auto guild = Guild::of(player);
	std::erase_if(guild->members, [&](auto &member) { return member.player == &player; });
	player.data<std::shared_ptr<Guild>>() = nullptr;
	updateGuildInRole(player);
	sendGuildBadges(player);
}

int guildPost(Player &player)
{
	const auto guild = Guild::of(player);
	return guild ? guild->findMember(player.id)->position : 0;
}

bool isHuman(const Player &player)
{
	for(const char *account : {Passers::ACCOUNT, Guild::ACCOUNT})
		for(auto &role : player.server.rolesInAccount(account))
			if(role.get() == &player)
				return false;
	return true;
}

std::vector<Player *> guildBotsForFights(const Guild &guild)
{
	constexpr size_t MOST = 9;
	std::vector<Player *> helpers;
	for(auto &member : guild.members)
		if(helpers.size() < MOST && !isHuman(*member.player) && member.secondsOffline() == 0)
			helpers.push_back(member.player);
	return helpers;
}

std::shared_ptr<Guild> Guild::of(Player &player)
{
	return player.data<std::shared_ptr<Guild>>();
}

Guild::Member *Guild::findMember(ObjId playerId)
{
	const auto it = std::ranges::find_if(members, [&](auto &member) { return member.player->id == playerId; });
	return it == members.end() ? nullptr : &*it;
}

Guild::Member &Guild::chief()
{
	return *std::ranges::find(members, GUILD_POSITION::CHIEF, &Member::position);
}

int Guild::memberLimit() const
{
	const auto *row = table<GuildCfg>().getByLevel(level);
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
	constexpr int PLACES[] = {0, 1, 2, 4, 6, 10}; // the last post has no limit
	return post >= std::ssize(PLACES) || std::ranges::count(members, post, &Member::position) < PLACES[post];
}

int Guild::Member::secondsOffline() const
{
	return player->line || lastOnline == 0 ? 0 : now() - lastOnline;
}
