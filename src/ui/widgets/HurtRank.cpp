#include "ui/widgets/HurtRank.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "ui/widgets/List.h"

namespace {
constexpr double SLIDE_TIME = 0.2;

std::string percentText(std::optional<int> hundredths)
{
	return hundredths ? "(" + numberText(*hundredths / 100.0) + "%)" : "";
}

void renderLine(ListItem &cell, const HurtRank::Line &line)
{
	Layout &row = cell.load("ui/worldboss/ranks_game_item");
	row.node("bg").setVisible(line.rank % 2 == 0);
	row.node<Label>("ttfRank").setText(std::to_string(line.rank));
	row.node<Label>("ttfName").setText(line.player_name);
	row.node<Label>("ttfHarm").setText(std::to_string(line.hurt));
	row.node<Label>("ttfHarmRate").setText(percentText(line.hurt_rate));
}
}

HurtRank::HurtRank(const char *shows, const char *hides)
	: shows(shows), hides(hides), panel(Layout::load("ui/worldboss/ranks_game"))
{
	panel->node<Label>("ttfRankViewStatus").setText(text(shows));
	panel->handle("menuItemShowHideRankView", [this](int, Node &) { onShowHideRankViewClick(); });
	panel->root()->setPosition(panel->node("nodeHide").position());
	add(panel->root());
	list = &List<Line>::in(panel->node("nodeRankList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	list->renderItemHandler = renderLine;
}

void HurtRank::update(const Line &own, std::vector<Line> lines)
{
	panel->node<Label>("ttfMyRank").setText(std::to_string(own.rank));
	panel->node<Label>("ttfMyName").setText(own.player_name);
	panel->node<Label>("ttfMyHurt").setText(std::to_string(own.hurt));
	panel->node<Label>("ttfMyHurtRate").setText(percentText(own.hurt_rate));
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
