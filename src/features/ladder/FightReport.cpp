#include "features/ladder/FightReport.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

namespace {
const char *rankText(const FightReport &report)
{
	if(report.isChallenger)
		return report.isWon && report.newRank < report.oldRank ? "3" : "4";
	return report.isWon || report.newRank == report.oldRank ? "4" : "7";
}
}

std::shared_ptr<Node> createReportLine(const FightReport &report, const std::string &textPrefix)
{
	// BLANK: width of a blank. Labels ignore a blank at the end of their text, so its width is added here.
	constexpr float SIZE = 22, BLANK = SIZE / 4;
	const std::string tip = textPrefix + ".report_tip";
	const auto line = std::make_shared<Node>();
	float end = 0;
	const auto add = [&](const std::string &words, Rgb colour = Color::WHITE) {
		auto &part = line->addNew<Label>(words, TextStyle{.size = SIZE});
		part.setColor(colorOnDarkBackground(colour));
		part.setAnchor({0, 0.5f});
		part.setX(end);
		end += part.size().width + (words.ends_with(' ') ? BLANK : 0);
	};
	if(report.isChallenger)
		add(text(tip + "1"));
	add(report.opponent + (report.isChallenger ? ", " : ""), Color::GOLDEN);
	if(!report.isChallenger)
		add(text(tip + "5"));
	add(text(tip + (report.isWon ? "2" : "6")), report.isWon ? Color::GREEN : Color::RED);
	add(text(tip + rankText(report), report.newRank));
	line->setSize({end, SIZE});
	return line;
}
