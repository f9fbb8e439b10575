#include "gameserver/Guilds.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Company.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Mail.h"
#include "gameserver/Passers.h"
#include "gameserver/Progress.h"

// Who is in which guild, and what the members may do with each other.
namespace {
enum CreateRefusal : uint8_t { LEVEL = 2, NAME_TAKEN, BAD_NAME, IN_GUILD };
enum ApplyRefusal : uint8_t { HAS_GUILD = 1, FULL, APPLIED, TOO_LOW, CLOSED };
enum AnswerRefusal : uint8_t { MAY_NOT_ANSWER = 1, NO_PLACE, GONE = 4 };
enum KickRefusal : uint8_t { MAY_NOT_KICK = 1, NOT_HERE, STANDS_HIGHER };
enum LeaveRefusal : uint8_t { NO_GUILD = 1, IS_CHIEF };
enum DismissRefusal : uint8_t { MAY_NOT_DISMISS = 1, HAS_MEMBERS };
enum AppointRefusal : uint8_t { MAY_NOT_APPOINT = 1, POST_FULL, AWAY, SAME_POST };
enum BulletinRefusal : uint8_t { MAY_NOT_WRITE = 1, TOO_LONG = 3 };
enum ImpeachRefusal : uint8_t { CHIEF_IS_HERE = 1, POST_TOO_LOW = 3, IS_CHIEF_HIMSELF };
enum MailRefusal : uint8_t { NO_MAILS_LEFT = 1, MAY_NOT_MAIL };

constexpr int PAGE = 8, MAILS_A_DAY = 3, RETIRED_CHIEF = 5;
constexpr size_t LONGEST_NAME = 18, LONGEST_BULLETIN = 600; // bytes
constexpr double ANSWERS_AFTER = 4, ASKS_EVERY = 6; // seconds
constexpr size_t MOST_ASKING = 5; // of those whom nobody plays
constexpr int PLACES[] = {0, 1, 2, 4, 6, 10, 1000}; // for each post

constexpr struct {
	const char *name;
	int level, members;
	uint8_t joinRule;
	int away; // its chief, for so many days
	const char *bulletin;
} FIRST[] = {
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

struct Hall {
	std::vector<std::shared_ptr<Guild>> guilds;
	int founded = 0;
	double asked = 0; // when somebody last wanted to join a player's guild
};

double now()
{
	return the<WallClock>().now();
}

Hall &hallOf(GameServer &server)
{
	guilds(server);
	return server.rolesOf(Guild::ACCOUNT).front()->its<Hall>();
}

// ---------------------------------------------------------------- in and out

void tellPlace(Player &player)
{
	enum Attribute : uint8_t { GUILD = 41, NAME, POST = 45 };
	const auto guild = Guild::of(player);
	auto &role = player.role.ga;
	role.guild_id = guild ? guild->id : ObjId();
	role.guild_name = guild ? guild->name : "";
	role.guild_pos = postOf(player);
	player.push(
		SCMD13018{{{GUILD, role.guild_id.low()}, {.type = NAME, .val_str = role.guild_name}, {POST, role.guild_pos}}});
}

void tellWhatWaits(Player &player)
{
	const auto guild = Guild::of(player);
	const bool answers = mayDo(postOf(player), GuildDeed::approve);
	player.push(SCMD40019{uint8_t(answers ? std::min<size_t>(guild->applications.size(), 255) : 0)});
	player.push(SCMD40041{guild && !player.today<GuildDay>().welfare});
	tellRedPackets(player);
}

void tellOfficers(Guild &guild)
{
	for(auto &member : guild.members)
		if(mayDo(member.position, GuildDeed::approve))
			tellWhatWaits(*member.player);
}

void join(const std::shared_ptr<Guild> &guild, Player &player, int post)
{
	for(auto &other : guilds(player.server))
		if(std::erase_if(other->applications, [&](auto &its) { return its.player == &player; }))
			tellOfficers(*other);
	player.its<std::shared_ptr<Guild>>() = guild;
	guild->members.push_back({&player, uint8_t(post), 0, isPlayed(player) ? now() : 0});
	if(isPlayed(player)) {
		tellPlace(player);
		tellWhatWaits(player);
	}
}

void leave(Player &player)
{
	const auto guild = Guild::of(player);
	std::erase_if(guild->members, [&](auto &its) { return its.player == &player; });
	player.its<std::shared_ptr<Guild>>() = nullptr;
	tellPlace(player);
	tellWhatWaits(player);
}

std::shared_ptr<Guild> found(Hall &hall, const std::string &name)
{
	constexpr int FIRST_ID = 5001;
	const auto guild = std::make_shared<Guild>();
	guild->id = ObjId(FIRST_ID + hall.founded++);
	guild->name = name;
	hall.guilds.push_back(guild);
	return guild;
}

std::shared_ptr<Player> makeMember(GameServer &server, int number, int level)
{
	constexpr const char *FAMILY[] = {"赵", "钱", "孙", "李", "周", "吴", "郑", "冯", "陈", "褚", "卫", "蒋",
									  "沈", "韩", "杨", "朱", "秦", "许", "何", "吕", "施", "张", "孔"};
	constexpr const char *GIVEN[] = {"三娘", "小楼", "铁柱", "望舒", "大年", "听雪", "阿蛮", "九斤", "长庚", "素问",
									 "不二", "青山", "半夏", "飞卿", "石头", "挽灯", "十一", "远志", "玉楼", "守拙"};
	const auto player = server.makeRole(
		Guild::ACCOUNT, std::string(FAMILY[number % std::size(FAMILY)]) + GIVEN[number % std::size(GIVEN)],
		1 + number % 3, 1 + number / 3 % 2);
	player->role.ga.lv = level;
	setStrength(player->role.ba, heroAtLevel(level));
	return player;
}

int freePost(Guild &guild) // the highest that has a place
{
	int post = GUILD_POSITION::CHIEF;
	while(std::ranges::count(guild.members, post, &Guild::Member::position) >= PLACES[post])
		post++;
	return post;
}

void openHall(GameServer &server)
{
	constexpr int LEVEL = 45, HOUR = 3600;
	int number = 0;
	Hall hall;
	for(auto &row : FIRST) {
		const auto guild = found(hall, row.name);
		guild->bulletin = row.bulletin;
		guild->level = row.level;
		guild->wealth = row.level * 12000;
		guild->joinRule = row.joinRule;
		guild->openSkills();
		for(int i = 0; i < row.members; i++, number++) {
			const auto player = makeMember(server, number, LEVEL - 2 * (5 - row.level) - i % 17);
			player->its<std::shared_ptr<Guild>>() = guild;
			const double away = i == 0 ? row.away * ONE_DAY_SECONDS : i % 3 == 2 ? i * i * HOUR / 7 : 0;
			guild->members.push_back(
				{player.get(), uint8_t(freePost(*guild)), 24600 / (i + 1), away > 0 ? now() - away : 0});
		}
	}
	server.rolesOf(Guild::ACCOUNT).front()->its<Hall>() = std::move(hall);
}

uint8_t create(Player &player, const std::string &name)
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
	const auto guild = found(hallOf(player.server), name);
	guild->openSkills();
	join(guild, player, GUILD_POSITION::CHIEF);
	return 0;
}

// ---------------------------------------------------------------- applications

std::shared_ptr<Guild> guildById(GameServer &server, ObjId id)
{
	const auto &all = guilds(server);
	const auto it = std::ranges::find(all, id, &Guild::id);
	return it == all.end() ? nullptr : *it;
}

auto applicationOf(Guild &guild, ObjId player)
{
	return std::ranges::find_if(guild.applications, [&](auto &its) { return its.player->id == player; });
}

uint8_t applyTo(Player &player, const std::shared_ptr<Guild> &guild)
{
	if(Guild::of(player))
		return HAS_GUILD;
	if(!guild || guild->joinRule == 2)
		return CLOSED;
	if(std::ssize(guild->members) >= guild->memberLimit())
		return FULL;
	if(applicationOf(*guild, player.id) != guild->applications.end())
		return APPLIED;
	if(guild->joinRule == 1) {
		join(guild, player, LAST_POST);
	} else {
		guild->applications.push_back({&player, now()});
		tellOfficers(*guild);
	}
	return 0;
}

uint8_t answer(Player &officer, ObjId application, bool accepts)
{
	const auto guild = Guild::of(officer);
	if(!mayDo(postOf(officer), GuildDeed::approve))
		return MAY_NOT_ANSWER;
	const auto it = applicationOf(*guild, application);
	if(it == guild->applications.end())
		return accepts ? uint8_t(GONE) : 2;
	if(accepts && std::ssize(guild->members) >= guild->memberLimit())
		return NO_PLACE;
	Player &player = *it->player;
	guild->applications.erase(it);
	if(accepts)
		join(guild, player, LAST_POST);
	tellOfficers(*guild);
	return 0;
}

void askToJoin(Guild &guild, Hall &hall)
{
	if(now() < hall.asked + ASKS_EVERY || guild.applications.size() >= MOST_ASKING || guild.joinRule == 2)
		return;
	hall.asked = now();
	for(auto &stranger : company(guild.chief().player->server))
		if(!Guild::of(*stranger) && !applyTo(*stranger, Guild::of(*guild.chief().player)))
			return;
}

// Whoever leads a guild that nobody plays soon takes people in; others want to join those of players.
void goOn(Player &player)
{
	if(player.server.rolesOf(Guild::ACCOUNT).empty())
		return;
	if(const auto own = Guild::of(player)) {
		own->find(player.id)->seen = now();
		if(own->chief().player == &player)
			askToJoin(*own, hallOf(player.server));
		return;
	}
	for(auto &guild : guilds(player.server)) {
		const auto it = applicationOf(*guild, player.id);
		if(it != guild->applications.end() && now() - it->since > ANSWERS_AFTER && !isPlayed(*guild->chief().player))
			return void(answer(*guild->chief().player, player.id, true));
	}
}

// ---------------------------------------------------------------- posts

uint8_t kickOut(Player &officer, ObjId id)
{
	const auto guild = Guild::of(officer);
	if(!mayDo(postOf(officer), GuildDeed::kickOut))
		return MAY_NOT_KICK;
	const auto *member = guild->find(id);
	if(!member)
		return NOT_HERE;
	if(!mayDoTo(postOf(officer), member->position, GuildDeed::kickOut))
		return STANDS_HIGHER;
	leave(*member->player);
	return 0;
}

void setPost(Guild::Member &member, int post)
{
	member.position = post;
	if(isPlayed(*member.player))
		tellPlace(*member.player);
	tellWhatWaits(*member.player);
}

uint8_t appoint(Player &officer, ObjId id, int post)
{
	const auto guild = Guild::of(officer);
	const auto *member = guild ? guild->find(id) : nullptr;
	if(!member)
		return AWAY;
	const int own = postOf(officer);
	if(!mayDoTo(own, member->position, GuildDeed::appoint) || post <= own || post > LAST_POST)
		return MAY_NOT_APPOINT;
	if(post == member->position)
		return SAME_POST;
	if(std::ranges::count(guild->members, post, &Guild::Member::position) >= PLACES[post])
		return POST_FULL;
	setPost(*guild->find(id), post);
	return 0;
}

void handOver(Guild &guild, Guild::Member &heir)
{
	setPost(guild.chief(), RETIRED_CHIEF);
	setPost(heir, GUILD_POSITION::CHIEF);
}

uint8_t transfer(Player &chief, ObjId id)
{
	const auto guild = Guild::of(chief);
	if(!mayDo(postOf(chief), GuildDeed::transfer))
		return 1;
	auto *heir = guild->find(id);
	if(!heir || heir->player == &chief)
		return 2;
	handOver(*guild, *heir);
	return 0;
}

int secondsAway(const Guild::Member &member)
{
	return member.player->line || member.seen == 0 ? 0 : now() - member.seen;
}

// Who accuses him takes his place, if he is an elder at least.
uint8_t impeach(Player &accuser)
{
	constexpr int WEEK = 7 * ONE_DAY_SECONDS, ELDER = 3;
	const auto guild = Guild::of(accuser);
	if(!guild || postOf(accuser) > ELDER)
		return POST_TOO_LOW;
	if(postOf(accuser) == GUILD_POSITION::CHIEF)
		return IS_CHIEF_HIMSELF;
	if(secondsAway(guild->chief()) <= WEEK)
		return CHIEF_IS_HERE;
	handOver(*guild, *guild->find(accuser.id));
	return 0;
}

uint8_t quit(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return NO_GUILD;
	if(postOf(player) == GUILD_POSITION::CHIEF)
		return IS_CHIEF;
	leave(player);
	return 0;
}

uint8_t dismiss(Player &chief)
{
	const auto guild = Guild::of(chief);
	if(!mayDo(postOf(chief), GuildDeed::dismiss))
		return MAY_NOT_DISMISS;
	if(guild->members.size() > 1)
		return HAS_MEMBERS;
	leave(chief);
	std::erase(guilds(chief.server), guild);
	return 0;
}

// ---------------------------------------------------------------- words

uint8_t writeBulletin(Player &chief, const std::string &content)
{
	if(!mayDo(postOf(chief), GuildDeed::editBulletin))
		return MAY_NOT_WRITE;
	if(content.size() > LONGEST_BULLETIN)
		return TOO_LONG;
	Guild::of(chief)->bulletin = content;
	return 0;
}

uint8_t writeToAll(Player &officer, const CCMD40021 &letter)
{
	if(!mayDo(postOf(officer), GuildDeed::writeMail))
		return MAY_NOT_MAIL;
	if(officer.today<GuildDay>().mails >= MAILS_A_DAY)
		return NO_MAILS_LEFT;
	officer.today<GuildDay>().mails++;
	for(auto &member : Guild::of(officer)->members)
		if(isPlayed(*member.player))
			putIntoMailBox(*member.player, {.sender_name = officer.role.ga.name,
											.timestamp = 7 * ONE_DAY_SECONDS,
											.title = letter.title,
											.content = letter.content});
	return 0;
}

// ---------------------------------------------------------------- as messages describe them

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
	const bool applied = applicationOf(guild, reader) != guild.applications.end();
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
			.apply_state = uint8_t(applied ? 2 : 1)};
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
										  .last_login_time = secondsAway(member)});
	return told;
}

SCMD40034 applicationsTo(Player &officer)
{
	SCMD40034 told;
	if(mayDo(postOf(officer), GuildDeed::approve))
		for(auto &[player, since] : Guild::of(officer)->applications) {
			const auto &role = player->role.ga;
			told.guild_apply_items.push_back(
				{player->id, role.name, role.career, role.gender, role.lv, player->role.ba.power, int(since)});
		}
	return told;
}

const Feature membership([](GameServer &server) {
	server.greet([](Player &player) {
		if(player.role.ga.guild_id && !Guild::of(player))
			tellPlace(player); // the guild is forgotten
		if(Guild::of(player))
			tellWhatWaits(player);
	});
	server.go(goOn);
	server.answer<CCMD40001>([](Player &player, const CCMD40001 &asked) {
		const uint8_t ret = create(player, asked.name);
		return SCMD40001{ret, ret ? ObjId() : Guild::of(player)->id};
	});
	server.answer<CCMD40002>([](Player &player, const CCMD40002 &asked) {
		const auto guild = guildById(player.server, asked.guild_id);
		return SCMD40002{applyTo(player, guild), asked.guild_id, guild ? guild->name : ""};
	});
	server.answer<CCMD40003>([](Player &player, const CCMD40003 &asked) {
		const auto guild = guildById(player.server, asked.guild_id);
		if(!guild || !std::erase_if(guild->applications, [&](auto &its) { return its.player == &player; }))
			return SCMD40003{1, asked.guild_id};
		tellOfficers(*guild);
		return SCMD40003{0, asked.guild_id, guild->name};
	});
	server.answer<CCMD40004>([](Player &player, const CCMD40004 &asked) {
		return SCMD40004{answer(player, asked.apply_id, true), asked.apply_id};
	});
	server.answer<CCMD40005>([](Player &player, const CCMD40005 &asked) {
		return SCMD40005{answer(player, asked.apply_id, false), asked.apply_id};
	});
	server.answer<CCMD40006>([](Player &player, const CCMD40006 &asked) {
		return SCMD40006{kickOut(player, asked.member_id), asked.member_id};
	});
	server.answer<CCMD40007>([](Player &player, const CCMD40007 &) { return SCMD40007{quit(player)}; });
	server.answer<CCMD40008>([](Player &player, const CCMD40008 &) { return SCMD40008{dismiss(player)}; });
	server.answer<CCMD40009>([](Player &player, const CCMD40009 &asked) {
		return SCMD40009{appoint(player, asked.member_id, asked.position), asked.member_id, asked.position};
	});
	server.answer<CCMD40010>([](Player &player, const CCMD40010 &asked) {
		return SCMD40010{transfer(player, asked.member_id), asked.member_id};
	});
	server.answer<CCMD40011>(
		[](Player &player, const CCMD40011 &asked) { return SCMD40011{writeBulletin(player, asked.content)}; });
	server.answer<CCMD40015>([](Player &player, const CCMD40015 &) { return SCMD40015{impeach(player)}; });
	server.answer<CCMD40019>([](Player &player, const CCMD40019 &) { tellWhatWaits(player); });
	server.answer<CCMD40021>(
		[](Player &player, const CCMD40021 &asked) { return SCMD40021{writeToAll(player, asked)}; });
	server.answer<CCMD40029>([](Player &player, const CCMD40029 &asked) { return search(player, asked.mapping_str); });
	server.answer<CCMD40030>([](Player &player, const CCMD40030 &asked) { return pageOf(player, asked.page); });
	server.answer<CCMD40031>([](Player &player, const CCMD40031 &) { return recordOf(player); });
	server.answer<CCMD40032>([](Player &player, const CCMD40032 &) { return membersOf(player); });
	server.answer<CCMD40034>([](Player &player, const CCMD40034 &) { return applicationsTo(player); });
	server.answer<CCMD40040>([](Player &player, const CCMD40040 &asked) {
		const bool may = mayDo(postOf(player), GuildDeed::approve) && asked.apply_type <= 2;
		if(may)
			Guild::of(player)->joinRule = asked.apply_type;
		return SCMD40040{!may};
	});
	server.answer<CCMD40106>([](Player &player, const CCMD40106 &asked) {
		const bool may = mayDo(postOf(player), GuildDeed::setBossCall);
		if(may)
			Guild::of(player)->bossOption = asked.option;
		return SCMD40106{!may};
	});
});
}

std::vector<std::shared_ptr<Guild>> &guilds(GameServer &server)
{
	if(server.rolesOf(Guild::ACCOUNT).empty())
		openHall(server);
	return server.rolesOf(Guild::ACCOUNT).front()->its<Hall>().guilds;
}

int postOf(Player &player)
{
	const auto guild = Guild::of(player);
	return guild ? guild->find(player.id)->position : 0;
}

bool isPlayed(const Player &player)
{
	for(const char *account : {Passers::ACCOUNT, Guild::ACCOUNT})
		for(auto &role : player.server.rolesOf(account))
			if(role.get() == &player)
				return false;
	return true;
}

std::shared_ptr<Guild> Guild::of(Player &player)
{
	return player.its<std::shared_ptr<Guild>>();
}

Guild::Member *Guild::find(ObjId player)
{
	const auto it = std::ranges::find_if(members, [&](auto &its) { return its.player->id == player; });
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
