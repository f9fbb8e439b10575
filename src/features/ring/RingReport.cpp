/*
 * The line is built from labels laid end to end, each starting where the last one ended, and its
 * node gets their total width. The words depend on who challenged, who won and whether the rank
 * changed.
 */
#include "features/ring/RingReport.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

namespace {
const char *rankText(const DATA_RING_REPORT &report, bool mine, bool won)
{
	// A better rank is a smaller number: a won challenge that takes the player from 8 to 5 counts
	// as a rise.
	if(mine)
		return won && report.new_rank < report.old_rank ? "ring.report_tip3" : "ring.report_tip4";
	return won || report.new_rank == report.old_rank ? "ring.report_tip4" : "ring.report_tip7";
}
}

std::shared_ptr<Node> formatRingReport(const DATA_RING_REPORT &report)
{
	constexpr float SIZE = 22;
	// won is the player's own result, also when he was the one challenged.
	const bool mine = report.fight_flag == 1, won = report.fight_result == 1;
	const auto line = std::make_shared<Node>();
	float end = 0;
	const auto add = [&](const std::string &words, Rgb colour = Color::WHITE) {
		auto &part = line->make<Label>(words, TextStyle{.size = SIZE});
		part.setColor(onInk(colour));
		part.setAnchor({0, 0.5f});
		part.setX(end);
		end += part.size().width;
	};
	if(mine)
		add(text("ring.report_tip1"));
	add(report.defender_name + (mine ? ", " : ""), Color::GOLDEN);
	if(!mine)
		add(text("ring.report_tip5"));
	add(text(won ? "ring.report_tip2" : "ring.report_tip6"), won ? Color::GREEN : Color::RED);
	add(text(rankText(report, mine, won), report.new_rank));
	line->setSize({end, SIZE});
	return line;
}
