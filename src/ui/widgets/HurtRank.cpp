/*
 * Fills a damage ranking panel from a layout and slides it between two marker nodes. The
 * constructor places it at the hidden marker, in line with the initial `shown`, and gives the list
 * the function that draws a row. New data goes straight to the labels of the own rank and through
 * the list to the other rows. Showing, hiding and toggling all end in `slideInOrOut`, which keeps
 * `shown`, the buttons and the status text in step.
 */
#include "ui/widgets/HurtRank.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "ui/widgets/List.h"

namespace {
constexpr double SLIDE_TIME = 0.2;

void showDamage(const HurtRank::Line &line, Label &damage, Label &share)
{
	damage.setText(std::to_string(line.hurt));
	// Tests for presence, so a rate of 0 is still shown. Dividing by 100.0 keeps the fraction:
	// 1234 becomes 12.34, not 12.
	if(line.hurt_rate)
		return share.setText("(" + numberToText(*line.hurt_rate / 100.0) + "%)");
	share.setText("");
	damage.setX(share.position().x); // use the empty column of the share, to leave room for a long name
}

void renderLine(ListItem &cell, const HurtRank::Line &line)
{
	Layout &row = cell.load("ui/worldboss/ranks_game_item");
	row.node("bg").setVisible(line.rank % 2 == 0);
	row.node<Label>("ttfRank").setText(std::to_string(line.rank));
	row.node<Label>("ttfName").setText(line.player_name);
	showDamage(line, row.node<Label>("ttfHarm"), row.node<Label>("ttfHarmRate"));
}
}

HurtRank::HurtRank(const char *showKey, const char *hideKey)
	: showTextKey(showKey), hideTextKey(hideKey), panel(Layout::load("ui/worldboss/ranks_game"))
{
	panel->node<Label>("ttfRankViewStatus").setText(text(showKey));
	panel->setOptionalHandler("menuItemShowHideRankView", [this](int, Node &) { onShowHideRankViewClick(); });
	panel->root()->setPosition(panel->node("nodeHide").position());
	add(panel->root());
	// Without a size in the options, a page fills the node, and each row gets a fifth of its
	// height.
	list = &List<Line>::createIn(panel->node("nodeRankList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	list->renderItemHandler = renderLine;
}

void HurtRank::updateHurtRankList(const Line &own, std::vector<Line> lines)
{
	panel->node<Label>("ttfMyRank").setText(std::to_string(own.rank));
	panel->node<Label>("ttfMyName").setText(own.player_name);
	showDamage(own, panel->node<Label>("ttfMyHurt"), panel->node<Label>("ttfMyHurtRate"));
	list->set_data(std::move(lines));
}

void HurtRank::showRankView()
{
	slideInOrOut(true);
}

void HurtRank::hideRankView()
{
	slideInOrOut(false);
}

void HurtRank::onShowHideRankViewClick()
{
	slideInOrOut(!shown);
}

void HurtRank::slideInOrOut(bool visible)
{
	shown = visible;
	// A slide that is still running would otherwise compete with the new one for the position.
	panel->root()->stopActions();
	panel->root()->run(moveTo(SLIDE_TIME, {panel->node(visible ? "nodeShow" : "nodeHide").position().x, 0}));
	panel->node("btnHide").setVisible(visible);
	panel->node("btnShow").setVisible(!visible);
	// The text names what the next click does, so a visible panel gets the hide text.
	panel->node<Label>("ttfRankViewStatus").setText(text(visible ? hideTextKey : showTextKey));
}
