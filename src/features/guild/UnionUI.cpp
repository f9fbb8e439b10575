/*
 * Shows the player's guild on three tabs and passes the player's actions to the guild controller.
 * The controller's guild record is the shared state: buttons send requests, and events about
 * changes redraw the guild, its members or just the notice marks from that record. The player's
 * post decides which actions are visible, so a change of post requests the data again. Actions on
 * a member use the selection, which returns to the first row whenever the list is redrawn.
 */
#include "features/guild/UnionUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/EditBox.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/friend/PlayerTips.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/GuildLook.h"
#include "features/guild/GuildPlayMethods.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionAppointo.h"
#include "features/mall/Offer.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr int MEMBERS_PER_PAGE = 7;
constexpr float FIGURE_SCALE = 1.4f, POST_PLATE_Y = 210;
constexpr float NAME_HEIGHT = 248, NAME_SIZE = 64; // the guild's name on its banner
constexpr Rgb SELF_COLOR{0x8F, 0xE0, 0x8A}, ONLINE_COLOR{0xFF, 0xF3, 0xD2};

// Rounds down to whole units: 3599 seconds give 59 minutes, 3600 give 1 hour, and less than 60
// give 0 minutes.
std::string formatAbsence(int seconds)
{
	constexpr int MINUTE = 60, HOUR = 60 * MINUTE;
	if(seconds < HOUR)
		return std::to_string(seconds / MINUTE) + text("common.minute");
	if(seconds < ONE_DAY_SECONDS)
		return std::to_string(seconds / HOUR) + text("common.hour");
	return std::to_string(seconds / ONE_DAY_SECONDS) + text("common.day");
}

Rgb chooseMemberColor(bool isSelf, bool isOnline)
{
	if(isSelf)
		return SELF_COLOR;
	return isOnline ? ONLINE_COLOR : PLAYER_AWAY;
}
}

// The constructor and destructor are defined here because the header only declares
// GuildPlayMethods, and a unique_ptr needs the complete type to delete its object.
UnionUI::UnionUI() = default;
UnionUI::~UnionUI() = default;

std::vector<int> UnionUI::onPullData()
{
	guild().query_basic_info();
	guild().query_members();
	guild().query_guild_list(1);
	return replyCommandNumbers<GuildList, GuildState, GuildMembers>();
}

void UnionUI::initUI()
{
	// This override replaces the base class's version, so the base set-up has to be called
	// explicitly.
	MoneyScreen::initUI();
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2", "btnTab3"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
		 .views = nodes({"nodeXinxi", "nodeFuli", "nodeChengyuan"})});
	initMemberList();

	// Has to exist before showGuild or showNoticeMarks runs, as both use it without a null check.
	playMethods = std::make_unique<GuildPlayMethods>(node("nodePlayMethod"));
	onButton("onNextChapter", [this] { playMethods->showNextPage(); });
	onButton("onPreChapter", [this] { playMethods->showPreviousPage(); });

	constexpr std::pair<const char *, const char *> SCREEN_BUTTONS[] = {
		{"onAccept", "UnionApplyList"},		{"onUnionList", "UnionListUI"}, {"onEnterFuli", "UnionWelfareUI"},
		{"onEnterKeji", "UnionTechUI"},		{"onDonate", "UnionDonateUI"},	{"onBtnMail", "UnionMailUI"},
		{"onRedPacket", "GuildRedPacketUI"}};
	// The handler copies the pointer to the name. The name is a string literal, so it stays valid
	// after the array is gone.
	for(auto &[handler, screen] : SCREEN_BUTTONS)
		onButton(handler, [screen = screen] { the<Screens>().show(screen); });
	onButton("onEnterShangdian", [] { the<Screens>().show("MallUI", {.number = MallType::TypeUnionMall}); });

	onButton("onLevel", [] { guild().upgrade_guild(); });
	// After an upgrade, a late second tap would pay for the next level.
	keepSubscription(the<GameSocket>().subscribeTo<GuildUpgraded>([this](auto &) { ignoreImpatientTap(*dialog()); }));
	onButton("onTanhe", [] { guild().impeach_chief(); });
	initBulletinField();

	// A change of the guild alone doesn't touch the list of members, so the page and the selection
	// survive it. Only a change of the members runs the full refresh, which resets both.
	keepSubscription(the<Event>().Register(ON_GUILD_CHANGED, [this] { showGuild(); }));
	keepSubscription(the<Event>().Register(ON_GUILD_MEMBERS_CHANGED, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { showNoticeMarks(); }));
	reloadWhenPostChanges();
}

// Reloads the guild when the player gets another post or the guild is renamed.
void UnionUI::reloadWhenPostChanges()
{
	const auto getPostAndName = [] {
		const GuildRecord &record = guild().getPlayerUnionInfo();
		return std::pair(record.guild_pos, record.guild_name);
	};
	// This event also comes for changes that don't matter here, so the handler remembers the last
	// post and name between calls, which is why it is mutable. If the post changes from 3 to 2,
	// the first event reloads the guild, and the next one with 2 does nothing.
	keepSubscription(
		the<Event>().Register(ON_ROLE_ATTR_UPDATED, [getPostAndName, lastPostAndName = getPostAndName()]() mutable {
			const auto postAndName = getPostAndName();
			if(postAndName == lastPostAndName)
				return;
			// Stored before the requests are sent, so that another event with the same values
			// doesn't send them again while the replies are on their way.
			lastPostAndName = postAndName;
			guild().query_basic_info();
			guild().query_members();
		}));
}

void UnionUI::refresh()
{
	showGuild();
	showMembers();
}

// ---------------------------------------------------------------- the guild

void UnionUI::showGuild()
{
	const GuildRecord &record = guild().getPlayerUnionInfo();
	const auto setText = [this](const char *label, const std::string &value) { node<Label>(label).setText(value); };
	writeNameVertically(node<Label>("ttfUnionName"), record.guild_name, NAME_HEIGHT, NAME_SIZE);
	setText("ttfMainName", record.chief_name);
	setText("ttfMainNum", fillPlaceholders("%d/%d", {record.num_current, record.num_limit}));
	setText("ttfMainHaveMoney", std::to_string(record.wealth));
	setText("ttfMainPower", std::to_string(record.power));

	auto &bulletin = node<Label>("ttfMainNotice");
	if(bulletin.text() != record.inner_bulletin) // an unchanged text keeps its scroll position
		showTextFromTop(node<ScrollView>("scrollNotice"), bulletin, record.inner_bulletin);

	setText("ttfUnionLevel", levelText(record.guild_lv));
	setText("ttfMainRank", std::to_string(record.guild_rank));
	// Without a config row for this level, the price and the gauge keep what they showed before.
	if(const auto *row = the<GuildCfg>().getByLevel(record.guild_lv)) {
		const int price = row->upgrade_wealth;
		setText("ttfMainNeedMoney", std::to_string(price));
		// Multiplying by a float first avoids an integer division: a wealth of 250 and a price of
		// 1000 give 25. A price of 0 gives an empty gauge instead of a division by zero. The value
		// isn't limited here, so a wealth above the price gives more than 100.
		node<Gauge>("gaugeWealth").setPercent(price > 0 ? 100.0f * record.wealth / price : 0);
	}

	playMethods->refresh(); // the guild's level may have unlocked more activities
	showNoticeMarks();
	showPermittedActions();
}

void UnionUI::showPermittedActions()
{
	const int post = guild().getOwnPost();
	if(!post) // the list of members hasn't arrived yet
		return;

	for(const char *name : {"nodeNoticeBg", "sprModify"})
		node(name).setVisible(isGuildActionAllowed(post, GuildAction::editBulletin));
	// The chief can't impeach himself, so this button is for the other posts, and only while the
	// controller permits it.
	node("btnTanhe").setVisible(post != GUILD_POSITION::CHIEF && guild().checkCanTanhe());
	node("btnLevel").setVisible(isGuildActionAllowed(post, GuildAction::upgradeGuild));
	node("btnAccept").setVisible(isGuildActionAllowed(post, GuildAction::approve));
}

// Has its own event besides the call from showGuild, so the marks can change without a redraw of
// the guild.
void UnionUI::showNoticeMarks()
{
	for(const char *name : {"sprNoteGuildWelfare", "sprNoteGuildWelfare2"})
		node(name).setVisible(guild().getCanTakeGuildWelfare());
	node("sprRedPacket").setVisible(the<RedPacketController>().get_available_redpacket_num() > 0);

	// While the post is still unknown (0), the mark for applications stays as it is. The other
	// marks don't depend on the post.
	if(const int post = guild().getOwnPost()) {
		const bool mayApprove = isGuildActionAllowed(post, GuildAction::approve);
		node("sprPizhun").setVisible(mayApprove && guild().getApplyNum() > 0);
	}
	playMethods->updateOpenActivities();
}

// The typed text replaces the whole bulletin as soon as the player leaves the field.
void UnionUI::initBulletinField()
{
	auto &box = node<EditBox>("edtNotice");
	// The box owns this handler, so the reference to the box is valid whenever the handler runs.
	box.onEvent = [&box](EditBox::Event event) {
		const std::string &bulletin = guild().getPlayerUnionInfo().inner_bulletin;
		// The field is empty outside of editing, because a separate label shows the bulletin.
		// Editing therefore has to start with the current text, or the player would have to type
		// all of it again.
		if(event == EditBox::Event::began)
			box.setText(bulletin);
		if(event != EditBox::Event::ended)
			return;

		// The text has to be copied before the field is emptied on the next line.
		const std::string typedText = box.text();
		box.setText("");
		// An unchanged text sends no request. Deleting the whole text counts as a change and is
		// sent too.
		if(typedText != bulletin)
			guild().modify_bulletin(typedText);
	};
}

// ---------------------------------------------------------------- members

void UnionUI::initMemberList()
{
	members = &List<DATA_GUILD_MEMBER>::createIn(node("nodeUnionMemBg"),
												 {.repeat_y = MEMBERS_PER_PAGE, .direction = DIRECTION_VERTICAL});
	members->renderItemHandler = [this](ListItem &cell, const DATA_GUILD_MEMBER &member) {
		renderMember(cell, member);
	};
	// Selections made by code are silent. Taps on the button inside a row are passed on as the
	// player's, so they make the sound.
	members->clickItemHandler = [this](const DATA_GUILD_MEMBER &member, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectMember(member);
	};

	onButton("onBtnZhuanrang", [this] { askToTransferChief(); });
	onButton("onBtnRenming", [this] { openPostDialog(); });
	onButton("onBtnKickOut", [this] { askToKickOut(); });
	onButton("onBtnQuit", [this] { askToQuit(); });
}

void UnionUI::showMembers()
{
	node<Label>("ttfQuitOrDismiss").setText(text(guild().isPlayerChief() ? "union.state_dismiss" : "union.state_quit"));

	// This is a copy, so sorting doesn't change the order in the controller's record.
	auto rows = guild().getPlayerUnionInfo().member_list;
	// Lower position values come first. Members with the same post keep their order from the
	// record.
	std::ranges::stable_sort(rows, {}, &DATA_GUILD_MEMBER::position);
	// Clearing the selection first matters when the list is empty: no row gets selected then, and
	// the actions must not apply to a member from the old list.
	selectedMember = {};
	node("nodeChosen").setVisible(!rows.empty());
	// The new data has to be set before the page and the click, which refer to its rows. Clicking
	// the first row fills the selection through selectMember.
	members->set_data(std::move(rows));
	members->set_page(1);
	members->click_item(1);
}

void UnionUI::renderMember(ListItem &cell, const DATA_GUILD_MEMBER &member)
{
	const bool isSelf = member.id == the<RoleController>().getRoleID();
	// Despite its name, the field holds the seconds since the member was last online, and 0 means
	// online now.
	const bool isOnline = member.last_login_time == 0;
	// The member is copied because the handler runs after this call has ended.
	const auto onMemberTapped = [&cell, member, isSelf](int, Node &) {
		constexpr bool BY_CODE = false;
		cell.onClick(BY_CODE); // the button covers a part of the row, so it passes the tap on
		if(!isSelf)
			showFriendActions(toPlayerCard(member));
	};
	Layout &form = cell.load("ui/union/unionMemberItem", {{"onMemList", onMemberTapped}});

	const std::pair<const char *, std::string> texts[] = {
		{"ttfName", member.name},
		{"ttfLevel", std::to_string(member.lv)},
		{"ttfPower", std::to_string(member.power)},
		{"ttfDonate", std::to_string(member.total_donate)},
		{"ttfOnline",
		 isOnline ? text("union.already_online") : text("union.offline_time", formatAbsence(member.last_login_time))}};
	for(auto &[name, value] : texts) {
		auto &label = form.node<Label>(name);
		label.setText(value);
		label.setColor(chooseMemberColor(isSelf, isOnline));
	}
	showGuildPost(form, member.position);
}

// Shows the actions that the player's post allows for this member. For the player's own row, all actions are visible if
// the post may appoint members, otherwise none.
void UnionUI::selectMember(const DATA_GUILD_MEMBER &member)
{
	selectedMember = member;
	node<Label>("ttfChosen").setText(member.name);
	showMemberFigure(member);

	// The selection, name and figure are already updated at this point. Only the buttons have to
	// wait until the post is known.
	const int post = guild().getOwnPost();
	if(!post)
		return;
	constexpr std::pair<const char *, GuildAction> ACTION_BUTTONS[] = {{"nodeZhuanrang", GuildAction::transfer},
																	   {"nodeKickOut", GuildAction::kickOut},
																	   {"nodeAppointTo", GuildAction::appoint},
																	   {"nodeMail", GuildAction::writeMail}};
	const bool isSelf = member.id == the<RoleController>().getRoleID();
	for(auto &[name, action] : ACTION_BUTTONS) {
		// When the player's own row is selected, the handlers for transfer, appointment and
		// kicking out answer with a message from warnIfSelfSelected instead of acting.
		if(isSelf)
			node(name).setVisible(isGuildActionAllowed(post, GuildAction::appoint));
		else
			node(name).setVisible(isGuildActionAllowedOn(post, member.position, action));
	}
}

// Shows the member's figure if the career is known, otherwise a plate with the post.
void UnionUI::showMemberFigure(const DATA_GUILD_MEMBER &member)
{
	Node &parent = node("nodeFigure");
	// Removes the figure or plate of the member selected before, which would otherwise stay under
	// the new one.
	parent.removeChildren();
	PlayerCard card = toPlayerCard(member);
	fillMissingFields(card);
	// Checked only after fillMissingFields has had its chance to supply a career. The return below
	// also keeps the lookup by career from running without one.
	if(!card.career) {
		const auto plate = createPostNamePlate(member.position);
		plate->setY(POST_PLATE_Y);
		parent.add(plate);
		return;
	}

	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(card.career, card.gender).res_id);
	figure->setScale(FIGURE_SCALE);
	parent.add(figure);
}

// Returns false without a message when nobody is selected, so callers test selectedMember
// themselves before they use it.
bool UnionUI::warnIfSelfSelected(const char *messageKey) const
{
	if(!selectedMember || selectedMember->id != the<RoleController>().getRoleID())
		return false;
	showMsg(text(messageKey));
	return true;
}

void UnionUI::askToTransferChief()
{
	// The callback copies the id because a redraw of the list can change the selection while the
	// alert is open. The confirmed action thus applies to the member named in the alert.
	if(selectedMember && !warnIfSelfSelected("union.cannot_do_to_self1"))
		showAlert(AlertOKCancel{.content = text("union.zhuanrang_check", selectedMember->name),
								.okCallback = [id = selectedMember->id] { guild().transfer_chief(id); }});
}

void UnionUI::openPostDialog()
{
	if(selectedMember && !warnIfSelfSelected("union.cannot_do_to_self2"))
		UnionAppointo::showDlg(*selectedMember);
}

void UnionUI::askToKickOut()
{
	// Copies the id for the same reason as askToTransferChief.
	if(selectedMember && !warnIfSelfSelected("union.cannot_do_to_self3"))
		showAlert(AlertOKCancel{.content = text("union.kick_out_check", selectedMember->name),
								.okCallback = [id = selectedMember->id] { guild().kickout_guild(id); }});
}

// A chief can't leave the guild, but can dissolve it when no other members are left.
void UnionUI::askToQuit()
{
	// Whether the player is chief is fixed when the alert opens, so the action matches its text.
	// The number of members is read on confirmation, so those who left in the meantime no longer
	// count. It includes the chief: 2 shows the message, 1 dissolves the guild.
	const bool isChief = guild().isPlayerChief();
	const auto leaveOrDissolve = [isChief] {
		if(!isChief)
			guild().quit_guild();
		else if(guild().getPlayerUnionInfo().num_current > 1)
			showMsg(text("union.dismiss_check1"));
		else
			guild().dismiss_guild();
	};
	showAlert(AlertOKCancel{.content = text(isChief ? "union.dismiss_check2" : "union.quit_union_check"),
							.okCallback = leaveOrDissolve});
}
