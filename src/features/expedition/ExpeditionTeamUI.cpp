/*
 * Lets the player pick generals from a list filtered by career, and sends them to fight against a
 * barrier. The vector `team` is the state behind both lists, the figures and the power number, so
 * a change to it must be followed by showTeam(). Taps in the upper list add or remove a general,
 * and taps in the team list remove one. challenge() checks the choice, and requestFight() sends it
 * after the check of the scene's resources.
 */
#include "features/expedition/ExpeditionTeamUI.h"
#include "app/update/UpdateController.h"
#include "config/tables/ExpeditionCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "engine/Controls.h"
#include "features/expedition/ExpeditionController.h"
#include "features/expedition/FighterCard.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr size_t TEAM_SIZE = 3;
constexpr const char *CARD_LAYOUT = "ui/qunxiongzhulu_defender_item";
}

std::vector<int> ExpeditionTeamUI::onPullData()
{
	expedition().query_info();
	return replyCommandNumbers<ExpeditionProgress>();
}

void ExpeditionTeamUI::initUI()
{
	constexpr float FIGURE_SCALE = 1.5f;
	onButton("menuItemChallenge", [this] { challenge(); });
	// showTeam() uses stages[0] to stages[TEAM_SIZE - 1], so there must be a stage for each place
	// before the first refresh().
	for(const char *place : {"nodeStand1", "nodeStand2", "nodeStand3"})
		stages.emplace_back(node(place), FIGURE_SCALE);
	createLists();

	double enemyPower = 0;
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier))
		for(int monster : row->mons)
			enemyPower += the<MonsterCfg>().getMonsterPower(monster);
	node("nodeEnemyPower").add(createCentredDigitImages("common_zhandouli", enemyPower));

	// Tabs count from 1 and careers from 0: TabAll is tab 1 and gives career 0, Tab1 gives career
	// 1.
	Tab({.items = nodes<MenuItem>({"TabAll", "Tab1", "Tab2", "Tab3"}),
		 .clickHandler = [this](int tab, int) { showTab(tab - 1); }});
}

void ExpeditionTeamUI::createLists()
{
	generalList =
		&List<int>::createIn(node("nodeList"), {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL});
	generalList->renderItemHandler = [this](ListItem &cell, int general) {
		Layout &card = cell.load(CARD_LAYOUT);
		showGeneral(card, general, expedition().get_general_hp(general));
		card.node("sprChosen").setVisible(isInTeam(general));
	};
	// Each general has a filter of his own, so quick taps on two different generals both count.
	generalList->clickItemHandler = [this](int general, ListTap) {
		if(generalTaps[general].acceptTap())
			onGeneralTapped(general);
	};

	teamList =
		&List<int>::createIn(node("nodeTeam"), {.repeat_x = TEAM_SIZE, .enable_scroll = false, .align_page = true});
	teamList->renderItemHandler = [](ListItem &cell, int general) {
		showGeneral(cell.load(CARD_LAYOUT), general, expedition().get_general_hp(general));
	};
	teamList->clickItemHandler = [this, taps = DoubleTapFilter()](int general, ListTap) {
		if(!taps.acceptTap()) // a second tap would remove the next general, who has moved up
			return;
		std::erase(team, general);
		showTeam();
	};
}

void ExpeditionTeamUI::refresh()
{
	if(!hasLoadedDefaultTeam) {
		hasLoadedDefaultTeam = true;
		team = expedition().getDefaultAttackers();
	}
	showTeam();
}

void ExpeditionTeamUI::showTab(int career) // 0 for all careers
{
	constexpr double PAGE_DELAY = 0.2; // seconds
	std::vector<int> shownGenerals;
	for(auto &[id, info] : the<GeneralController>().get_general_data().general_infos) {
		const GeneralRow *row = the<GeneralCfg>().get(id);
		if(row && (career == 0 || row->career == career))
			shownGenerals.push_back(id);
	}
	generalList->set_data(shownGenerals);

	// The list can disappear during the delay. The callback holds a plain pointer to it, so it
	// must run only while the list lives.
	const auto showFirstPage = whileAlive(*generalList, [list = generalList] { list->set_page(1); });
	the<Scheduler>().delayCall(showFirstPage, PAGE_DELAY);
}

void ExpeditionTeamUI::showTeam()
{
	// The list's cells call isInTeam() when they are rendered, so they must be rendered again to
	// update their marks.
	generalList->refresh();
	teamList->set_data(team);
	// With a team of two, the third round has no row: it clears the third stage and shows
	// nodeEmpty3.
	for(size_t i = 0; i < TEAM_SIZE; i++) {
		const GeneralRow *row = i < team.size() ? the<GeneralCfg>().get(team[i]) : nullptr;
		if(row)
			stages[i].show(*row);
		else
			stages[i].clear();
		node("nodeEmpty" + std::to_string(i + 1)).setVisible(!row);
	}

	int power = 0;
	for(int general : team)
		if(const GeneralInfo *info = the<GeneralController>().get_general_info(general))
			power += info->power;
	// The digits are added as new children, so the old number must go first.
	node("nodePower").removeChildren();
	node("nodePower").add(createCentredDigitImages("common_zhandouli", power));
}

void ExpeditionTeamUI::onGeneralTapped(int general)
{
	if(expedition().get_general_hp(general) <= 0)
		return showFailMsg(text("expedition.general_already_dead"));

	if(isInTeam(general))
		std::erase(team, general);
	else if(team.size() < TEAM_SIZE)
		team.push_back(general);
	else
		return;
	showTeam();
}

void ExpeditionTeamUI::challenge()
{
	if(the<GameSocket>().isReplyPending(ExpeditionBarrierChallenged::command)) // the challenge was already sent
		return;
	// requestFight() dereferences this row without a check of its own.
	if(!the<ExpeditionCfg>().get(barrier))
		return showFailMsg(text("common.config_error"));
	if(team.empty())
		return showFailMsg(text("expedition.none_heros"));

	if(team.size() >= TEAM_SIZE)
		return requestFight();
	// The player can answer after this screen has closed. The callback uses `this`, so it is tied
	// to the life of a list on the screen.
	showAlert(AlertOKCancel{.content = text("expedition.less_than_three_warning"),
							.okCallback = whileAlive(*generalList, [this] { requestFight(); })});
}

void ExpeditionTeamUI::requestFight() const
{
	// Captures copies instead of `this`, because the resource check may finish after the screen is
	// gone.
	const auto startChallenge = [team = team, barrier = barrier] { expedition().challenge(barrier, team); };
	the<UpdateController>().check_res_by_scene(the<ExpeditionCfg>().get(barrier)->scene_id, startChallenge);
}
