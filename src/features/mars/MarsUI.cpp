/*
 * Draws the tournament's screen and its hall of fame from the data that MarsController holds. The
 * init methods build the lists and button handlers once and keep pointers to the widgets; refresh
 * then turns the phase into a tab number and fills one of three areas, so initUI must have run
 * before it. The selection area also redraws its opponent part whenever the matching state
 * changes. In the knockout area, selectTab filters the matches by phase and decides whether the
 * arena can be entered. Both rankings and the player's own row go through showStanding.
 */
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
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
// The tabs count from 1 and the last one belongs to the final, so its phase number is also the
// number of tabs.
constexpr int TABS = MARS_PHASE::FINAL;
constexpr const char *POWER_DIGITS = "common_zhandouli";

MarsController &tournament()
{
	return the<MarsController>();
}

int phase()
{
	return tournament().getMarsInfo().phase;
}

// Picks the variant of a key for the running tournament: "mars" stays "mars" in the first one and
// becomes "cs_mars" in the one across servers.
std::string addTournamentPrefix(const char *key)
{
	return (MARS_PHASE::isCrossServer(phase()) ? "cs_" : "") + std::string(key);
}

// Copies only what a ranking entry knows about a player. The other fields of the card stay as
// constructed.
PlayerCard makeCard(const DATA_MARS_SELECTION_RANK_PLAYER &player)
{
	PlayerCard card;
	card.player_id = player.id;
	card.name = player.name;
	card.career = player.career;
	card.gender = player.gender;
	return card;
}

// Builds an entry like those in the ranking, so that showStanding can draw the player's own row
// too. Rank and points come from the tournament's data, the rest from the role.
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

void showStanding(Layout &layout, const DATA_MARS_SELECTION_RANK_PLAYER &player)
{
	constexpr int PROMOTED_PLAYERS = 32; // advance from the selection to the knockout rounds
	showPlayerRank(layout, player.rank);
	// Rank 0 means that the player isn't in the ranking, so a text stands where the place would
	// be.
	if(player.rank == 0)
		layout.node("nodePlace").addNew<Label>(text("common.no_rank"), 15);
	// A row layout may lack this mark, hence the search that can return null. The lower bound
	// matters because rank 0 would also pass the test against 32: ranks 1 to 32 show the mark, 0
	// and 33 don't.
	if(Node *promotedMark = layout.find("sprPromoted"))
		promotedMark->setVisible(player.rank >= 1 && player.rank <= PROMOTED_PLAYERS);

	showPlayer(layout, makeCard(player));
	// Despite its name, this label shows the points.
	layout.node<Label>("ttfLevel").setText(std::to_string(player.point));
	layout.node("nodeValue").add(createCentredDigitImages(POWER_DIGITS, player.power));
}

// Shows the player's own row, separate from the ranking above it.
void showOwnRow(Node &place, const char *rowLayout)
{
	// This runs at each refresh, so the previous row has to go first or the rows would pile up.
	place.removeChildren();
	const auto layout = Layout::load(rowLayout);
	showStanding(*layout, getOwnStanding());
	place.add(layout->root());
}

// `side` is "A" for the left player and "B" for the right one.
void showMatchPlayer(Layout &layout, const std::string &side, const DATA_MARS_PLAYER &player)
{
	auto &nameLabel = layout.node<Label>("ttfName" + side);
	std::shared_ptr<Sprite> portrait;
	// An ID of 0 marks an empty side of the pairing.
	if(player.id) {
		portrait = createHalfPortrait(player.career, player.gender);
		nameLabel.setText(player.name);
		layout.node("nodePower" + side).add(createCentredDigitImages(POWER_DIGITS, player.power));
	} else { // nobody fights on this side
		constexpr Rgb ABSENT_COLOR{244, 128, 90};
		// There is no career or gender to draw for an absent player, so a fixed figure is tinted
		// as a shadow.
		portrait = createHalfPortrait(Career::eSpear, GenderType::Male);
		portrait->setColor(IN_SHADOW);
		nameLabel.setText(text("mars.abstain"));
		nameLabel.setColor(ABSENT_COLOR);
	}
	// Only the portrait on side B is mirrored, so the two figures are turned opposite ways.
	portrait->setMirrored(side == "B");
	layout.node("nodeHalf" + side).add(portrait);
}

void renderPairing(ListItem &cell, const DATA_MARS_MATCH &match)
{
	Layout &layout = cell.load("ui/marsVSListItem");
	// The race number is the position in the list of the selected tab, not an ID of the match.
	layout.node<Label>("ttfRace").setText(text("mars.race_num", cell.get_cell_id()));
	showMatchPlayer(layout, "A", match.player_a);
	showMatchPlayer(layout, "B", match.player_b);
	layout.node("nodeRoundA").add(createCentredDigitImages("common_num_yellow_", match.round_a));
	layout.node("nodeRoundB").add(createCentredDigitImages("common_num_yellow_", match.round_b));
}
}

void MarsUI::reShow()
{
	closeDlg();
	showDlg();
}

// Sends the request and returns the command number of the reply that belongs to it.
std::vector<int> MarsUI::onPullData()
{
	tournament().requestMarsInfo();
	return replyCommandNumbers<TournamentState>();
}

void MarsUI::initUI()
{
	// The prefix is worked out at the tap, not here, so the text fits the phase at that moment.
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_" + addTournamentPrefix("mars"))); });
	onButton("onBtnShowSchedule",
			 [] { ActivityAboutUI::showDlg(text("about_" + addTournamentPrefix("mars_schedule"))); });
	onButton("onBtnRankReward", [this] { showRankRewards(); });
	onButton("onBtnHallOfFame", [] { MarsHallOfFameUI::showDlg(); });
	// Both areas are built whatever the phase is, because a later refresh can switch from one to
	// the other and uses their lists without checking for null.
	initSelectionPhase();
	initKnockoutRounds();
	// A change in the matching redraws only the opponent's part and leaves the ranking and its
	// scroll position alone.
	keepSubscription(the<Event>().Register(ON_MARS_MATCHING_STATE_CHANGED, [this] { showMatchingState(); }));
}

void MarsUI::refresh()
{
	// Without a tournament the tab is 0 and only nodeNone is visible. Tab 1 is the selection and
	// higher tabs are knockout rounds. After the end the tab stays at the final, so the last
	// results remain on view.
	const int tab = MARS_PHASE::getPhaseTab(phase());
	const bool isSelection = tab == MARS_PHASE::SELECTION, isKnockout = tab > MARS_PHASE::SELECTION;
	node("nodeNone").setVisible(tab <= 0);
	node("nodeSelection").setVisible(isSelection);
	node("nodeRounds").setVisible(isKnockout);

	// The titles are set in both branches, since the same screen can pass from one tournament to
	// the other.
	auto &selectionTitle = node<Sprite>("sprTitleSelection"), &roundsTitle = node<Sprite>("sprTitleRounds");
	if(MARS_PHASE::isCrossServer(phase())) {
		selectionTitle.setFrame("zhanshensai_huangzhehaixuansai.png");
		roundsTitle.setFrame("zhanshensai_huangzhetaotaisai.png");
	} else {
		selectionTitle.setFrame("zhanshensai_haixuansai.png");
		roundsTitle.setFrame("zhanshensai_taotaisai.png");
	}

	showTickets();
	if(isSelection)
		showSelectionPhase();
	else if(isKnockout)
		showKnockoutRounds();
}

// Both a running search and an opponent already found count as matchmaking; only the init state
// lets interruptions through.
bool MarsUI::blocksInterruptions() const
{
	return tournament().matching_state() != MatchingStateType::init;
}

void MarsUI::destroy(bool)
{
	// Only a search that is still waiting is called off. Once an opponent is found, closing the
	// screen sends nothing.
	if(tournament().matching_state() == MatchingStateType::waiting)
		tournament().stop_matching();
}

// ---------------------------------------------------------------- the selection

void MarsUI::initSelectionPhase()
{
	constexpr int ROWS = 6;
	using Standing = DATA_MARS_SELECTION_RANK_PLAYER;
	// The node tree holds the list; the screen keeps just its address so that showSelectionPhase
	// can fill it later.
	pointRanking = &List<Standing>::createIn(node("nodePoints"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	pointRanking->renderItemHandler = [](ListItem &cell, const Standing &player) {
		showStanding(cell.load("ui/marsPointsRankItem"), player);
	};

	// The portrait is added once here and not in showSelectionPhase, which runs repeatedly and
	// doesn't clear this node.
	node("nodeMyHalf").add(createHalfPortrait(the<RoleController>().get_career(), the<RoleController>().get_gender()));
	opponent = &node("nodeOpponentHalf").addNew<Matching>(node<Label>("ttfMatch"), "mars.");
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	onButton("onBtnMatch", [this] { toggleMatching(); });
	onButton("onBtnBuyTicket", [this] { askToBuyTicket(); });
}

void MarsUI::showSelectionPhase()
{
	const DATA_MARS_SELECTION_RANK_PLAYER ownStanding = getOwnStanding();
	pointRanking->set_data(tournament().getMarsInfo().selection_info.rank_players);
	pointRanking->refresh();
	showOwnRow(node("nodeMyPoints"), "ui/marsPointsRankItem");

	node<Label>("ttfMyName").setText(ownStanding.name);
	node<Label>("ttfMyPoint").setText(std::to_string(ownStanding.point));
	// The digits are images added as children, so the old number must be removed before the new
	// one is drawn.
	node("nodeMyPower").removeChildren();
	node("nodeMyPower").add(createCentredDigitImages(POWER_DIGITS, ownStanding.power));
	// The event reports only later changes, so the present state has to be drawn here as well.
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
	const DATA_MARS_DEFENDER &defender = tournament().getDefenderInfo();
	const bool isFound = tournament().matching_state() == MatchingStateType::playing;
	opponent->show(tournament().matching_state(), defender.career);
	node("sprFound").setVisible(isFound);
	node<Label>("ttfOpponentName").setText(isFound ? defender.name : "???");
	node<Label>("ttfOpponentPoint").setText(isFound ? std::to_string(defender.point) : "???");
	// This label serves only for the question marks. The real power is drawn below as digit
	// images, so the label is emptied once an opponent is found.
	node<Label>("ttfOpponentPower").setText(isFound ? "" : "???");

	Node &powerNode = node("nodeOpponentPower");
	powerNode.removeChildren();
	if(isFound)
		powerNode.add(createCentredDigitImages(POWER_DIGITS, defender.power));
	ignoreImpatientTap(node("btnMatch")); // a late second tap would undo the first
}

// One button starts and cancels the search. In the playing state a tap does nothing, because the
// opponent is already fixed.
void MarsUI::toggleMatching()
{
	if(tournament().matching_state() == MatchingStateType::init)
		tournament().start_matching();
	else if(tournament().matching_state() == MatchingStateType::waiting)
		tournament().stop_matching();
}

void MarsUI::askToBuyTicket()
{
	// The price comes with the tournament's data. Nothing is bought until the player confirms.
	const int price = tournament().getMarsInfo().selection_info.buy_ticket_gold;
	showAlert(AlertOKCancel{.content = text("mars.buy_ticket_alert", price),
							.okCallback = [] { tournament().buy_ticket(); }});
}

// ---------------------------------------------------------------- the knockout rounds

void MarsUI::initKnockoutRounds()
{
	constexpr int ROWS = 5;
	using Standing = DATA_MARS_SELECTION_RANK_PLAYER;
	ranking = &List<Standing>::createIn(node("nodeRanking"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	ranking->renderItemHandler = [](ListItem &cell, const Standing &player) {
		showStanding(cell.load("ui/marsRankItem"), player);
	};

	// Cells take no clicks and the list stops at whole pages; turnPairingsPage moves it from the
	// layout's own arrows.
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
	// The ranking of the selection stays available on the first tab during the knockout rounds.
	ranking->set_data(tournament().getMarsInfo().selection_info.rank_players);
	ranking->refresh();
	showOwnRow(node("nodeMyRank"), "ui/marsRankItem");

	// Tabs of rounds still to come are disabled: at tab 3, buttons 1 to 3 can be tapped and 4 to 7
	// can't. Each refresh also returns the player to the current round.
	const int currentTab = MARS_PHASE::getPhaseTab(phase());
	for(int tab = 1; tab <= TABS; tab++)
		node<MenuItem>("btnTab" + std::to_string(tab)).setEnabled(tab <= currentTab);
	selectTab(currentTab);
}

void MarsUI::selectTab(int tab)
{
	the<SoundManager>().playTabClickEffect();
	const int currentTab = MARS_PHASE::getPhaseTab(phase());
	// Tabs after the current one are disabled and can't have been selected, so they need no
	// update.
	for(int i = 1; i <= currentTab; i++)
		node<MenuItem>("btnTab" + std::to_string(i)).setSelected(i == tab);
	node("nodeStandings").setVisible(tab == MARS_PHASE::SELECTION);
	node("nodeMatches").setVisible(tab != MARS_PHASE::SELECTION);

	// The vector must outlive ownMatch, which is an iterator into it.
	const auto matches = getMatchesOfTab(tab);
	pairings->set_data(matches);
	pairings->refresh();
	const ObjId ownId = the<RoleController>().getRoleID();
	const auto ownMatch = std::ranges::find_if(
		matches, [ownId](auto &match) { return match.player_a.id == ownId || match.player_b.id == ownId; });
	const bool hasOwnMatch = ownMatch != matches.end();
	// Opens the list at the player's own match. Pages count from 1 while the index counts from 0,
	// so with one match per page the match at index 2 is on page 3.
	if(hasOwnMatch)
		pairings->set_page(ownMatch - matches.begin() + 1);

	// The arena data may belong to an earlier round, so its phase is compared with the current
	// one. A match ID of 0 means there is no match to enter.
	const auto &arena = tournament().getMarsEnterKnockoutArenaInfo();
	const bool isArenaOpen =
		tournament().getMarsPhaseInfo().icon_state == 1 && arena.phase == phase() && arena.match_id;
	// hasOwnMatch has to be tested first, because without a match the iterator points past the end
	// and mustn't be read.
	const bool isOwnMatchOpen = hasOwnMatch && ownMatch->state == 0;
	// The tab is compared too, so the button disappears while the player looks at other rounds.
	node("btnEnter").setVisible(isArenaOpen && isOwnMatchOpen && tab == MARS_PHASE::getPhaseTab(arena.phase));
}

// Reverses getPhaseTab: in the tournament across servers, tab 2 stands for phase 2 + CS. The
// matches are copied in their original order, which also gives the race numbers and pages.
std::vector<DATA_MARS_MATCH> MarsUI::getMatchesOfTab(int tab) const
{
	const int phaseOfTab = MARS_PHASE::isCrossServer(phase()) ? tab + MARS_PHASE::CS : tab;
	std::vector<DATA_MARS_MATCH> matches;
	for(auto &match : tournament().getMarsInfo().promotion_matches)
		if(match.phase == phaseOfTab)
			matches.push_back(match);
	return matches;
}

void MarsUI::turnPairingsPage(int step)
{
	// beginPageTurn decides from the current page, the direction and the number of pages whether
	// to turn at all.
	if(!beginPageTurn(pairings->get_cur_page(), step, pairings->get_total_page()))
		return;
	if(step > 0)
		pairings->next_page();
	else
		pairings->prev_page();
}

// Collects one bracket per result, from the best down to those who stay in the selection; the
// list's order is the order on the screen.
void MarsUI::showRankRewards()
{
	std::vector<RankRewardUI::Bracket> brackets;
	for(const char *result :
		{"rank_1st", "rank_2nd", "rank_3rd", "rank_4th", "rank_top8", "rank_top16", "rank_top32", "selection"}) {
		// The key is, for example, "mars.rank_1st_reward", or "cs_mars.rank_1st_reward" across
		// servers. A result without an entry is skipped.
		const RegistryItem *item = the<Registry>().getItem(addTournamentPrefix("mars.") + result + "_reward");
		if(item)
			brackets.push_back({item->desc, rewardsStrToRewardItems(item->value.text())});
	}
	RankRewardUI::showDlg(brackets);
}

// ---------------------------------------------------------------- the hall of fame

std::vector<int> MarsHallOfFameUI::onPullData()
{
	tournament().requestMarsHallOfFameInfo();
	return replyCommandNumbers<TournamentWinners>();
}

// Fills the list right away and has no refresh of its own, so the winners must have arrived before
// this runs.
void MarsHallOfFameUI::initUI()
{
	constexpr int ROWS = 10;
	auto &list = List<DATA_MARS_CUP_HISTORY_INFO>::createIn(node("nodeList"),
															{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = [](ListItem &cell, const DATA_MARS_CUP_HISTORY_INFO &cup) {
		Layout &layout = cell.load("ui/marsHallOfFameItem");
		// The session number is the position in the list, so it depends on the order of info_list.
		layout.node<Label>("ttfSession").setText(text("mars.session_num", cell.get_cell_id()));
		layout.node<Label>("ttfName1").setText(cup.name_1st);
		layout.node<Label>("ttfName2").setText(cup.name_2nd);
		layout.node<Label>("ttfName3").setText(cup.name_3rd);
	};
	list.set_data(tournament().getHallOfFameInfo().info_list);
}
