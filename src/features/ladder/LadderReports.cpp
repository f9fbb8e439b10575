#include "features/ladder/LadderReports.h"
#include "engine/Sprite.h"
#include "ui/widgets/List.h"

void LadderReports::initUI()
{
	constexpr int ROWS = 8; // rows per page
	Node &place = node("nodeReport");
	auto &list =
		List<FightReport>::createIn(place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const FightReport &fight) {
		Layout &slip = cell.load("ui/arena/reportItem");
		slip.node<Sprite>("sprIcon").setFrame(picturePrefix + "_zhando_Normal.png");
		for(const char *cord : {"sprCord1", "sprCord2"})
			slip.node<Sprite>(cord).setFrame(picturePrefix + "_cord.png");
		slip.node("nodeLine").add(createReportLine(fight, textPrefix));
	};
	list.set_data(fights);
	node("ttfNobody").setVisible(fights.empty());
	// The reports are shown on a paper scroll. Place its lower end below the last report.
	const float row = place.size().height / ROWS;
	const size_t shown = std::min<size_t>(ROWS, fights.size());
	node("nodeEnd").setY(place.position().y + place.size().height - row * shown);
}
