/*
 * Lists the fights, eight to a page, with the pictures and texts of the ladder chosen by the two
 * prefixes, and fits the paper scroll to the number of rows.
 */
#include "features/ladder/LadderReports.h"
#include "engine/Sprite.h"
#include "ui/widgets/List.h"

void LadderReports::initUI()
{
	constexpr int ROWS_PER_PAGE = 8;
	Node &listParent = node("nodeReport");
	auto &list = List<FightReport>::createIn(
		listParent, {.repeat_y = ROWS_PER_PAGE, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const FightReport &fight) {
		Layout &form = cell.load("ui/arena/reportItem");
		form.node<Sprite>("sprIcon").setFrame(picturePrefix + "_zhando_Normal.png");
		form.node<Sprite>("sprCord1").setFrame(picturePrefix + "_cord.png");
		form.node<Sprite>("sprCord2").setFrame(picturePrefix + "_cord.png");
		form.node("nodeLine").add(createReportLine(fight, textPrefix));
	};
	list.set_data(fights);
	node("ttfNobody").setVisible(fights.empty());

	// The reports are shown on a paper scroll. Place its lower end below the last report.
	const float rowHeight = listParent.size().height / ROWS_PER_PAGE;
	// From eight reports on, the end of the scroll stays at the bottom of the page. With three
	// reports in a list 800 high, it lies 300 below the top.
	const size_t shownRows = std::min<size_t>(ROWS_PER_PAGE, fights.size());
	const float top = listParent.position().y + listParent.size().height;
	node("nodeEnd").setY(top - rowHeight * shownRows);
}
