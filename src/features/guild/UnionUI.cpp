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
#include "ui/widgets/Tab.h"

namespace {
constexpr int MEMBERS = 7;
constexpr float FIGURE_SCALE = 1.4f, TALLY_HANGS = 210;
constexpr float NAME_HEIGHT = 248, NAME_SIZE = 64; // the guild's name on its banner
constexpr Rgb SELF{0x8F, 0xE0, 0x8A}, THERE{0xFF, 0xF3, 0xD2};

std::string absence(int seconds)
{
	constexpr int MINUTE = 60, HOUR = 60 * MINUTE;
	if(seconds < HOUR)
		return std::to_string(seconds / MINUTE) + text("common.minute");
	if(seconds < ONE_DAY_SECONDS)
		return std::to_string(seconds / HOUR) + text("common.hour");
	return std::to_string(seconds / ONE_DAY_SECONDS) + text("common.day");
}
}

UnionUI::UnionUI() = default;
UnionUI::~UnionUI() = default;

std::vector<int> UnionUI::onPullData()
{
	guild().query_basic_info();
	guild().query_members();
	guild().query_guild_list(1);
	return replyCommands<SCMD40030, SCMD40031, SCMD40032>();
}

void UnionUI::initUI()
{
	MoneyScreen::initUI();
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2", "btnTab3"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
		 .views = nodes({"nodeXinxi", "nodeFuli", "nodeChengyuan"})});
	initMembers();
	playMethods = std::make_unique<GuildPlayMethods>(node("nodePlayMethod"));
	onButton("onNextChapter", [this] { playMethods->nextPage(); });
	onButton("onPreChapter", [this] { playMethods->prevPage(); });
	constexpr std::pair<const char *, const char *> WAYS[] = {
		{"onAccept", "UnionApplyList"},		{"onUnionList", "UnionListUI"}, {"onEnterFuli", "UnionWelfareUI"},
		{"onEnterKeji", "UnionTechUI"},		{"onDonate", "UnionDonateUI"},	{"onBtnMail", "UnionMailUI"},
		{"onRedPacket", "GuildRedPacketUI"}};
	for(auto &[handler, screen] : WAYS)
		onButton(handler, [screen = screen] { the<Screens>().show(screen); });
	onButton("onEnterShangdian", [] { the<Screens>().show("MallUI", {.number = MallType::TypeUnionMall}); });
	onButton("onLevel", [] { guild().upgrade_guild(); });
	// A late tap would pay for the next level.
	keepSubscription(the<GameSocket>().subscribeTo<SCMD40014>([this](auto &) { ignoreTapAfterReply(*dialog()); }));
	onButton("onTanhe", [] { guild().impeach_chief(); });
	editBulletin();
	keepSubscription(the<Event>().Register(ON_GUILD_CHANGED, [this] { showGuild(); }));
	keepSubscription(the<Event>().Register(ON_GUILD_MEMBERS_CHANGED, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { showMarks(); }));
	followOwnPlace();
}

// Reloads the guild when the player gets another post or the guild is renamed.
void UnionUI::followOwnPlace()
{
	const auto own = [] {
		const GuildRecord &its = guild().getPlayerUnionInfo();
		return std::pair(its.guild_pos, its.guild_name);
	};
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [own, was = own()]() mutable {
		const auto before = std::exchange(was, own());
		if(before == was)
			return;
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
	const GuildRecord &its = guild().getPlayerUnionInfo();
	const auto write = [this](const char *label, const std::string &words) { node<Label>(label).setText(words); };
	writeDown(node<Label>("ttfUnionName"), its.guild_name, NAME_HEIGHT, NAME_SIZE);
	write("ttfMainName", its.chief_name);
	write("ttfMainNum", fill("%d/%d", {its.num_current, its.num_limit}));
	write("ttfMainHaveMoney", std::to_string(its.wealth));
	write("ttfMainPower", std::to_string(its.power));
	// An unchanged text keeps its scroll position.
	if(auto &notice = node<Label>("ttfMainNotice"); notice.text() != its.inner_bulletin)
		showTextFromTop(node<ScrollView>("scrollNotice"), notice, its.inner_bulletin);
	write("ttfUnionLevel", levelText(its.guild_lv));
	write("ttfMainRank", std::to_string(its.guild_rank));
	if(const auto *row = the<GuildCfg>().getByLevel(its.guild_lv)) {
		write("ttfMainNeedMoney", std::to_string(row->upgrade_wealth));
		node<Gauge>("gaugeWealth").setPercent(row->upgrade_wealth > 0 ? 100.0f * its.wealth / row->upgrade_wealth : 0);
	}
	playMethods->refresh(); // the guild's level may have unlocked more activities
	showMarks();
	const int post = guild().ownPost();
	if(!post) // the list of members hasn't arrived yet
		return;
	for(const char *name : {"nodeNoticeBg", "sprModify"})
		node(name).setVisible(mayDo(post, GuildDeed::editBulletin));
	node("btnTanhe").setVisible(post != GUILD_POSITION::CHIEF && guild().checkCanTanhe());
	node("btnLevel").setVisible(mayDo(post, GuildDeed::upgradeGuild));
	node("btnAccept").setVisible(mayDo(post, GuildDeed::approve));
}

void UnionUI::showMarks()
{
	for(const char *name : {"sprNoteGuildWelfare", "sprNoteGuildWelfare2"})
		node(name).setVisible(guild().getCanTakeGuildWelfare());
	node("sprRedPacket").setVisible(the<RedPacketController>().get_available_redpacket_num() > 0);
	if(const int post = guild().ownPost())
		node("sprPizhun").setVisible(mayDo(post, GuildDeed::approve) && guild().getApplyNum() > 0);
	playMethods->showWhatIsLive();
}

// The typed text replaces the whole bulletin as soon as the player leaves the field.
void UnionUI::editBulletin()
{
	auto &box = node<EditBox>("edtNotice");
	box.onEvent = [&box](EditBox::Event event) {
		const std::string &now = guild().getPlayerUnionInfo().inner_bulletin;
		if(event == EditBox::Event::began)
			box.setText(now);
		if(event != EditBox::Event::ended)
			return;
		const std::string written = box.text();
		box.setText("");
		if(written != now)
			guild().modify_bulletin(written);
	};
}

// ---------------------------------------------------------------- members

void UnionUI::initMembers()
{
	members = &List<DATA_GUILD_MEMBER>::createIn(node("nodeUnionMemBg"),
												 {.repeat_y = MEMBERS, .direction = DIRECTION_VERTICAL});
	members->renderItemHandler = [this](ListItem &cell, const DATA_GUILD_MEMBER &member) {
		renderMember(cell, member);
	};
	members->clickItemHandler = [this](const DATA_GUILD_MEMBER &member, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		choose(member);
	};
	onButton("onBtnZhuanrang", [this] { handOver(); });
	onButton("onBtnRenming", [this] { appoint(); });
	onButton("onBtnKickOut", [this] { kickOut(); });
	onButton("onBtnQuit", [this] { quit(); });
}

void UnionUI::showMembers()
{
	node<Label>("ttfQuitOrDismiss").setText(text(guild().isNamedChief() ? "union.state_dismiss" : "union.state_quit"));
	auto all = guild().getPlayerUnionInfo().member_list;
	std::ranges::stable_sort(all, {}, &DATA_GUILD_MEMBER::position);
	chosen = {};
	node("nodeChosen").setVisible(!all.empty());
	members->set_data(std::move(all));
	members->set_page(1);
	members->click_item(1);
}

void UnionUI::renderMember(ListItem &cell, const DATA_GUILD_MEMBER &member)
{
	const bool self = member.id == the<RoleController>().getRoleID();
	Layout &form = cell.load("ui/union/unionMemberItem", {{"onMemList", [&cell, member, self](int, Node &) {
															   cell.onClick(false);
															   if(!self)
																   showFriendPopup(cardOf(member));
														   }}});
	const std::pair<const char *, std::string> texts[] = {
		{"ttfName", member.name},
		{"ttfLevel", std::to_string(member.lv)},
		{"ttfPower", std::to_string(member.power)},
		{"ttfDonate", std::to_string(member.total_donate)},
		{"ttfOnline", member.last_login_time == 0 ? text("union.already_online")
												  : text("union.offline_time", absence(member.last_login_time))}};
	for(auto &[name, words] : texts) {
		auto &label = form.node<Label>(name);
		label.setText(words);
		label.setColor(self ? SELF : member.last_login_time == 0 ? THERE : PLAYER_AWAY);
	}
	showPost(form, member.position);
}

// Shows the actions that the player's post allows for this member. If the player selects the own row, all actions are
// visible if the post may appoint members, otherwise none.
void UnionUI::choose(const DATA_GUILD_MEMBER &member)
{
	chosen = member;
	node<Label>("ttfChosen").setText(member.name);
	showFigure(member);
	const int post = guild().ownPost();
	const bool self = member.id == the<RoleController>().getRoleID();
	constexpr std::pair<const char *, GuildDeed> DEEDS[] = {{"nodeZhuanrang", GuildDeed::transfer},
															{"nodeKickOut", GuildDeed::kickOut},
															{"nodeAppointTo", GuildDeed::appoint},
															{"nodeMail", GuildDeed::writeMail}};
	if(post)
		for(auto &[name, deed] : DEEDS)
			node(name).setVisible(self ? mayDo(post, GuildDeed::appoint) : mayDoTo(post, member.position, deed));
}

// Shows the member's figure if the career is known, otherwise a plate with the post.
void UnionUI::showFigure(const DATA_GUILD_MEMBER &member)
{
	Node &place = node("nodeFigure");
	place.removeChildren();
	PlayerCard card = cardOf(member);
	fillMissingFields(card);
	if(!card.career) {
		const auto tally = makeTally(member.position);
		tally->setY(TALLY_HANGS);
		place.add(tally);
		return;
	}
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(card.career, card.gender).res_id);
	figure->setScale(FIGURE_SCALE);
	place.add(figure);
}

bool UnionUI::isSelf(const char *refusal) const
{
	if(!chosen || chosen->id != the<RoleController>().getRoleID())
		return false;
	showMsg(text(refusal));
	return true;
}

void UnionUI::handOver()
{
	if(chosen && !isSelf("union.cannot_do_to_self1"))
		showAlert(AlertOKCancel{.content = text("union.zhuanrang_check", chosen->name),
								.okCallback = [id = chosen->id] { guild().transfer_chief(id); }});
}

void UnionUI::appoint()
{
	if(chosen && !isSelf("union.cannot_do_to_self2"))
		UnionAppointo::showDlg(*chosen);
}

void UnionUI::kickOut()
{
	if(chosen && !isSelf("union.cannot_do_to_self3"))
		showAlert(AlertOKCancel{.content = text("union.kick_out_check", chosen->name),
								.okCallback = [id = chosen->id] { guild().kickout_guild(id); }});
}

// A chief can't leave the guild, but can dissolve it when no other members are left.
void UnionUI::quit()
{
	const bool chief = guild().isNamedChief();
	showAlert(AlertOKCancel{.content = text(chief ? "union.dismiss_check2" : "union.quit_union_check"),
							.okCallback = [chief] {
								if(!chief)
									guild().quit_guild();
								else if(guild().getPlayerUnionInfo().num_current > 1)
									showMsg(text("union.dismiss_check1"));
								else
									guild().dismiss_guild();
							}});
}
