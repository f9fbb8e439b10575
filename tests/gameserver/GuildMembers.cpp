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
// A bot that leads a guild accepts an application after ANSWERS_AFTER seconds. A guild led by a player gets an
// application from a bot every ASKS_EVERY seconds, as long as fewer than MOST_ASKING applications are waiting.
constexpr double ANSWERS_AFTER = 4, ASKS_EVERY = 6;
constexpr size_t MOST_ASKING = 5;

// ---------------------------------------------------------------- applications

std::shared_ptr<Guild> findGuildById(GameServer &server, ObjId id)
{
	const auto &all = guilds(server);
	const auto it = std::ranges::find(all, id, &Guild::id);
	return it == all.end() ? nullptr : *it;
}

uint8_t applyToGuild(Player &player, const std::shared_ptr<Guild> &guild)
{
	if(Guild::of(player))
		return HAS_GUILD;
	if(!guild || guild->joinRule == 2)
		return CLOSED;
	if(std::ssize(guild->members) >= guild->memberLimit())
		return FULL;
	if(guild->findApplication(player.id))
		return APPLIED;
	if(guild->joinRule == 1) {
		joinGuild(guild, player, LAST_POST);
	} else {
		guild->applications.push_back({&player, now()});
		sendBadgesToOfficers(*guild);
	}
	return 0;
}

void mailGuildNotice(Player &player, const std::string &title, const std::string &content)
{
	if(isHuman(player))
		putIntoMailBox(player,
					   {.sender_name = "system", .timestamp = 7 * ONE_DAY_SECONDS, .title = title, .content = content});
}

bool withdrawApplication(Guild &guild, const Player &player)
{
	return std::erase_if(guild.applications, [&](auto &application) { return application.player == &player; });
}

uint8_t answerApplication(Player &officer, ObjId applicantId, bool accepts)
{
	const auto guild = Guild::of(officer);
	if(!isGuildActionAllowed(guildPost(officer), GuildAction::approve))
		return MAY_NOT_ANSWER;
	const auto *application = guild->findApplication(applicantId);
	if(!application)
		return accepts ? uint8_t(GONE) : 2;
	if(accepts && std::ssize(guild->members) >= guild->memberLimit())
		return NO_PLACE;
	Player &player = *application->player;
	withdrawApplication(*guild, player);
	if(accepts) {
		joinGuild(guild, player, LAST_POST);
		mailGuildNotice(player, "入盟", guild->name + "收下了您的申请。进门左转，有热茶。");
	}
	sendBadgesToOfficers(*guild);
	return 0;
}

void letBotApply(const std::shared_ptr<Guild> &guild)
{
	if(now() < guild->lastBotApplication + ASKS_EVERY || guild->applications.size() >= MOST_ASKING ||
	   guild->joinRule == 2)
		return;
	guild->lastBotApplication = now();
	for(auto &stranger : bots(guild->chief().player->server))
		if(!Guild::of(*stranger) && !applyToGuild(*stranger, guild))
			return;
}

// Bots that lead a guild accept applications after a few seconds. Other bots apply to guilds that players lead.
void updateGuildMember(Player &player)
{
	if(player.server.rolesInAccount(Guild::ACCOUNT).empty())
		return;
	if(const auto own = Guild::of(player)) {
		own->findMember(player.id)->lastOnline = now();
		if(!player.dailyData<GuildDay>().badgesSent) // a new day has begun
			sendGuildBadges(player);
		if(own->chief().player == &player)
			letBotApply(own);
		return;
	}
	for(auto &guild : guilds(player.server)) {
		const auto *application = guild->findApplication(player.id);
		if(application && now() - application->since > ANSWERS_AFTER && !isHuman(*guild->chief().player))
			return void(answerApplication(*guild->chief().player, player.id, true));
	}
}

// ---------------------------------------------------------------- removing members, changing posts, leaving

uint8_t removeMember(Player &officer, ObjId id)
{
	const auto guild = Guild::of(officer);
	if(!isGuildActionAllowed(guildPost(officer), GuildAction::kickOut))
		return MAY_NOT_KICK;
	const auto *member = guild->findMember(id);
	if(!member)
		return NOT_HERE;
	if(!isGuildActionAllowedOn(guildPost(officer), member->position, GuildAction::kickOut))
		return STANDS_HIGHER;
	Player &gone = *member->player;
	leaveGuild(gone);
	mailGuildNotice(gone, "离盟", "您已不在" + guild->name + "的名册上了。");
	return 0;
}

void setGuildPost(Guild::Member &member, int post)
{
	member.position = post;
	if(isHuman(*member.player))
		updateGuildInRole(*member.player);
	sendGuildBadges(*member.player);
}

uint8_t appointMember(Player &officer, ObjId id, int post)
{
	const auto guild = Guild::of(officer);
	const auto *member = guild ? guild->findMember(id) : nullptr;
	if(!member)
		return AWAY;
	const int own = guildPost(officer);
	if(!isGuildActionAllowedOn(own, member->position, GuildAction::appoint) || post <= own || post > LAST_POST)
		return MAY_NOT_APPOINT;
	if(post == member->position)
		return SAME_POST;
	if(!guild->hasFreePost(post))
		return POST_FULL;
	setGuildPost(*guild->findMember(id), post);
	return 0;
}

void changeChief(Guild &guild, Guild::Member &heir)
{
	setGuildPost(guild.chief(), RETIRED_CHIEF);
	setGuildPost(heir, GUILD_POSITION::CHIEF);
}

uint8_t transferLeadership(Player &chief, ObjId id)
{
	const auto guild = Guild::of(chief);
	if(!isGuildActionAllowed(guildPost(chief), GuildAction::transfer))
		return 1;
	auto *heir = guild->findMember(id);
	if(!heir || heir->player == &chief)
		return 2;
	changeChief(*guild, *heir);
	return 0;
}

// If the chief has been away for more than a week, an elder or a higher officer can take over the post.
uint8_t impeachChief(Player &accuser)
{
	constexpr int WEEK = 7 * ONE_DAY_SECONDS, ELDER = 3;
	const auto guild = Guild::of(accuser);
	if(!guild || guildPost(accuser) > ELDER)
		return POST_TOO_LOW;
	if(guildPost(accuser) == GUILD_POSITION::CHIEF)
		return IS_CHIEF_HIMSELF;
	if(guild->chief().secondsOffline() <= WEEK)
		return CHIEF_IS_HERE;
	changeChief(*guild, *guild->findMember(accuser.id));
	return 0;
}

uint8_t quitGuild(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return NO_GUILD;
	if(guildPost(player) == GUILD_POSITION::CHIEF)
		return IS_CHIEF;
	leaveGuild(player);
	return 0;
}

uint8_t dissolveGuild(Player &chief)
{
	const auto guild = Guild::of(chief);
	if(!isGuildActionAllowed(guildPost(chief), GuildAction::dismiss))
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
	if(!isGuildActionAllowed(guildPost(chief), GuildAction::editBulletin))
		return MAY_NOT_WRITE;
	if(content.size() > LONGEST_BULLETIN)
		return TOO_LONG;
	Guild::of(chief)->bulletin = content;
	return 0;
}

uint8_t renameGuild(Player &chief, const std::string &name)
{
	const auto guild = Guild::of(chief);
	if(!guild)
		return NOBODYS;
	if(!isGuildActionAllowed(guildPost(chief), GuildAction::rename))
		return MAY_NOT_RENAME;
	if(std::ranges::count(guilds(chief.server), name, &Guild::name))
		return TAKEN;
	takeFromBag(chief, CHANGE_GUILD_NAME_BASE_GOODS_ID, 1);
	guild->name = name;
	for(auto &member : guild->members)
		updateGuildInRole(*member.player);
	return 0;
}

uint8_t mailToMembers(Player &officer, const SendGuildMail &letter)
{
	if(!isGuildActionAllowed(guildPost(officer), GuildAction::writeMail))
		return MAY_NOT_MAIL;
	if(officer.dailyData<GuildDay>().mailsSent >= MAILS_A_DAY)
		return NO_MAILS_LEFT;
	officer.dailyData<GuildDay>().mailsSent++;
	for(auto &member : Guild::of(officer)->members)
		if(isHuman(*member.player))
			putIntoMailBox(*member.player, {.sender_name = officer.role.ga.name,
											.timestamp = 7 * ONE_DAY_SECONDS,
											.title = letter.title,
											.content = letter.content});
	return 0;
}

const Feature membership([](GameServer &server) {
	server.callOnPlayerTick(updateGuildMember);
	server.answer<ChangeGuildName>([](Player &player, const ChangeGuildName &asked) {
		return GuildNameChanged{renameGuild(player, asked.name), asked.name};
	});
	server.answer<SendGuildApplication>([](Player &player, const SendGuildApplication &asked) {
		const auto guild = findGuildById(player.server, asked.guild_id);
		return GuildApplicationSent{applyToGuild(player, guild), asked.guild_id, guild ? guild->name : ""};
	});
	server.answer<WithdrawGuildApplication>([](Player &player, const WithdrawGuildApplication &asked) {
		const auto guild = findGuildById(player.server, asked.guild_id);
		if(!guild || !withdrawApplication(*guild, player))
			return GuildApplicationWithdrawn{1, asked.guild_id};
		sendBadgesToOfficers(*guild);
		return GuildApplicationWithdrawn{0, asked.guild_id, guild->name};
	});
	server.answer<AcceptGuildApplication>([](Player &player, const AcceptGuildApplication &asked) {
		return GuildApplicationAccepted{answerApplication(player, asked.apply_id, true), asked.apply_id};
	});
	server.answer<DeclineGuildApplication>([](Player &player, const DeclineGuildApplication &asked) {
		return GuildApplicationDeclined{answerApplication(player, asked.apply_id, false), asked.apply_id};
	});
	server.answer<KickGuildMember>([](Player &player, const KickGuildMember &asked) {
		return GuildMemberKicked{removeMember(player, asked.member_id), asked.member_id};
	});
	server.answer<LeaveGuild>([](Player &player, const LeaveGuild &) { return GuildLeft{quitGuild(player)}; });
	server.answer<DisbandGuild>(
		[](Player &player, const DisbandGuild &) { return GuildDisbanded{dissolveGuild(player)}; });
	server.answer<AppointGuildMember>([](Player &player, const AppointGuildMember &asked) {
		return GuildMemberAppointed{appointMember(player, asked.member_id, asked.position), asked.member_id,
									asked.position};
	});
	server.answer<AppointGuildChief>([](Player &player, const AppointGuildChief &asked) {
		return GuildChiefAppointed{transferLeadership(player, asked.member_id), asked.member_id};
	});
	server.answer<SetGuildBulletin>([](Player &player, const SetGuildBulletin &asked) {
		return GuildBulletinSet{writeBulletin(player, asked.content)};
	});
	server.answer<ImpeachGuildChief>(
		[](Player &player, const ImpeachGuildChief &) { return GuildChiefImpeached{impeachChief(player)}; });
	server.answer<SendGuildMail>(
		[](Player &player, const SendGuildMail &asked) { return GuildMailSent{mailToMembers(player, asked)}; });
});
}
