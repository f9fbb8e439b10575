/*
 * Presents the end of a fight: the win or lose picture, a row of cards with life and cooldowns,
 * and the generals as figures. Everything shown comes from the two values given to the
 * constructor. initUI() first hides the expedition's HUD and the figures of the scene, so that
 * they don't stand behind the result, and destroy() leaves for the main scene.
 */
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
	onButton("onExitClick", [this] { hideDlg(); });
	node("sprWin").setVisible(won);
	node("sprLose").setVisible(!won);
	if(Hud *hud = the<Huds>().at(HudKind::expedition))
		hud->setVisible(false);
	hideSceneFigures();

	auto &list = List<GeneralAfterFight>::createIn(
		node("nodeList"), {.repeat_x = ExpeditionFight::GENERALS, .enable_scroll = false, .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const GeneralAfterFight &general) {
		showGeneralAfterFight(cell.load("ui/qunxiongzhulu_defender_item"), general);
	};
	list.set_data(generals);

	// The places are numbered from 1, so generals[0] stands on nodeStand1. The layout needs a
	// place for each general.
	for(size_t i = 0; i < generals.size(); i++)
		showFigure(node("nodeStand" + std::to_string(i + 1)), generals[i]);
}

void ExpeditionResultUI::showFigure(Node &place, const GeneralAfterFight &general)
{
	constexpr float STANDING_SCALE = 1.5f, LYING_SCALE = 0.9f;
	const GeneralRow *generalRow = the<GeneralCfg>().get(general.id);
	const MonsterRow *monsterRow = generalRow ? the<MonsterCfg>().get(generalRow->monster_id) : nullptr;
	// A general without a row in either table gets no figure, and the others are still shown.
	if(!monsterRow)
		return;

	const bool isStanding = general.hp > 0;
	const auto figure = RoleGraph::create(monsterRow->res_id);
	figure->setGraphScale(isStanding ? STANDING_SCALE : LYING_SCALE);
	figure->onAnimationEnd = [](const std::string &) {}; // don't restart: a defeated general stays down
	figure->runAnimation(isStanding ? "stand" : "lay");
	place.add(figure);
}

// Returns to town even if another screen has replaced this one, because there is no other way out.
void ExpeditionResultUI::destroy(bool)
{
	the<GameMgr>().returnToMainScene();
}
