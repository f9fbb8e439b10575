/*
 * Builds a line about a fight from labels set side by side: the challenge as seen by the player,
 * the outcome, and the effect on the rank.
 */
#include "features/ladder/FightReport.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

namespace {
// The numbers at the end of the text keys
enum ReportText { YOU_CHALLENGED = 1, YOU_WON, RANK_ROSE, RANK_STAYED, CHALLENGED_YOU, YOU_LOST, RANK_FELL };

// A lower number is a better rank. A challenger who wins and goes from 12 to 8 gets RANK_ROSE; a
// challenged player who loses and goes from 8 to 12 gets RANK_FELL.
ReportText chooseRankText(const FightReport &report)
{
	if(report.isChallenger)
		return report.isWon && report.newRank < report.oldRank ? RANK_ROSE : RANK_STAYED;
	return report.isWon || report.newRank == report.oldRank ? RANK_STAYED : RANK_FELL;
}
}

std::shared_ptr<Node> createReportLine(const FightReport &report, const std::string &textPrefix)
{
	constexpr float FONT_SIZE = 22, BLANK_WIDTH = FONT_SIZE / 4;
	const auto line = std::make_shared<Node>();
	float width = 0;
	// The running width is the start of the next part and, at the end, the size of the line.
	const auto addText = [&](const std::string &words, Rgb color = Color::WHITE) {
		auto &part = line->addNew<Label>(words, TextStyle{.size = FONT_SIZE});
		part.setColor(colorOnDarkBackground(color));
		part.setAnchor({0, 0.5f});
		part.setX(width);
		width += part.size().width;
		if(words.ends_with(' ')) // labels ignore a blank at the end of their text
			width += BLANK_WIDTH;
	};
	// With the prefix "ring", RANK_ROSE gives the key "ring.report_tip3".
	const auto getKey = [&](ReportText number) { return textPrefix + ".report_tip" + std::to_string(number); };

	if(report.isChallenger) {
		addText(text(getKey(YOU_CHALLENGED)));
		addText(report.opponent + ", ", Color::GOLDEN);
	} else {
		addText(report.opponent, Color::GOLDEN);
		addText(text(getKey(CHALLENGED_YOU)));
	}
	if(report.isWon)
		addText(text(getKey(YOU_WON)), Color::GREEN);
	else
		addText(text(getKey(YOU_LOST)), Color::RED);
	addText(text(getKey(chooseRankText(report)), report.newRank));

	line->setSize({width, FONT_SIZE});
	return line;
}
