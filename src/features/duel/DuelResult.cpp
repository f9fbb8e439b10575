/*
 * Shows whether the duel was won and ties the end of the duel to the end of this screen: the exit
 * button merely closes the screen, and destroy then makes the player leave, provided that the duel
 * still exists.
 */
#include "features/duel/DuelResult.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "engine/Controls.h"
#include "features/duel/Duel.h"
#include "scene/Dress.h"

DuelResult::DuelResult(bool won) : won(won), duel(the<SceneFeatures>().getSharedBout<Duel>()) {}

void DuelResult::initUI()
{
	node<Sprite>("sprWinState").setFrame(won ? "jjc_shengli.png" : "jjc_shibai.png");
	onButton("onExitClick", [this] { hideDlg(true); });
}

void DuelResult::destroy(bool)
{
	if(const auto endedDuel = duel.lock())
		endedDuel->leave();
}

std::shared_ptr<RoleGraph> DuelResult::createRivalFigure() const
{
	const auto endedDuel = duel.lock();
	// Once the duel has expired, the figure is built from a default Rival.
	const Rival rival = endedDuel ? endedDuel->rival : Rival();
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(rival.career, rival.gender).res_id);
	dress(*figure, {.wing = rival.wing_id, .jadeStones = rival.jade_stone_suite_id, .weapon = rival.shining_weapon});
	return figure;
}
