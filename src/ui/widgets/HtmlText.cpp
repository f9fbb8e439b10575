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
	return Color::WHITE;
}

HtmlTextOptions withSize(HtmlTextOptions options)
{
	if(options.size <= 0)
		options.size = std::round(options.line_size.height * 0.76f);
	return options;
}
}

HtmlText::HtmlText(const Markup &text, HtmlTextOptions given) : options(withSize(given))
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
	struct Run {
		size_t end;
		std::string color;
	};
	std::u32string all;
	std::vector<Run> runs;
	for(auto &run : parseMarkup(newText.source())) {
		all += decodeUtf8(run.text);
		runs.push_back({all.size(), run.color});
	}
	const TextStyle style{.size = options.size};
	const auto lines = breakIntoLines(all, style, options.line_size.width);
	const bool wrapped = lines.size() > 1 + size_t(std::count(all.begin(), all.end(), U'\n'));
	float widest = wrapped ? options.line_size.width : 0;
	for(auto &line : lines)
		widest = std::max(widest, line.width);
	setSize({widest, options.line_size.height * lines.size()});

	float y = size().height - options.line_size.height / 2;
	auto run = runs.begin();
	for(auto &line : lines) {
		const size_t end = line.first + line.glyphs.size();
		float x = 0;
		for(size_t at = line.first; at < end;) {
			while(run->end <= at)
				++run;
			const auto piece = std::u32string_view(all).substr(at, std::min(end, run->end) - at);
			addPiece(piece, run->color, {x, y});
			for(const char32_t code : piece)
				x += the<Fonts>().characterWidth(code, style.bold) * style.size;
			at += piece.size();
		}
		y -= options.line_size.height;
	}
}

void HtmlText::addPiece(std::u32string_view glyphs, const std::string &color, Vec2 middleLeft)
{
	auto &label = addNew<Label>(encodeUtf8(glyphs), TextStyle{.size = options.size, .outline = options.outline});
	const Rgb pure = findColor(color);
	label.setColor(options.paper ? colorOnLightBackground(pure) : colorOnDarkBackground(pure));
	label.setAnchor({0, 0.5f});
	label.setPosition(middleLeft);
}
