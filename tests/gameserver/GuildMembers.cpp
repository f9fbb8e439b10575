#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Bag.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_40.h"

// Joining and leaving guilds, and what members may do according to their posts.
namespace {
enum ApplyRefusal : uint8_t { HAS_GUILD = 1, FULL, APPLIED, CLOSED = 6 };
enum AnswerRefusal : uint8_t { MAY_NOT_ANSWER = 1, NO_PLACE, GONE = 4 };
enum KickRefusal : uint8_t { MAY_NOT_KICK = 1, NOT_HERE, STANDS_HIGHER };
enum LeaveRefusal : uint8_t { NO_GUILD = 1, IS_CHIEF };
enum DismissRefusal : uint8_t { MAY_NOT_DISMISS = 1, HAS_MEMBERS };
enum AppointRefusal : uint8_t { MAY_NOT_APPOINT = 1, POST_FULL, AWAY, SAME_POST };
enum BulletinRefusal : uint8_t { MAY_NOT_WRITE = 1, TOO_LONG = 3 };
enum ImpeachRefusal : uint8_t { CHIEF_IS_HERE = 1, POST_TOO_LOW = 3, IS_CHIEF_HIMSELF };
enum RenameRefusal : uint8_t { TAKEN = 1, MAY_NOT_RENAME = 4, NOBODYS };
enum MailRefusal : uint8_t { NO_MAILS_LEFT = 1, MAY_NOT_MAIL };

constexpr int MAILS_A_DAY = 3, RETIRED_CHIEF = 5;
constexpr size_t LONGEST_BULLETIN = 600; // bytes
constexpr double ANSWERS_AFTER = 4, ASKS_EVERY = 6; // seconds
constexpr size_t MOST_ASKING = 5; // bots apply only while there are fewer applications

// ---------------------------------------------------------------- applications

std::shared_ptr<Guild> guildById(GameServer &server, ObjId id)
{
	const auto &all = guilds(server);
	const auto it = std::ranges::find(all, id, &Guild::id);
	return it == all.end() ? nullptr : *it;
}

uint8_t applyTo(Player &player, const std::shared_ptr<Guild> &guild)
{
	if(Guild::of(player))
		return HAS_GUILD;
	if(!guild || guild->joinRule == 2)
		return CLOSED;
	if(std::ssize(guild->members) >= guild->memberLimit())
		return FULL;
	if(guild->applicationOf(player.id))
		return APPLIED;
	if(guild->joinRule == 1) {
		joinGuild(guild, player, LAST_POST);
	} else {
		guild->applications.push_back({&player, now()});
		tellOfficers(*guild);
	}
	return 0;
}

void write(Player &player, const std::string &title, const std::string &content)
{
	if(isPlayed(player))
		putIntoMailBox(player,
					   {.sender_name = "system", .timestamp = 7 * ONE_DAY_SECONDS, .title = title, .content = content});
}

bool withdraw(Guild &guild, const Player &player)
{
	return std::erase_if(guild.applications, [&](auto &its) { return its.player == &player; });
}

uint8_t answer(Player &officer, ObjId application, bool accepts)
{
	const auto guild = Guild::of(officer);
	if(!isGuildActionAllowed(postOf(officer), GuildAction::approve))
		return MAY_NOT_ANSWER;
	const auto *its = guild->applicationOf(application);
	if(!its)
		return accepts ? uint8_t(GONE) : 2;
	if(accepts && std::ssize(guild->members) >= guild->memberLimit())
		return NO_PLACE;
	Player &player = *its->player;
	withdraw(*guild, player);
	if(accepts) {
		joinGuild(guild, player, LAST_POST);
		write(player, "入盟", guild->name + "收下了您的申请。进门左转，有热茶。");
	}
	tellOfficers(*guild);
	return 0;
}

void askToJoin(const std::shared_ptr<Guild> &guild)
{
	if(now() < guild->asked + ASKS_EVERY || guild->applications.size() >= MOST_ASKING || guild->joinRule == 2)
		return;
	guild->asked = now();
	for(auto &stranger : company(guild->chief().player->server))
		if(!Guild::of(*stranger) && !applyTo(*stranger, guild))
			return;
}

// Bots that lead a guild accept applications after a few seconds. Other bots apply to guilds that players lead.
void goOn(Player &player)
{
	if(player.server.rolesOf(Guild::ACCOUNT).empty())
		return;
	if(const auto own = Guild::of(player)) {
		own->find(player.id)->seen = now();
		if(!player.today<GuildDay>().told) // a new day has begun
			tellWhatWaits(player);
		if(own->chief().player == &player)
			askToJoin(own);
		return;
	}
	for(auto &guild : guilds(player.server)) {
		const auto *its = guild->applicationOf(player.id);
		if(its && now() - its->since > ANSWERS_AFTER && !isPlayed(*guild->chief().player))
			return void(answer(*guild->chief().player, player.id, true));
	}
}

// ---------------------------------------------------------------- posts

uint8_t kickOut(Player &officer, ObjId id)
{
	const auto guild = Guild::of(officer);
	if(!isGuildActionAllowed(postOf(officer), GuildAction::kickOut))
		return MAY_NOT_KICK;
	const auto *member = guild->find(id);
	if(!member)
		return NOT_HERE;
	if(!isGuildActionAllowedOn(postOf(officer), member->position, GuildAction::kickOut))
		return STANDS_HIGHER;
	Player &gone = *member->player;
	leaveGuild(gone);
	write(gone, "离盟", "您已不在" + guild->name + "的名册上了。");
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
	if(!isGuildActionAllowedOn(own, member->position, GuildAction::appoint) || post <= own || post > LAST_POST)
		return MAY_NOT_APPOINT;
	if(post == member->position)
		return SAME_POST;
	if(!guild->hasPlace(post))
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
	if(!isGuildActionAllowed(postOf(chief), GuildAction::transfer))
		return 1;
	auto *heir = guild->find(id);
	if(!heir || heir->player == &chief)
		return 2;
	handOver(*guild, *heir);
	return 0;
}

// If the chief has been away for more than a week, an elder or a higher officer can take over the post.
uint8_t impeach(Player &accuser)
{
	constexpr int WEEK = 7 * ONE_DAY_SECONDS, ELDER = 3;
	const auto guild = Guild::of(accuser);
	if(!guild || postOf(accuser) > ELDER)
		return POST_TOO_LOW;
	if(postOf(accuser) == GUILD_POSITION::CHIEF)
		return IS_CHIEF_HIMSELF;
	if(guild->chief().secondsAway() <= WEEK)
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
	leaveGuild(player);
	return 0;
}

uint8_t dismiss(Player &chief)
{
	const auto guild = Guild::of(chief);
	if(!isGuildActionAllowed(postOf(chief), GuildAction::dismiss))
		return MAY_NOT_DISMISS;
	if(guild->members.size() > 1)
		return HAS_MEMBERS;
	leaveGuild(chief);
	std::erase(guilds(chief.server), guild);
	return 0;
}

// ---------------------------------------------------------------- bulletin, name and mail

uint8_t writeBulletin(Player &chief, const std::string &content)
{
	if(!isGuildActionAllowed(postOf(chief), GuildAction::editBulletin))
		return MAY_NOT_WRITE;
	if(content.size() > LONGEST_BULLETIN)
		return TOO_LONG;
	Guild::of(chief)->bulletin = content;
	return 0;
}

uint8_t rename(Player &chief, const std::string &name)
{
	const auto guild = Guild::of(chief);
	if(!guild)
		return NOBODYS;
	if(!isGuildActionAllowed(postOf(chief), GuildAction::rename))
		return MAY_NOT_RENAME;
	if(std::ranges::count(guilds(chief.server), name, &Guild::name))
		return TAKEN;
	takeFromBag(chief, CHANGE_GUILD_NAME_BASE_GOODS_ID, 1);
	guild->name = name;
	for(auto &member : guild->members)
		tellPlace(*member.player);
	return 0;
}

uint8_t writeToAll(Player &officer, const CCMD40021 &letter)
{
	if(!isGuildActionAllowed(postOf(officer), GuildAction::writeMail))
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

const Feature membership([](GameServer &server) {
	server.go(goOn);
	server.answer<CCMD15039>([](Player &player, const CCMD15039 &asked) {
		return SCMD15039{rename(player, asked.name), asked.name};
	});
	server.answer<CCMD40002>([](Player &player, const CCMD40002 &asked) {
		const auto guild = guildById(player.server, asked.guild_id);
		return SCMD40002{applyTo(player, guild), asked.guild_id, guild ? guild->name : ""};
	});
	server.answer<CCMD40003>([](Player &player, const CCMD40003 &asked) {
		const auto guild = guildById(player.server, asked.guild_id);
		if(!guild || !withdraw(*guild, player))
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
	server.answer<CCMD40021>(
		[](Player &player, const CCMD40021 &asked) { return SCMD40021{writeToAll(player, asked)}; });
});
}
