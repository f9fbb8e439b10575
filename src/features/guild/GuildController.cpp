/*
 * Sends the player's guild requests to the server and keeps the local copy of the guild, and of
 * the list of guilds, in step with the replies. start() registers the screens and the reply
 * handlers, so it has to run before a reply can change anything here. Many public methods just
 * send a message; the matching handler checks the result, then changes guild_data or union_list,
 * so the record changes when the server has agreed and not at the tap. Where a handler triggers an
 * event, it changes the data first, so that listeners read the new values.
 */
#include "features/guild/GuildController.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "features/guild/GuildBossUI.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/UnionApplyList.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCallSetting.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionDonateUI.h"
#include "features/guild/UnionGfUI.h"
#include "features/guild/UnionListUI.h"
#include "features/guild/UnionMailUI.h"
#include "features/guild/UnionSettingUI.h"
#include "features/guild/UnionTechUI.h"
#include "features/guild/UnionUI.h"
#include "features/guild/UnionWelfareUI.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

namespace {
constexpr int MAX_APPLICATIONS = 10; // maximum number of open applications to guilds on the same page of the list
// The post that the handler of GuildChiefAppointed gives the player after handing over the guild.
// It is set locally, so it has to match the post that the server assigns.
constexpr int FORMER_CHIEF_POST = 5;

// The fold over the comma operator registers the types one after another, in the order of the
// template arguments.
template <class... ScreenTypes> void registerScreens()
{
	(the<Screens>().registerScreen<ScreenTypes>(), ...);
}

// Either of the two activities is enough to make the guild's function count as live.
bool isActivityOpen()
{
	return the<Functions>().hasLiveEvent(FunctionIDS::GuildBattle) || the<GuildSavageAssaultController>().isOpen();
}

// If the member is the player, shows a message and returns true.
bool refuseForSelf(ObjId memberId)
{
	if(memberId != the<RoleController>().getRoleID())
		return false;
	showFailMsg(text("union.cannot_do_to_self"));
	return true;
}
}

void GuildController::start()
{
	registerScreens<UnionUI, UnionListUI, UnionApplyList, UnionMailUI, UnionDonateUI, UnionGfUI, UnionTechUI,
					UnionWelfareUI, UnionCallSetting, UnionSettingUI, GuildBossUI>();
	// Both callbacks are asked again whenever the state is needed, so they read current data. The
	// first one captures this, so the controller must live as long as the callbacks are
	// registered.
	the<Functions>().registerCallbacks(
		FunctionIDS::Union, {.isIconMarked = [this] { return needsAttention(); }, .hasLiveEvent = isActivityOpen});
	subscribeToGuilds();
	subscribeToMembers();
	subscribeToGifts();
	subscribeToSkills();
	subscribeToBoss();
	subscribeToShop();
}

bool GuildController::needsAttention() const
{
	// Local fields are checked first; the red packets are counted only if none of these reasons
	// applies.
	if(guild_data.boss_info.game_status == BOSS_CALLED || apply_num > 0 || welfare_flag)
		return true;
	return the<RedPacketController>().get_available_redpacket_num() > 0;
}

// ---------------------------------------------------------------- founding and joining

void GuildController::create_guild(const std::string &name)
{
	the<GameSocket>().sendUnlessRepeated(CreateGuild{name});
}
void GuildController::cancel_apply_join_guild(ObjId guildId)
{
	the<GameSocket>().sendUnlessRepeated(WithdrawGuildApplication{guildId});
}
void GuildController::search_union(const std::string &name)
{
	send(FindGuilds{name});
}
void GuildController::query_guild_list(int page)
{
	// The message holds 16 bits, so a page above 32767 would not arrive as the same number.
	send(RequestGuildList{int16_t(page)});
}

void GuildController::apply_join_guild(ObjId guildId)
{
	// union_list holds a single page, so applications to guilds on other pages aren't counted.
	// With 9 entries in the state APPLIED the request goes out; with 10 the player gets the
	// message instead.
	const auto openApplications =
		std::ranges::count(union_list, APPLIED, [](auto &entry) { return entry.second.apply_state; });
	if(openApplications >= MAX_APPLICATIONS)
		return showMsg(text("union.apply_max_num"));
	the<GameSocket>().sendUnlessRepeated(SendGuildApplication{guildId});
}

void GuildController::subscribeToGuilds()
{
	auto &socket = the<GameSocket>();

	socket.on<GuildCreated>([this](const GuildCreated &reply) {
		if(!reportResult(reply))
			return;
		// The id is stored before UnionUI opens, so the screen already finds the new guild's id in
		// the record.
		guild_data.guild_id = reply.guild_id;
		UnionCreateUI::closeDlg();
		UnionListUI::closeDlg();
		UnionUI::showDlg();
	});

	socket.on<GuildApplicationSent>([this](const GuildApplicationSent &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("union.apply_success", reply.guild_name));
		// The entry changes to APPLIED only here, after the server has accepted the application,
		// which also makes it count towards the limit in apply_join_guild().
		setApplyState(reply.guild_id, APPLIED);
	});

	socket.on<GuildApplicationWithdrawn>([this](const GuildApplicationWithdrawn &reply) {
		if(reportResult(reply))
			setApplyState(reply.guild_id, MAY_APPLY);
	});

	socket.on<GuildsFound>([](const GuildsFound &reply) {
		// Search results go straight to the screen and don't touch union_list or the page numbers.
		// If the screen isn't built, they are dropped.
		if(UnionListUI *screen = UnionListUI::getBuiltInstance())
			screen->onSearchUnion(reply.guild_infos);
	});

	// A page of the list of guilds
	socket.on<GuildList>([this](const GuildList &reply) {
		cur_page = reply.page;
		total_page = reply.total_page;
		// Entries are keyed by rank, and another page has other ranks. Without clearing, the old
		// page's guilds would stay in the map beside the new ones.
		union_list.clear();
		for(auto &guild : reply.guild_infos)
			union_list[guild.rank] = guild;
	});

	socket.on<GuildApplications>(
		[this](const GuildApplications &reply) { guild_data.apply_list = reply.guild_apply_items; });

	socket.on<GuildApplicationCount>([this](const GuildApplicationCount &reply) {
		apply_num = reply.num;
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});

	socket.on<GuildApplicationAccepted>([this](const GuildApplicationAccepted &reply) {
		// Comes before the check of the result, because a refusal answers the request too. If it
		// were skipped then, the application would stay pending and further taps on it would be
		// ignored.
		pendingAnswers.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		onApplicationAnswered(reply.apply_id);
		query_members();
		query_basic_info(); // the new member adds to the guild's power
	});

	socket.on<GuildApplicationDeclined>([this](const GuildApplicationDeclined &reply) {
		// As with an accepted application, the wait ends whatever the result is.
		pendingAnswers.takeAnsweredRequest();
		if(reportResult(reply))
			onApplicationAnswered(reply.apply_id);
	});

	socket.on<GuildAdmissionSet>([](const GuildAdmissionSet &reply) {
		if(reportResult(reply))
			showMsg(text("union.union_setting"));
	});
}

void GuildController::setApplyState(ObjId guildId, uint8_t state)
{
	// The map is keyed by rank, so the guild has to be searched by its id. If the player has
	// turned to a page without this guild, no entry changes, but the screen is still told.
	for(auto &[rank, entry] : union_list)
		if(entry.guild_id == guildId)
			entry.apply_state = state;
	if(UnionListUI *screen = UnionListUI::getBuiltInstance())
		screen->refreshOnApplyStateChange(guildId, state);
}

// ---------------------------------------------------------------- the guild's data and its members

void GuildController::query_basic_info()
{
	send(RequestGuildState{});
}
void GuildController::query_members()
{
	send(RequestGuildMembers{});
}
void GuildController::query_apply_join_list()
{
	send(RequestGuildApplications{});
}
void GuildController::query_apply_num()
{
	send(RequestGuildApplicationCount{});
}
void GuildController::approve_join_guild(ObjId applicationId)
{
	// Approving and rejecting share pendingAnswers. A tap on reject while the approval of the same
	// application awaits its reply sends nothing, so the server doesn't get two contrary answers.
	if(pendingAnswers.addUnlessRepeated(applicationId))
		send(AcceptGuildApplication{applicationId});
}
void GuildController::reject_join_guild(ObjId applicationId)
{
	if(pendingAnswers.addUnlessRepeated(applicationId))
		send(DeclineGuildApplication{applicationId});
}
void GuildController::set_union(int applyType)
{
	send(SetGuildAdmission{uint8_t(applyType)});
}
void GuildController::impeach_chief()
{
	the<GameSocket>().sendUnlessRepeated(ImpeachGuildChief{});
}
void GuildController::quit_guild()
{
	send(LeaveGuild{});
}
void GuildController::dismiss_guild()
{
	send(DisbandGuild{});
}
void GuildController::send_union_mail(const std::string &title, const std::string &content)
{
	send(SendGuildMail{title, content});
}

void GuildController::kickout_guild(ObjId memberId)
{
	if(!refuseForSelf(memberId))
		send(KickGuildMember{memberId});
}

void GuildController::set_position(ObjId memberId, int position)
{
	if(!refuseForSelf(memberId))
		the<GameSocket>().sendUnlessRepeated(AppointGuildMember{memberId, uint8_t(position)});
}

void GuildController::transfer_chief(ObjId memberId)
{
	if(!refuseForSelf(memberId))
		send(AppointGuildChief{memberId});
}

void GuildController::modify_bulletin(const std::string &content)
{
	// Kept aside rather than written to the record, because the server may still refuse the text.
	pending_bulletin = content;
	send(SetGuildBulletin{content});
}

void GuildController::subscribeToMembers()
{
	auto &socket = the<GameSocket>();

	socket.on<GuildState>([this](const GuildState &reply) {
		// The cast limits the assignment to the GuildState part of the record. The members,
		// applications, skills and boss data, which arrive in other messages, are kept. A refusal
		// leaves the whole record as it was.
		if(reply.ret == 0)
			static_cast<GuildState &>(guild_data) = reply;
		else
			the<Screens>().onRequestRefused(reply.command.number);
	});

	socket.on<GuildMembers>([this](const GuildMembers &reply) {
		guild_data.member_list = reply.guild_members;
		// Keeps the number consistent with the list just received, without waiting for the next
		// GuildState.
		guild_data.num_current = int16_t(reply.guild_members.size()); // members may have joined since the last record
	});

	socket.on<GuildMemberKicked>([this](const GuildMemberKicked &reply) {
		if(!reportResult(reply))
			return;
		// The name must be read before the member is erased below, since the pointer refers to an
		// element of member_list. A member who isn't in the list gives a message without a name.
		const auto *formerMember = findMember(reply.member_id);
		showMsg((formerMember ? formerMember->name : "") + text("union.union_kick_suc"));
		std::erase_if(guild_data.member_list, [&](auto &member) { return member.id == reply.member_id; });
		the<Event>().Trigger(ON_GUILD_MEMBERS_CHANGED);
		query_basic_info(); // updates the number of members; a chief without other members may dissolve the guild
	});

	socket.on<GuildLeft>([this](const GuildLeft &reply) {
		if(reportResult(reply))
			onGuildLeft("union.exit_union_suc");
	});

	socket.on<GuildDisbanded>([this](const GuildDisbanded &reply) {
		if(reportResult(reply))
			onGuildLeft("union.dismiss_union_suc");
	});

	socket.on<GuildMemberAppointed>([this](const GuildMemberAppointed &reply) {
		if(!reportResult(reply))
			return;
		if(auto *appointedMember = findMember(reply.member_id))
			appointedMember->position = reply.position;

		// The dialog may be closed by now, or the player may have opened it for someone else while
		// the request was under way.
		const auto *screen = UnionAppointo::getInstance();
		if(screen && screen->getMemberId() == reply.member_id)
			UnionAppointo::closeDlg(); // a dialog that already shows another member stays open
		the<Event>().Trigger(ON_GUILD_MEMBERS_CHANGED);
		showMsg(text("union.appoint_suc"));
	});

	socket.on<GuildChiefAppointed>([this](const GuildChiefAppointed &reply) {
		if(!reportResult(reply))
			return;
		// The reply names only the new chief, so the player's own post is lowered here. Otherwise
		// the list would show two chiefs until the members are queried again.
		if(auto *self = findMember(the<RoleController>().getRoleID()))
			self->position = FORMER_CHIEF_POST;
		auto *newChief = findMember(reply.member_id);
		if(newChief) {
			newChief->position = GUILD_POSITION::CHIEF;
			// The name has to change together with the post: isPlayerChief() compares chief_name,
			// while checkCanTanhe() searches for the post.
			guild_data.chief_name = newChief->name;
		}

		the<Event>().Trigger(ON_GUILD_MEMBERS_CHANGED);
		showMsg(text("union.appoint_to_mem") + (newChief ? newChief->name : ""));
	});

	socket.on<GuildBulletinSet>([this](const GuildBulletinSet &reply) {
		if(!reportResult(reply))
			return;
		// Reached only on success, so a refused text leaves the old bulletin in place.
		guild_data.inner_bulletin = pending_bulletin;
		the<Event>().Trigger(ON_GUILD_CHANGED);
		showMsg(text("union.notice_modify_suc"));
	});

	socket.on<GuildChiefImpeached>([](const GuildChiefImpeached &reply) {
		if(reportResult(reply))
			showMsg(text("union.impeach_suc"));
	});

	socket.on<GuildMailSent>([](const GuildMailSent &reply) {
		if(reportResult(reply))
			showMsg(text("union.send_mail_suc"));
	});
}

// Shared by approval and rejection: either way the application is settled and leaves the list. If
// it is no longer there, nothing is erased, but the events are still triggered.
void GuildController::onApplicationAnswered(ObjId applicationId)
{
	std::erase_if(guild_data.apply_list, [&](auto &application) { return application.apply_id == applicationId; });
	the<Event>().Trigger(ON_GUILD_CHANGED);
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

// Keeps the old guild's record until the player joins another guild, whose record replaces it.
void GuildController::onGuildLeft(const char *messageKey)
{
	the<RoleController>().out_guild();
	closeGuildScreens();
	showMsg(text(messageKey));
}

void GuildController::closeGuildScreens()
{
	// All screens that only members can use. Screens that are missing here would stay open.
	constexpr const char *SCREENS =
		"UnionUI UnionApplyList UnionSettingUI UnionAppointo UnionMailUI UnionDonateUI UnionGfUI UnionTechUI "
		"UnionTechUpgradeUI UnionTechDescUI UnionTechAbout UnionWelfareUI GuildBossUI UnionCallSetting "
		"GuildRedPacketUI GuildRedPacketSendUI GuildRedPacketAboutUI GuildRedPacketListUI GuildRedPacketDetailUI";
	// The names are separated by single spaces, so each piece of the literal except the last has
	// to end with one. Without it, two names would merge into one that matches no screen. Screens
	// that aren't found are skipped.
	for(auto &name : split(SCREENS, " ")) {
		if(DialogUI *screen = the<Screens>().findScreen(name))
			screen->hideDlg();
	}
}

// Returns a pointer into member_list, or null if the id is unknown. The pointer must not be kept:
// a new GuildMembers reply or a removed member invalidates it.
DATA_GUILD_MEMBER *GuildController::findMember(ObjId id)
{
	const auto it = std::ranges::find(guild_data.member_list, id, &DATA_GUILD_MEMBER::id);
	return it == guild_data.member_list.end() ? nullptr : &*it;
}

const DATA_GUILD_MEMBER *GuildController::getPlayerCur() const
{
	// Reuses the search of the non-const findMember(). The result becomes const again on return,
	// so callers can't change the record through it.
	return const_cast<GuildController *>(this)->findMember(the<RoleController>().getRoleID());
}

int GuildController::getOwnPost() const
{
	const auto *self = getPlayerCur();
	return self ? self->position : 0;
}

bool GuildController::isPlayerChief() const
{
	return guild_data.chief_name == the<RoleController>().get_name();
}

bool GuildController::checkCanTanhe() const
{
	constexpr int WEEK = 7 * ONE_DAY_SECONDS;
	const auto &members = guild_data.member_list;
	// Finds the chief by post. last_login_time is compared as the seconds passed since the login,
	// not as a date, so exactly seven days are not yet enough. Without a chief in the list the
	// answer is false.
	const auto chief = std::ranges::find(members, GUILD_POSITION::CHIEF, &DATA_GUILD_MEMBER::position);
	return chief != members.end() && chief->last_login_time > WEEK;
}

int GuildController::getPlayerDonateRank() const
{
	// The rank is one more than the number of members with strictly higher donations, so equal
	// donations share a rank. With totals of 500, 300, 300 and 100, the ranks are 1, 2, 2 and 4. A
	// player who isn't in the list gets the size of the list, which is 0 while the list is empty.
	const auto &members = guild_data.member_list;
	const auto *self = getPlayerCur();
	if(!self)
		return members.size();
	return 1 + std::ranges::count_if(members, [&](auto &member) { return member.total_donate > self->total_donate; });
}

GuildController &guild()
{
	return the<GuildController>();
}
