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
constexpr size_t TEAM = 3;
constexpr const char *CARD = "ui/qunxiongzhulu_defender_item";
}

std::vector<int> ExpeditionTeamUI::onPullData()
{
	expedition().query_info();
	return replyCommandNumbers<SCMD12580>();
}

void ExpeditionTeamUI::initUI()
{
	constexpr float FIGURE = 1.5f;
	onButton("menuItemChallenge", [this] { challenge(); });
	for(const char *place : {"nodeStand1", "nodeStand2", "nodeStand3"})
		stages.emplace_back(node(place), FIGURE);
	generals = &List<int>::createIn(node("nodeList"), {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL});
	generals->renderItemHandler = [this](ListItem &cell, int general) {
		Layout &card = cell.load(CARD);
		showGeneral(card, general, expedition().get_general_hp(general));
		card.node("sprChosen").setVisible(isInTeam(general));
	};
	generals->clickItemHandler = [this](int general, ListTap) {
		if(!calls[general].isSecondTap())
			onGeneralTapped(general);
	};
	chosen = &List<int>::createIn(node("nodeTeam"), {.repeat_x = TEAM, .enable_scroll = false, .align_page = true});
	chosen->renderItemHandler = [](ListItem &cell, int general) {
		showGeneral(cell.load(CARD), general, expedition().get_general_hp(general));
	};
	chosen->clickItemHandler = [this, taps = SecondTap()](int general, ListTap) {
		if(taps.isSecondTap()) // a second tap would remove the next general, who has moved up
			return;
		std::erase(team, general);
		showTeam();
	};
	double foes = 0;
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier))
		for(int monster : row->mons)
			foes += the<MonsterCfg>().getMonsterPower(monster);
	node("nodeEnemyPower").add(createCentredDigitImages("common_zhandouli", foes));
	Tab({.items = nodes<MenuItem>({"TabAll", "Tab1", "Tab2", "Tab3"}),
		 .clickHandler = [this](int tab, int) { showTab(tab - 1); }});
}

void ExpeditionTeamUI::refresh()
{
	if(!std::exchange(begun, true))
		team = expedition().getDefaultAttackers();
	showTeam();
}

void ExpeditionTeamUI::showTab(int career) // 0 for all careers
{
	constexpr double PAGE_DELAY = 0.2; // seconds
	std::vector<int> ids;
	for(auto &[id, his] : the<GeneralController>().get_general_data().general_infos)
		if(const GeneralRow *row = the<GeneralCfg>().get(id); row && (!career || row->career == career))
			ids.push_back(id);
	generals->set_data(ids);
	the<Scheduler>().delayCall(whileAlive(*generals, [list = generals] { list->set_page(1); }), PAGE_DELAY);
}

void ExpeditionTeamUI::showTeam()
{
	generals->refresh();
	chosen->set_data(team);
	int power = 0;
	for(size_t i = 0; i < TEAM; i++) {
		const GeneralRow *row = i < team.size() ? the<GeneralCfg>().get(team[i]) : nullptr;
		row ? stages[i].show(*row) : stages[i].clear();
		node("nodeEmpty" + std::to_string(i + 1)).setVisible(!row);
	}
	for(int general : team)
		if(const GeneralInfo *his = the<GeneralController>().get_general_info(general))
			power += his->power;
	node("nodePower").removeChildren();
	node("nodePower").add(createCentredDigitImages("common_zhandouli", power));
}

void ExpeditionTeamUI::onGeneralTapped(int general)
{
	if(expedition().get_general_hp(general) <= 0)
		return showFailMsg(text("expedition.general_already_dead"));
	if(isInTeam(general))
		std::erase(team, general);
	else if(team.size() < TEAM)
		team.push_back(general);
	else
		return;
	showTeam();
}

void ExpeditionTeamUI::challenge()
{
	if(the<GameSocket>().isReplyPending(SCMD12582::command)) // the challenge was already sent
		return;
	if(!the<ExpeditionCfg>().get(barrier))
		return showFailMsg(text("common.config_error"));
	if(team.empty())
		return showFailMsg(text("expedition.none_heros"));
	if(team.size() >= TEAM)
		return requestFight();
	showAlert(AlertOKCancel{.content = text("expedition.less_than_three_warning"),
							.okCallback = whileAlive(*generals, [this] { requestFight(); })});
}

void ExpeditionTeamUI::requestFight() const
{
	the<UpdateController>().check_res_by_scene(
		the<ExpeditionCfg>().get(barrier)->scene_id,
		[=, who = team, where = barrier] { expedition().challenge(where, who); });
}
