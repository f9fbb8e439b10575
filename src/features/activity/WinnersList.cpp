/*
 * Replaces the content of the place with a single scrolling text, in which an empty line separates
 * the records.
 */
#include "features/activity/WinnersList.h"
#include "engine/ScrollView.h"
#include "ui/widgets/HtmlText.h"

void showWinners(Node &place, const std::vector<Markup> &records)
{
	constexpr float LINE = 24;
	place.removeAll();
	Markup all;
	for(auto &record : records)
		all += all.empty() ? record : LINE_BREAK + LINE_BREAK + record;
	const Size room = place.size();
	auto &view = place.make<ScrollView>(room);
	auto &words = view.container().make<HtmlText>(
		all, HtmlTextOptions{.line_size = {room.width, LINE}, .alignment = ALIGNMENT_BOTTOM_LEFT});
	// Y grows upwards. In a room of 300, a text of 120 gets y 180 and so begins at the top. A text
	// of 500 gets y 0, and the offset of -200 shows its beginning.
	const float height = std::max(room.height, words.size().height);
	words.setY(height - words.size().height);
	view.setContentSize({room.width, height});
	view.setOffset({0, room.height - height});
}
