#include "features/expedition/ExpeditionResultUI.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "features/expedition/FighterCard.h"
#include "hud/Huds.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

void ExpeditionResultUI::initUI()
{
	constexpr float STANDS = 1.5f, LIES = 0.9f;
	onButton("onExitClick", [this] { hideDlg(); });
	node("sprWin").setVisible(won);
	node("sprLose").setVisible(!won);
	if(Hud *hud = the<Huds>().at(HudKind::expedition))
		hud->setVisible(false);
	hideSceneFigures();
	auto &list = List<ExpeditionSurvivor>::createIn(
		node("nodeList"), {.repeat_x = ExpeditionFight::GENERALS, .enable_scroll = false, .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const ExpeditionSurvivor &general) {
		showSurvivor(cell.load("ui/qunxiongzhulu_defender_item"), general);
	};
	list.set_data(generals);
	for(size_t i = 0; i < generals.size(); i++) {
		const GeneralRow *row = the<GeneralCfg>().get(generals[i].id);
		const MonsterRow *body = row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
		if(!body)
			continue;
		const auto figure = RoleGraph::create(body->res_id);
		figure->setGraphScale(generals[i].hp > 0 ? STANDS : LIES);
		figure->onAnimationEnd = [](const std::string &) {}; // don't restart: a defeated general stays down
		figure->runAnimation(generals[i].hp > 0 ? "stand" : "lay");
		node("nodeStand" + std::to_string(i + 1)).add(figure);
	}
}

// Returns to town even if another screen has replaced this one, because there is no other way out.
void ExpeditionResultUI::destroy(bool)
{
	the<GameMgr>().returnToMainScene();
}
