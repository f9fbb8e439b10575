/*
 * Lets players and bots join, run and leave guilds. The Feature at the end connects client
 * messages to the functions above it. These check the sender's post and the guild's state before
 * they change the shared Guild object. A tick for each player drives the bots, who apply and
 * accept through the same functions as players, so the same limits hold for them. Declining or
 * kicking someone also fills unwantedPlayers, which letBotApply reads to keep that bot from coming
 * back.
 */
#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Bag.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_40.h"

// Joining and leaving guilds, and what members may do according to their posts.
//
// Functions that carry out a request return the code of the refusal, or 0 if they have succeeded.
namespace {
constexpr int GUILD_MAILS_PER_DAY = 3, FORMER_CHIEF_POST = 5, MAIL_SECONDS = 7 * ONE_DAY_SECONDS;
// Counted in bytes, not characters: with three bytes for a common Chinese character in UTF-8, 600
// bytes hold about 200 of them.
constexpr size_t MAX_BULLETIN_BYTES = 600;

constexpr double SECONDS_UNTIL_BOT_ACCEPTS = 4; // how long a player waits for a guild that a bot leads
constexpr double SECONDS_BETWEEN_BOT_APPLICATIONS = 6; // to a guild that a player leads
constexpr size_t MAX_APPLICATIONS_FOR_BOTS = 5; // bots don't apply while this many applications are waiting

// ---------------------------------------------------------------- applications

std::shared_ptr<Guild> findGuildById(GameServer &server, ObjId id)
{
	const auto &all = guilds(server);
	const auto it = std::ranges::find(all, id, &Guild::id);
	// The caller shares ownership, so the guild stays valid for him even if it is erased from the
	// server's list meanwhile.
	return it == all.end() ? nullptr : *it;
}

uint8_t applyToGuild(Player &player, const std::shared_ptr<Guild> &guild)
{
	enum Refusal : uint8_t { ALREADY_IN_GUILD = 1, GUILD_FULL, ALREADY_APPLIED, GUILD_CLOSED = 6 };
	if(Guild::of(player))
		return ALREADY_IN_GUILD;
	// An unknown guild id arrives here as null and is answered like a closed guild.
	if(!guild || guild->joinRule == Guild::NOBODY)
		return GUILD_CLOSED;
	// This comes before the join rule is looked at, so a full guild takes neither new members nor
	// new applications.
	if(std::ssize(guild->members) >= guild->memberLimit())
		return GUILD_FULL;
	if(guild->findApplication(player.id))
		return ALREADY_APPLIED;

	// Open guilds skip the waiting list: the player is a member at once, with the lowest post.
	if(guild->joinRule == Guild::EVERYBODY) {
		joinGuild(guild, player, LAST_POST);
	} else {
		// The application holds the player's address, which must stay valid while it waits. The
		// time is what acceptApplicationToBot measures the wait from.
		guild->applications.push_back({&player, now()});
		sendBadgesToOfficers(*guild);
	}
	return 0;
}

void mailGuildNotice(Player &player, const std::string &title, const std::string &content)
{
	if(isHuman(player))
		putIntoMailBox(player,
					   {.sender_name = "system", .timestamp = MAIL_SECONDS, .title = title, .content = content});
}

// Returns false if the player hasn't applied to this guild.
bool removeApplication(Guild &guild, const Player &applicant)
{
	// Compares addresses, not ids, so the applicant must be the same Player object that
	// applyToGuild stored.
	return std::erase_if(guild.applications, [&](auto &application) { return application.player == &applicant; }) > 0;
}

// Serves officers who answer a request as well as bot chiefs, for whom acceptApplicationToBot
// calls it.
uint8_t acceptApplication(Player &player, ObjId applicantId)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, GUILD_FULL, APPLICATION_GONE = 4 };
	const auto guild = Guild::of(player);
	// This check has to stay ahead of any use of the guild, which is null for a player without
	// one. The code relies on guildPost giving such a player a post without this right.
	if(!isGuildActionAllowed(guildPost(player), GuildAction::approve))
		return NOT_ALLOWED;
	const auto *application = guild->findApplication(applicantId);
	if(!application)
		return APPLICATION_GONE;
	// Checked again because the guild may have filled up since the player applied. The application
	// then stays in the list and can be accepted later.
	if(std::ssize(guild->members) >= guild->memberLimit())
		return GUILD_FULL;

	// Fetch the player first: removing the application invalidates the pointer to it.
	Player &applicant = *application->player;
	removeApplication(*guild, applicant);
	joinGuild(guild, applicant, LAST_POST);
	mailGuildNotice(applicant, "入盟", guild->name + "收下了您的申请。进门左转，有热茶。");
	sendBadgesToOfficers(*guild);
	return 0;
}

uint8_t declineApplication(Player &player, ObjId applicantId)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, APPLICATION_GONE };
	const auto guild = Guild::of(player);
	if(!isGuildActionAllowed(guildPost(player), GuildAction::approve))
		return NOT_ALLOWED;
	const auto *application = guild->findApplication(applicantId);
	if(!application)
		return APPLICATION_GONE;

	// This list only holds back bots, in letBotApply. applyToGuild doesn't read it, so a declined
	// human may apply again.
	guild->unwantedPlayers.insert(applicantId);
	// The argument refers to the player himself, not to the list entry, so it stays valid while
	// the entry is erased.
	removeApplication(*guild, *application->player);
	sendBadgesToOfficers(*guild);
	return 0;
}

GuildApplicationWithdrawn withdrawApplication(Player &player, const WithdrawGuildApplication &request)
{
	enum Refusal : uint8_t { APPLICATION_GONE = 1 };
	const auto guild = findGuildById(player.server, request.guild_id);
	// An unknown guild and a missing application give the same refusal, and only success returns
	// the guild's name.
	if(!guild || !removeApplication(*guild, player))
		return {APPLICATION_GONE, request.guild_id};
	sendBadgesToOfficers(*guild);
	return {0, request.guild_id, guild->name};
}

// ---------------------------------------------------------------- bots that lead or join guilds

void letBotApply(const std::shared_ptr<Guild> &guild)
{
	// If the last attempt was at second 100, the next one can happen from second 106 on.
	const bool isTooEarly = now() < guild->lastBotApplication + SECONDS_BETWEEN_BOT_APPLICATIONS;
	if(isTooEarly || guild->applications.size() >= MAX_APPLICATIONS_FOR_BOTS || guild->joinRule == Guild::NOBODY)
		return;

	// Set before the search, so an attempt in which no bot can apply also counts, and the bots
	// aren't all searched again on the next tick.
	guild->lastBotApplication = now();
	for(auto &bot : bots(guild->chief().player->server)) {
		if(Guild::of(*bot) || guild->unwantedPlayers.contains(bot->id))
			continue;
		// A bot that is already waiting here is refused, and the loop goes on to the next one. So
		// successive attempts bring different bots, one at a time.
		const bool hasApplied = applyToGuild(*bot, guild) == 0;
		if(hasApplied)
			return;
	}
}

void acceptApplicationToBot(Player &applicant)
{
	for(auto &guild : guilds(applicant.server)) {
		const auto *application = guild->findApplication(applicant.id);
		// The wait must exceed 4 seconds. An application that is too young doesn't stop the
		// search, because the player may also have applied to other guilds.
		if(!application || now() - application->since <= SECONDS_UNTIL_BOT_ACCEPTS)
			continue;
		Player &chief = *guild->chief().player;
		if(!isHuman(chief)) {
			// The chief acts with his own post, so the usual checks apply. Stop afterwards,
			// whatever the result: at most one guild is tried per tick, and after a success the
			// player has a guild.
			acceptApplication(chief, applicant.id);
			return;
		}
	}
}

void updateGuildMember(Player &player)
{
	// Calling guilds() creates the guilds and their bots, so the tick does nothing until something
	// else has caused that.
	const bool haveGuildsBeenCreated = !player.server.rolesInAccount(Guild::ACCOUNT).empty();
	if(!haveGuildsBeenCreated)
		return;
	const auto guild = Guild::of(player);
	if(!guild) {
		acceptApplicationToBot(player);
		return;
	}

	// The guild was found through this player, so his entry is expected to exist and isn't checked
	// for null.
	guild->findMember(player.id)->lastOnline = now();
	if(!player.dailyData<GuildDay>().badgesSent) // a new day has begun
		sendGuildBadges(player);
	updateWelfareMark(player); // the player may have gained or spent contribution
	// Only the chief's own tick brings in bots, so the guild is tried once per round and not once
	// per member.
	if(guild->chief().player == &player)
		letBotApply(guild);
}

// ---------------------------------------------------------------- removing members, changing posts, leaving

uint8_t kickMember(Player &player, ObjId memberId)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, NOT_A_MEMBER, POST_TOO_HIGH };
	const auto guild = Guild::of(player);
	if(!isGuildActionAllowed(guildPost(player), GuildAction::kickOut))
		return NOT_ALLOWED;
	const auto *member = guild->findMember(memberId);
	if(!member)
		return NOT_A_MEMBER;
	// The first check asks whether the player may kick at all, this one whether he may kick
	// someone with that post.
	if(!isGuildActionAllowedOn(guildPost(player), member->position, GuildAction::kickOut))
		return POST_TOO_HIGH;

	// Leaving the guild removes the member's entry, so keep the player himself for the mail.
	Player &kickedPlayer = *member->player;
	guild->unwantedPlayers.insert(memberId);
	leaveGuild(kickedPlayer);
	mailGuildNotice(kickedPlayer, "离盟", "您已不在" + guild->name + "的名册上了。");
	return 0;
}

// Changes the post without checking any right or free place; that is up to the callers.
void setGuildPost(Guild::Member &member, int post)
{
	member.position = post;
	if(isHuman(*member.player))
		updateGuildInRole(*member.player);
	sendGuildBadges(*member.player);
}

uint8_t appointMember(Player &player, ObjId memberId, int post)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, NO_FREE_POST, NOT_A_MEMBER, SAME_POST };
	const auto guild = Guild::of(player);
	auto *member = guild ? guild->findMember(memberId) : nullptr;
	if(!member)
		return NOT_A_MEMBER;

	const int ownPost = guildPost(player);
	// A smaller number is a higher post. With post 2 a player can give 3 up to LAST_POST, but
	// neither his own post nor a higher one.
	const bool isPostBelowOwn = post > ownPost && post <= LAST_POST;
	if(!isGuildActionAllowedOn(ownPost, member->position, GuildAction::appoint) || !isPostBelowOwn)
		return NOT_ALLOWED;
	// Must come before the search for a free place: if the member himself fills the post, it would
	// otherwise be reported as taken.
	if(post == member->position)
		return SAME_POST;
	if(!guild->hasFreePost(post))
		return NO_FREE_POST;

	setGuildPost(*member, post);
	return 0;
}

void changeChief(Guild &guild, Guild::Member &heir)
{
	// The old chief steps down first. In the other order two members would be chief for a moment,
	// and chief() could return the heir. FORMER_CHIEF_POST is given without asking hasFreePost.
	setGuildPost(guild.chief(), FORMER_CHIEF_POST);
	setGuildPost(heir, GUILD_POSITION::CHIEF);
}

uint8_t transferLeadership(Player &player, ObjId heirId)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, NOT_A_MEMBER };
	const auto guild = Guild::of(player);
	if(!isGuildActionAllowed(guildPost(player), GuildAction::transfer))
		return NOT_ALLOWED;
	auto *heir = guild->findMember(heirId);
	// Naming oneself is refused with the same code as naming a stranger.
	if(!heir || heir->player == &player)
		return NOT_A_MEMBER;
	changeChief(*guild, *heir);
	return 0;
}

// If the chief has been away for more than a week, an elder or a higher officer can take over the post.
uint8_t impeachChief(Player &player)
{
	enum Refusal : uint8_t { CHIEF_IS_ACTIVE = 1, POST_TOO_LOW = 3, IS_CHIEF };
	constexpr int WEEK_SECONDS = 7 * ONE_DAY_SECONDS, ELDER = 3;
	const auto guild = Guild::of(player);
	// Larger numbers are lower posts, so post 4 is refused and 3 passes. The chief passes too,
	// hence the separate check that follows.
	if(!guild || guildPost(player) > ELDER)
		return POST_TOO_LOW;
	if(guildPost(player) == GUILD_POSITION::CHIEF)
		return IS_CHIEF;
	// Exactly seven days still count as active.
	if(guild->chief().secondsOffline() <= WEEK_SECONDS)
		return CHIEF_IS_ACTIVE;
	changeChief(*guild, *guild->findMember(player.id));
	return 0;
}

uint8_t quitGuild(Player &player)
{
	enum Refusal : uint8_t { NO_GUILD = 1, IS_CHIEF };
	if(!Guild::of(player))
		return NO_GUILD;
	// A chief has to hand over the post or disband the guild, so that no guild is left without
	// one.
	if(guildPost(player) == GUILD_POSITION::CHIEF)
		return IS_CHIEF;
	leaveGuild(player);
	return 0;
}

uint8_t disbandGuild(Player &player)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, HAS_OTHER_MEMBERS };
	const auto guild = Guild::of(player);
	if(!isGuildActionAllowed(guildPost(player), GuildAction::dismiss))
		return NOT_ALLOWED;
	if(guild->members.size() > 1)
		return HAS_OTHER_MEMBERS;
	// Emptying the guild matters as well as erasing it: GuildWar may still share it among its
	// applicants and recognises disbanded guilds by their empty member list.
	leaveGuild(player);
	std::erase(guilds(player.server), guild);
	return 0;
}

// ---------------------------------------------------------------- bulletin, name and mail

uint8_t setBulletin(Player &player, const std::string &content)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, TOO_LONG = 3 };
	if(!isGuildActionAllowed(guildPost(player), GuildAction::editBulletin))
		return NOT_ALLOWED;
	if(content.size() > MAX_BULLETIN_BYTES)
		return TOO_LONG;
	Guild::of(player)->bulletin = content;
	return 0;
}

uint8_t renameGuild(Player &player, const std::string &name)
{
	enum Refusal : uint8_t { NAME_TAKEN = 1, INVALID_LENGTH = 3, NOT_ALLOWED, NO_GUILD, NO_CARD };
	const auto guild = Guild::of(player);
	if(!guild)
		return NO_GUILD;
	if(!isGuildActionAllowed(guildPost(player), GuildAction::rename))
		return NOT_ALLOWED;
	if(name.empty() || name.size() > Guild::MAX_NAME_BYTES)
		return INVALID_LENGTH;
	// The guild's own present name counts as taken, too.
	if(std::ranges::count(guilds(player.server), name, &Guild::name))
		return NAME_TAKEN;
	// The card is taken after all other checks, so a refused request costs nothing.
	if(!takeFromBag(player, CHANGE_GUILD_NAME_BASE_GOODS_ID, 1))
		return NO_CARD; // has no text of its own, so the client shows a general one

	guild->name = name;
	for(auto &member : guild->members)
		updateGuildInRole(*member.player);
	return 0;
}

uint8_t mailToMembers(Player &player, const SendGuildMail &request)
{
	enum Refusal : uint8_t { NO_MAILS_LEFT = 1, NOT_ALLOWED };
	if(!isGuildActionAllowed(guildPost(player), GuildAction::writeMail))
		return NOT_ALLOWED;
	// A reference, so that the increment below reaches the stored daily data. The limit counts per
	// sender, not per guild: the counts 0, 1 and 2 pass, 3 is refused.
	int &mailsSent = player.dailyData<GuildDay>().mailsSent;
	if(mailsSent >= GUILD_MAILS_PER_DAY)
		return NO_MAILS_LEFT;

	mailsSent++;
	for(auto &member : Guild::of(player)->members)
		if(isHuman(*member.player))
			putIntoMailBox(*member.player, {.sender_name = player.role.ga.name,
											.timestamp = MAIL_SECONDS,
											.title = request.title,
											.content = request.content});
	return 0;
}

// ---------------------------------------------------------------- messages

const Feature guildMembers([](GameServer &server) {
	server.callOnPlayerTick(updateGuildMember);

	server.answer<SendGuildApplication>([](Player &player, const SendGuildApplication &request) {
		// May be null for an unknown id. applyToGuild handles that, and the reply then has an
		// empty name.
		const auto guild = findGuildById(player.server, request.guild_id);
		return GuildApplicationSent{applyToGuild(player, guild), request.guild_id, guild ? guild->name : ""};
	});
	server.answer<WithdrawGuildApplication>(withdrawApplication);
	server.answer<AcceptGuildApplication>([](Player &player, const AcceptGuildApplication &request) {
		return GuildApplicationAccepted{acceptApplication(player, request.apply_id), request.apply_id};
	});
	server.answer<DeclineGuildApplication>([](Player &player, const DeclineGuildApplication &request) {
		return GuildApplicationDeclined{declineApplication(player, request.apply_id), request.apply_id};
	});

	server.answer<KickGuildMember>([](Player &player, const KickGuildMember &request) {
		return GuildMemberKicked{kickMember(player, request.member_id), request.member_id};
	});
	server.answer<LeaveGuild>([](Player &player, const LeaveGuild &) { return GuildLeft{quitGuild(player)}; });
	server.answer<DisbandGuild>(
		[](Player &player, const DisbandGuild &) { return GuildDisbanded{disbandGuild(player)}; });
	server.answer<AppointGuildMember>([](Player &player, const AppointGuildMember &request) {
		const uint8_t refusal = appointMember(player, request.member_id, request.position);
		return GuildMemberAppointed{refusal, request.member_id, request.position};
	});
	server.answer<AppointGuildChief>([](Player &player, const AppointGuildChief &request) {
		return GuildChiefAppointed{transferLeadership(player, request.member_id), request.member_id};
	});
	server.answer<ImpeachGuildChief>(
		[](Player &player, const ImpeachGuildChief &) { return GuildChiefImpeached{impeachChief(player)}; });

	server.answer<SetGuildBulletin>([](Player &player, const SetGuildBulletin &request) {
		return GuildBulletinSet{setBulletin(player, request.content)};
	});
	server.answer<ChangeGuildName>([](Player &player, const ChangeGuildName &request) {
		return GuildNameChanged{renameGuild(player, request.name), request.name};
	});
	server.answer<SendGuildMail>(
		[](Player &player, const SendGuildMail &request) { return GuildMailSent{mailToMembers(player, request)}; });
});
}
