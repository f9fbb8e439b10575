/*
 * Turns parsed markup into labels, placed piece by piece and line by line. The constructor settles
 * the options, including the font size, before `setText` uses them; `setText` can be called again
 * and rebuilds all labels. Positions are counted in code points, not in UTF-8 bytes, so that runs,
 * lines and pieces share one index.
 */
#include "ui/widgets/HtmlText.h"
#include "core/Enums.h"
#include "engine/Fonts.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr std::pair<std::string_view, Rgb> COLORS[] = {{"green", Color::GREEN},	  {"blue", Color::BLUE},
													   {"purple", Color::PURPLE}, {"golden", Color::GOLDEN},
													   {"red", Color::RED},		  {"darkred", Color::DARKRED}};

Rgb findColor(std::string_view name)
{
	for(auto &[known, color] : COLORS)
		if(known == name)
			return color;
	// Also for text without a colour name.
	return Color::WHITE;
}

HtmlTextOptions withFontSize(HtmlTextOptions options)
{
	constexpr float FONT_SIZE_PER_LINE_HEIGHT = 0.76f;
	// The default line height of 24 gives 24 * 0.76 = 18.24, rounded to 18.
	if(options.size <= 0)
		options.size = std::round(options.line_size.height * FONT_SIZE_PER_LINE_HEIGHT);
	return options;
}
}

HtmlText::HtmlText(const Markup &text, HtmlTextOptions given) : options(withFontSize(given))
{
	setAnchor({0, options.alignment == ALIGNMENT_TOP_LEFT ? 1.0f : 0.0f});
	passOpacityToChildren(true);
	setText(text);
}

// First breaks the whole text into lines, regardless of its colours. Then writes each line with a label for each
// colour.
void HtmlText::setText(const Markup &newText)
{
	removeChildren();

	struct ColoredRun {
		size_t end; // position in `glyphs`
		std::string color;
	};
	std::u32string glyphs;
	std::vector<ColoredRun> runs;
	for(auto &run : parseMarkup(newText.source())) {
		glyphs += decodeUtf8(run.text);
		// Runs of two and three glyphs end at 2 and 5, so each run starts where the one before it
		// ends.
		runs.push_back({glyphs.size(), run.color});
	}

	const TextStyle style{.size = options.size};
	const auto lines = breakIntoLines(glyphs, style, options.line_size.width);
	const size_t paragraphs = 1 + std::count(glyphs.begin(), glyphs.end(), U'\n');
	// More lines than paragraphs means that a line was broken at the width limit. The text then
	// takes the full width, even if its lines are shorter.
	const bool isWrapped = lines.size() > paragraphs;
	float width = isWrapped ? options.line_size.width : 0;
	for(auto &line : lines)
		width = std::max(width, line.width);
	setSize({width, options.line_size.height * lines.size()});

	// The middle of the top line: three lines of 24 are 72 high, so it is at 60, and the next at
	// 36.
	float y = size().height - options.line_size.height / 2;
	auto run = runs.begin();
	for(auto &line : lines) {
		const size_t lineEnd = line.first + line.glyphs.size();
		float x = 0;
		size_t position = line.first;
		while(position < lineEnd) {
			// Also skips empty runs. `run` isn't reset for a new line, since positions only grow.
			while(run->end <= position)
				++run;
			// A piece ends with its colour or with its line, whichever comes first.
			const size_t pieceEnd = std::min(lineEnd, run->end);
			const auto piece = std::u32string_view(glyphs).substr(position, pieceEnd - position);
			addPiece(piece, run->color, {x, y});
			for(const char32_t code : piece)
				x += the<Fonts>().characterWidth(code, style.bold) * style.size;
			position = pieceEnd;
		}
		y -= options.line_size.height;
	}
}

void HtmlText::addPiece(std::u32string_view glyphs, const std::string &colorName, Vec2 middleLeft)
{
	auto &label = addNew<Label>(encodeUtf8(glyphs), TextStyle{.size = options.size, .outline = options.outline});
	const Rgb color = findColor(colorName);
	label.setColor(options.paper ? colorOnLightBackground(color) : colorOnDarkBackground(color));
	label.setAnchor({0, 0.5f});
	label.setPosition(middleLeft);
}
