#include "features/mars/MarsUI.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/duel/Matching.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/mars/MarsController.h"
#include "features/mars/MarsPhase.h"
#include "features/rank/RankRewardUI.h"
#include "features/role/RoleController.h"
#include "ui/ActivityAboutUI.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int POINT_ROWS = 6, RANK_ROWS = 5, FAME_ROWS = 10, TABS = MARS_PHASE::FINAL;
constexpr int PROMOTED = 32; // number of players who advance from the selection
constexpr const char *POWER = "common_zhandouli";
constexpr Rgb ABSENT{244, 128, 90};

MarsController &tournament()
{
	return the<MarsController>();
}

int phase()
{
	return tournament().getMarsInfo().phase;
}

std::string addTournamentPrefix(const char *key)
{
	return (MARS_PHASE::isCrossServer(phase()) ? "cs_" : "") + std::string(key);
}

template <class Told> PlayerCard makeCard(const Told &told)
{
	PlayerCard card;
	card.player_id = told.id;
	card.name = told.name;
	card.career = told.career;
	card.gender = told.gender;
	return card;
}

DATA_MARS_SELECTION_RANK_PLAYER getOwnStanding()
{
	const auto &role = the<RoleController>();
	const auto &selection = tournament().getMarsInfo().selection_info;
	return {.rank = selection.self_rank,
			.id = role.getRoleID(),
			.name = role.get_name(),
			.career = uint8_t(role.get_career()),
			.gender = uint8_t(role.get_gender()),
			.power = role.get_power(),
			.point = selection.self_point};
}

void showStanding(Layout &form, const DATA_MARS_SELECTION_RANK_PLAYER &who)
{
	showPlayerRank(form, who.rank);
	if(who.rank == 0)
		form.node("nodePlace").addNew<Label>(text("common.no_rank"), 15);
	if(Node *promoted = form.find("sprPromoted"))
		promoted->setVisible(who.rank >= 1 && who.rank <= PROMOTED);
	showPlayer(form, makeCard(who));
	form.node<Label>("ttfLevel").setText(std::to_string(who.point));
	form.node("nodeValue").add(createCentredDigitImages(POWER, who.power));
}

// Shows the player's own row, separate from the ranking above it.
void showOwnRow(Node &place, const char *row)
{
	place.removeChildren();
	const auto form = Layout::load(row);
	showStanding(*form, getOwnStanding());
	place.add(form->root());
}

void showMatchPlayer(Layout &form, const std::string &side, const DATA_MARS_PLAYER &who)
{
	const bool there = bool(who.id);
	const auto half =
		there ? createHalfPortrait(who.career, who.gender) : createHalfPortrait(Career::eSpear, GenderType::Male);
	half->setMirrored(side == "B");
	auto &name = form.node<Label>("ttfName" + side);
	name.setText(there ? who.name : text("mars.abstain"));
	if(there)
		form.node("nodePower" + side).add(createCentredDigitImages(POWER, who.power));
	else {
		half->setColor(IN_SHADOW);
		name.setColor(ABSENT);
	}
	form.node("nodeHalf" + side).add(half);
}

void renderPairing(ListItem &cell, const DATA_MARS_MATCH &match)
{
	Layout &form = cell.load("ui/marsVSListItem");
	form.node<Label>("ttfRace").setText(text("mars.race_num", cell.get_cell_id()));
	showMatchPlayer(form, "A", match.player_a);
	showMatchPlayer(form, "B", match.player_b);
	form.node("nodeRoundA").add(createCentredDigitImages("common_num_yellow_", match.round_a));
	form.node("nodeRoundB").add(createCentredDigitImages("common_num_yellow_", match.round_b));
}
}

void MarsUI::reShow()
{
	closeDlg();
	showDlg();
}

std::vector<int> MarsUI::onPullData()
{
	tournament().requestMarsInfo();
	return replyCommandNumbers<SCMD58001>();
}

void MarsUI::initUI()
{
	const auto opensPage = [this](const char *handler, const char *key) {
		onButton(handler, [key] { ActivityAboutUI::showDlg(text("about_" + addTournamentPrefix(key))); });
	};
	opensPage("onBtnAbout", "mars");
	opensPage("onBtnShowSchedule", "mars_schedule");
	onButton("onBtnRankReward", [this] { showRankRewards(); });
	onButton("onBtnHallOfFame", [] { MarsHallOfFameUI::showDlg(); });
	initSelectionPhase();
	initKnockoutRounds();
	keepSubscription(the<Event>().Register(ON_MARS_MATCHING_STATE_CHANGED, [this] { showMatchingState(); }));
}

void MarsUI::refresh()
{
	const int tab = MARS_PHASE::getPhaseTab(phase());
	node("nodeNone").setVisible(tab <= 0);
	node("nodeSelection").setVisible(tab == MARS_PHASE::SELECTION);
	node("nodeRounds").setVisible(tab > MARS_PHASE::SELECTION);
	const bool all = MARS_PHASE::isCrossServer(phase());
	node<Sprite>("sprTitleSelection")
		.setFrame(all ? "zhanshensai_huangzhehaixuansai.png" : "zhanshensai_haixuansai.png");
	node<Sprite>("sprTitleRounds").setFrame(all ? "zhanshensai_huangzhetaotaisai.png" : "zhanshensai_taotaisai.png");
	showTickets();
	if(tab == MARS_PHASE::SELECTION)
		showSelectionPhase();
	else if(tab > MARS_PHASE::SELECTION)
		showKnockoutRounds();
}

bool MarsUI::blocksInterruptions() const
{
	return tournament().matching_state() != MatchingStateType::init;
}

void MarsUI::destroy(bool)
{
	if(tournament().matching_state() == MatchingStateType::waiting)
		tournament().stop_matching();
}

// ---------------------------------------------------------------- the selection

void MarsUI::initSelectionPhase()
{
	using Standing = DATA_MARS_SELECTION_RANK_PLAYER;
	pointRanking =
		&List<Standing>::createIn(node("nodePoints"), {.repeat_y = POINT_ROWS, .direction = DIRECTION_VERTICAL});
	pointRanking->renderItemHandler = [](ListItem &cell, const Standing &who) {
		showStanding(cell.load("ui/marsPointsRankItem"), who);
	};
	node("nodeMyHalf").add(createHalfPortrait(the<RoleController>().get_career(), the<RoleController>().get_gender()));
	opponent = &node("nodeOpponentHalf").addNew<Matching>(node<Label>("ttfMatch"), "mars.");
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	onButton("onBtnMatch", [this] { toggleMatching(); });
	onButton("onBtnBuyTicket", [this] { askToBuyTicket(); });
}

void MarsUI::showSelectionPhase()
{
	const DATA_MARS_SELECTION_RANK_PLAYER me = getOwnStanding();
	pointRanking->set_data(tournament().getMarsInfo().selection_info.rank_players);
	pointRanking->refresh();
	showOwnRow(node("nodeMyPoints"), "ui/marsPointsRankItem");
	node<Label>("ttfMyName").setText(me.name);
	node<Label>("ttfMyPoint").setText(std::to_string(me.point));
	node("nodeMyPower").removeChildren();
	node("nodeMyPower").add(createCentredDigitImages(POWER, me.power));
	showMatchingState();
}

void MarsUI::showTickets()
{
	const auto &selection = tournament().getMarsInfo().selection_info;
	node<Label>("ttfTicket").setText(std::to_string(selection.remain_ticket));
	node<Label>("ttfFightTimes").setText(std::to_string(selection.remain_fight_times));
}

void MarsUI::showMatchingState()
{
	const DATA_MARS_DEFENDER &found = tournament().getDefenderInfo();
	const bool known = tournament().matching_state() == MatchingStateType::playing;
	opponent->show(tournament().matching_state(), found.career);
	node("sprFound").setVisible(known);
	node<Label>("ttfOpponentName").setText(known ? found.name : "???");
	node<Label>("ttfOpponentPoint").setText(known ? std::to_string(found.point) : "???");
	node<Label>("ttfOpponentPower").setText(known ? "" : "???");
	Node &power = node("nodeOpponentPower");
	power.removeChildren();
	if(known)
		power.add(createCentredDigitImages(POWER, found.power));
	ignoreTapAfterReply(node("btnMatch")); // a late second tap would undo the first
}

void MarsUI::toggleMatching()
{
	if(tournament().matching_state() == MatchingStateType::init)
		tournament().start_matching();
	else if(tournament().matching_state() == MatchingStateType::waiting)
		tournament().stop_matching();
}

void MarsUI::askToBuyTicket()
{
	showAlert(AlertOKCancel{
		.content = text("mars.buy_ticket_alert", tournament().getMarsInfo().selection_info.buy_ticket_gold),
		.okCallback = [] { tournament().buy_ticket(); }});
}

// ---------------------------------------------------------------- the knockout rounds

void MarsUI::initKnockoutRounds()
{
	using Standing = DATA_MARS_SELECTION_RANK_PLAYER;
	ranking = &List<Standing>::createIn(node("nodeRanking"), {.repeat_y = RANK_ROWS, .direction = DIRECTION_VERTICAL});
	ranking->renderItemHandler = [](ListItem &cell, const Standing &who) {
		showStanding(cell.load("ui/marsRankItem"), who);
	};
	pairings = &List<DATA_MARS_MATCH>::createIn(node("nodePairings"), {.enable_click = false, .align_page = true});
	hidePageArrows(*pairings);
	pairings->renderItemHandler = renderPairing;
	on("onTabClick", [this](int tab) { selectTab(tab); });
	on("onBtnNextPage", [this] { turnPairingsPage(1); });
	on("onBtnPrePage", [this] { turnPairingsPage(-1); });
	on("onBtnEnterKnockoutArena", [] { tournament().enterKnockoutArena(); });
}

void MarsUI::showKnockoutRounds()
{
	ranking->set_data(tournament().getMarsInfo().selection_info.rank_players);
	ranking->refresh();
	showOwnRow(node("nodeMyRank"), "ui/marsRankItem");
	const int now = MARS_PHASE::getPhaseTab(phase());
	for(int tab = 1; tab <= TABS; tab++)
		node<MenuItem>("btnTab" + std::to_string(tab)).setEnabled(tab <= now);
	selectTab(now);
}

void MarsUI::selectTab(int tab)
{
	using namespace MARS_PHASE;
	the<SoundManager>().playTabClickEffect();
	for(int i = 1; i <= getPhaseTab(phase()); i++)
		node<MenuItem>("btnTab" + std::to_string(i)).setSelected(i == tab);
	node("nodeStandings").setVisible(tab == SELECTION);
	node("nodeMatches").setVisible(tab != SELECTION);
	std::vector<DATA_MARS_MATCH> here;
	for(auto &match : tournament().getMarsInfo().promotion_matches)
		if(match.phase == tab + (isCrossServer(phase()) ? CS : 0))
			here.push_back(match);
	pairings->set_data(here);
	pairings->refresh();
	const ObjId me = the<RoleController>().getRoleID();
	const auto mine =
		std::ranges::find_if(here, [me](auto &it) { return it.player_a.id == me || it.player_b.id == me; });
	if(mine != here.end())
		pairings->set_page(mine - here.begin() + 1);
	const auto &arena = tournament().getMarsEnterKnockoutArenaInfo();
	node("btnEnter")
		.setVisible(tournament().getMarsPhaseInfo().icon_state == 1 && arena.phase == phase() && arena.match_id &&
					tab == getPhaseTab(arena.phase) && mine != here.end() && mine->state == 0);
}

void MarsUI::turnPairingsPage(int step)
{
	if(checkPageExists(pairings->get_cur_page(), step, pairings->get_total_page()))
		step > 0 ? pairings->next_page() : pairings->prev_page();
}

void MarsUI::showRankRewards()
{
	std::vector<RankRewardUI::Bracket> brackets;
	for(const char *place :
		{"rank_1st", "rank_2nd", "rank_3rd", "rank_4th", "rank_top8", "rank_top16", "rank_top32", "selection"})
		if(const RegistryItem *item = the<Registry>().getItem(addTournamentPrefix("mars.") + place + "_reward"))
			brackets.push_back({item->desc, rewardsStrToRewardItems(item->value.text())});
	RankRewardUI::showDlg(brackets);
}

// ---------------------------------------------------------------- the hall of fame

std::vector<int> MarsHallOfFameUI::onPullData()
{
	tournament().requestMarsHallOfFameInfo();
	return replyCommandNumbers<SCMD58008>();
}

void MarsHallOfFameUI::initUI()
{
	auto &list = List<DATA_MARS_CUP_HISTORY_INFO>::createIn(node("nodeList"),
															{.repeat_y = FAME_ROWS, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = [](ListItem &cell, const DATA_MARS_CUP_HISTORY_INFO &cup) {
		Layout &form = cell.load("ui/marsHallOfFameItem");
		form.node<Label>("ttfSession").setText(text("mars.session_num", cell.get_cell_id()));
		form.node<Label>("ttfName1").setText(cup.name_1st);
		form.node<Label>("ttfName2").setText(cup.name_2nd);
		form.node<Label>("ttfName3").setText(cup.name_3rd);
	};
	list.set_data(tournament().getHallOfFameInfo().info_list);
}
