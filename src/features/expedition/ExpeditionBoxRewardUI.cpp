/*
 * Shows the given rewards under a title with the barrier's name; without a table row for the
 * barrier, the title isn't set.
 */
#include "features/expedition/ExpeditionBoxRewardUI.h"
#include "config/tables/ExpeditionCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/Icons.h"

void ExpeditionBoxRewardUI::initUI()
{
	constexpr float GAP = 10;
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier))
		node<Label>("ttfTitle").setText(text("expedition.box", row->name));
	showGoodTips(rewards, node("nodeRewards"), {.gap = GAP});
}
