#include "ui/widgets/HurtRank.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "ui/widgets/List.h"

namespace {
constexpr double SLIDE_TIME = 0.2;

void writeHarm(const HurtRank::Line &line, Label &harm, Label &share)
{
	harm.setText(std::to_string(line.hurt));
	if(line.hurt_rate)
		return share.setText("(" + numberToText(*line.hurt_rate / 100.0) + "%)");
	share.setText("");
	harm.setX(share.position().x); // use the empty column of the share, to leave room for a long name
}

void renderLine(ListItem &cell, const HurtRank::Line &line)
{
	Layout &row = cell.load("ui/worldboss/ranks_game_item");
	row.node("bg").setVisible(line.rank % 2 == 0);
	row.node<Label>("ttfRank").setText(std::to_string(line.rank));
	row.node<Label>("ttfName").setText(line.player_name);
	writeHarm(line, row.node<Label>("ttfHarm"), row.node<Label>("ttfHarmRate"));
}
}

HurtRank::HurtRank(const char *shows, const char *hides)
	: shows(shows), hides(hides), panel(Layout::load("ui/worldboss/ranks_game"))
{
	panel->node<Label>("ttfRankViewStatus").setText(text(shows));
	panel->setOptionalHandler("menuItemShowHideRankView", [this](int, Node &) { onShowHideRankViewClick(); });
	panel->root()->setPosition(panel->node("nodeHide").position());
	add(panel->root());
	list = &List<Line>::in(panel->node("nodeRankList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	list->renderItemHandler = renderLine;
}

void HurtRank::updateHurtRankList(const Line &own, std::vector<Line> lines)
{
	panel->node<Label>("ttfMyRank").setText(std::to_string(own.rank));
	panel->node<Label>("ttfMyName").setText(own.player_name);
	writeHarm(own, panel->node<Label>("ttfMyHurt"), panel->node<Label>("ttfMyHurtRate"));
	list->set_data(std::move(lines));
}

void HurtRank::showRankView()
{
	slide(true);
}

void HurtRank::hideRankView()
{
	slide(false);
}

void HurtRank::onShowHideRankViewClick()
{
	slide(!shown);
}

void HurtRank::slide(bool in)
{
	shown = in;
	panel->root()->stopActions();
	panel->root()->run(moveTo(SLIDE_TIME, {panel->node(in ? "nodeShow" : "nodeHide").position().x, 0}));
	panel->node("btnHide").setVisible(in);
	panel->node("btnShow").setVisible(!in);
	panel->node<Label>("ttfRankViewStatus").setText(text(in ? hides : shows));
}
