#include "features/guild/UnionUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "engine/Gauge.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/friend/PlayerTips.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/GuildLook.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionAppointo.h"
#include "features/mall/Offer.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "hud/NoticeEvents.h"
#include "ui/ActivityAboutUI.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr int METHODS_A_PAGE = 3, ROWS = 7;
constexpr int LIVE = 37; // an effect
constexpr float FIGURE_SCALE = 1.4f;
constexpr Rgb SELF{0x8F, 0xE0, 0x8A}, THERE{0xFF, 0xF3, 0xD2}, CLOSED{120, 120, 120};

GuildController &guild()
{
	return the<GuildController>();
}

std::string absence(int seconds)
{
	constexpr int MINUTE = 60, HOUR = 60 * MINUTE;
	if(seconds < HOUR)
		return std::to_string(seconds / MINUTE) + text("common.minute");
	if(seconds < ONE_DAY_SECONDS)
		return std::to_string(seconds / HOUR) + text("common.hour");
	return std::to_string(seconds / ONE_DAY_SECONDS) + text("common.day");
}

// ---------------------------------------------------------------- what members do together

RulesOptions wayToAssault()
{
	const bool open = the<GuildSavageAssaultController>().isOpen();
	return {.title = text("union.savage_assault"),
			.onMenuItem = [] { the<GuildSavageAssaultController>().enterSavageAssault(); },
			.menuItemTitle = text(open ? "common.enter" : "union.savage_assault_not_open"),
			.isEnabled = open};
}

constexpr struct PlayMethod {
	int id;
	const char *screen; // null for the rules of the assault
	bool (*live)(); // it goes on right now
} PLAY_METHODS[] = {
	{1, "UnionGfUI", nullptr},
	{2, "GuildBossUI", nullptr},
	{3, "GuildBattleEntry", [] { return the<Functions>().isLive(FunctionIDS::GuildBattle); }},
	{4, nullptr, [] { return the<GuildSavageAssaultController>().isOpen(); }},
};

const PlayMethod *methodOf(int id)
{
	const auto it = std::ranges::find(PLAY_METHODS, id, &PlayMethod::id);
	return it == std::end(PLAY_METHODS) ? nullptr : it;
}
}

std::vector<int> UnionUI::onPullData()
{
	guild().query_basic_info();
	guild().query_members();
	guild().query_guild_list(1);
	return awaits<SCMD40030, SCMD40031, SCMD40032>();
}

void UnionUI::initUI()
{
	MoneyScreen::initUI();
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2", "btnTab3"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
		 .views = nodes({"nodeXinxi", "nodeFuli", "nodeChengyuan"})});
	initMembers();
	initPlayMethods();
	constexpr std::pair<const char *, const char *> WAYS[] = {
		{"onAccept", "UnionApplyList"},		{"onUnionList", "UnionListUI"}, {"onEnterFuli", "UnionWelfareUI"},
		{"onEnterKeji", "UnionTechUI"},		{"onDonate", "UnionDonateUI"},	{"onBtnMail", "UnionMailUI"},
		{"onRedPacket", "GuildRedPacketUI"}};
	for(auto &[handler, screen] : WAYS)
		onButton(handler, [screen = screen] { the<Screens>().show(screen); });
	onButton("onEnterShangdian", [] { the<Screens>().show("MallUI", {.number = MallType::TypeUnionMall}); });
	onButton("onLevel", [] { guild().upgrade_guild(); });
	onButton("onTanhe", [] { guild().impeach_chief(); });
	editBulletin();
	keep(the<Event>().Register(ON_GUILD_CHANGED, [this] { showGuild(); }));
	keep(the<Event>().Register(ON_GUILD_MEMBERS_CHANGED, [this] { refresh(); }));
	keep(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { showMarks(); }));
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
	write("ttfUnionName", its.guild_name);
	write("ttfMainName", its.chief_name);
	write("ttfMainNum", fill("%d/%d", {its.num_current, its.num_limit}));
	write("ttfMainHaveMoney", std::to_string(its.wealth));
	write("ttfMainPower", std::to_string(its.power));
	write("ttfMainNotice", its.inner_bulletin);
	write("ttfUnionLevel", levelText(its.guild_lv));
	write("ttfMainRank", std::to_string(its.guild_rank));
	if(const auto *row = the<GuildCfg>().getByLevel(its.guild_lv)) {
		write("ttfMainNeedMoney", std::to_string(row->upgrade_wealth));
		node<Gauge>("gaugeWealth").setPercent(row->upgrade_wealth > 0 ? 100.0f * its.wealth / row->upgrade_wealth : 0);
	}
	playMethods->refresh(); // some open by its level
	showMarks();
	const int post = guild().ownPost();
	if(!post) // nobody knows yet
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
	showWhatIsLive();
}

// What he writes takes the place of the whole text once he leaves the line.
void UnionUI::editBulletin()
{
	auto &box = node<EditBox>("edtNotice");
	box.on = [&box](EditBox::Event event) {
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

// ---------------------------------------------------------------- what members do together

void UnionUI::initPlayMethods()
{
	playMethods =
		&List<GuildPlayMethodRow>::in(node("nodePlayMethod"), {.repeat_x = METHODS_A_PAGE, .align_page = true});
	playMethods->renderItemHandler = [this](ListItem &cell, const GuildPlayMethodRow &row) {
		renderPlayMethod(cell, row);
	};
	std::vector<GuildPlayMethodRow> rows;
	for(auto &[id, row] : the<GuildCfg>().getPlayMethods())
		rows.push_back(row);
	playMethods->set_data(rows);
	onButton("onNextChapter", [this] {
		if(playMethods->get_cur_page() >= playMethods->get_total_page())
			return showFailMsg(text("common.the_last_page"));
		playMethods->next_page();
	});
	onButton("onPreChapter", [this] {
		if(playMethods->get_cur_page() <= 1)
			return showFailMsg(text("common.the_first_page"));
		playMethods->prev_page();
	});
}

void UnionUI::renderPlayMethod(ListItem &cell, const GuildPlayMethodRow &row)
{
	const auto *method = methodOf(row.id);
	Layout &form = cell.load("ui/union/guildPlayMethodItem", {{"onMenuItemClick", [this, method](int, Node &) {
																   if(method && method->screen)
																	   the<Screens>().show(method->screen);
																   else if(method)
																	   showAssaultRules();
															   }}});
	const bool open = guild().getPlayerUnionInfo().guild_lv >= row.open_lv;
	auto &picture = form.node<Sprite>("sprBg");
	picture.setFrame(fill("ui/lianmeng_%s.jpg", {row.bg_img}));
	picture.setScale(picture.parent()->size().width / picture.size().width);
	picture.setColor(open ? Color::WHITE : CLOSED);
	form.node<Label>("labelTitle").setText(row.name);
	form.node<MenuItem>("menuItem").setEnabled(open);
	form.node<Label>("labelOpenLv").setText(open ? "" : text("union.play_method_open_lv", row.open_lv));
	if(live.contains(row.id)) {
		auto glow = SceneEffect::create(LIVE, {.removes = false});
		glow->setScale(0.92f, 1.28f);
		form.node("nodeGlow").add(glow);
		form.node<Sprite>("sprSign").setFrame("guild_sign_on.png");
	}
}

// What goes on right now glows; when it begins, its page is turned to.
void UnionUI::showWhatIsLive()
{
	const auto before = live;
	for(auto &row : playMethods->get_data()) {
		const auto *method = methodOf(row.id);
		if(!method || !method->live || !method->live())
			live.erase(row.id);
		else if(live.insert(row.id).second)
			playMethods->set_page((row.id + METHODS_A_PAGE - 1) / METHODS_A_PAGE);
	}
	if(live != before) // else a card stays as it is: the player may be pressing it
		playMethods->refresh();
	if(const auto rules = assaultRules.lock(); rules && rules.get() == ActivityAboutUI::standing())
		ActivityAboutUI::standing()->update(text("about_savage_assault"), wayToAssault());
}

void UnionUI::showAssaultRules()
{
	ActivityAboutUI::showDlg(text("about_savage_assault"), wayToAssault());
	if(auto *rules = ActivityAboutUI::getInstance())
		assaultRules = rules->weak_from_this();
}

// ---------------------------------------------------------------- members

void UnionUI::initMembers()
{
	members = &List<DATA_GUILD_MEMBER>::in(node("nodeUnionMemBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	members->renderItemHandler = [this](ListItem &cell, const DATA_GUILD_MEMBER &member) {
		renderMember(cell, member);
	};
	members->clickItemHandler = [this](const DATA_GUILD_MEMBER &member, ListTap) { choose(member); };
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

// Everything that the player's post lets him do with this one; with himself whatever he may do at all.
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

// He stands there himself when somebody knows how he looks; else the tally of his post hangs in his place.
void UnionUI::showFigure(const DATA_GUILD_MEMBER &member)
{
	Node &place = node("nodeFigure");
	place.removeAll();
	PlayerCard card = cardOf(member);
	complete(card);
	if(!card.career) {
		place.add(makeTally(member.position));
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

// A chief only goes with his guild, and that only once he is alone.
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
