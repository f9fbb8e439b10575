#include "engine/Label.h"
#include "engine/Fonts.h"
#include "engine/Glyphs.h"
#include "engine/Painter.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"

namespace {
// The share of the free space that lies before an aligned text.
float alignmentShare(Align align)
{
	switch(align) {
	case Align::start: return 0;
	case Align::middle: return 0.5f;
	case Align::end: return 1;
	}
	return 0;
}
}

Label::Label(const std::string &text, TextStyle style) : shownText(text), requestedStyle(style)
{
	setAnchor({0.5f, 0.5f});
	layOutLines();
}

void Label::setText(const std::string &to)
{
	if(to == shownText)
		return;
	shownText = to;
	layOutLines();
}

void Label::setStyle(TextStyle to)
{
	requestedStyle = to;
	layOutLines();
}

void Label::setWrapWidth(float width)
{
	wrapWidth = width;
	layOutLines();
}

void Label::setMaxWidth(float width)
{
	maxWidth = width;
	layOutLines();
}

void Label::setFixedSize(Size to, Align horizontal, Align vertical)
{
	fixedSize = to;
	horizontalAlign = horizontal;
	verticalAlign = vertical;
	layOutLines();
}

void Label::setAlign(Align to)
{
	horizontalAlign = to;
}

void Label::layOutLines()
{
	shrunkStyle = requestedStyle;
	const float fullWidth = maxWidth > 0 ? textWidth(shownText, shrunkStyle) : 0;
	if(fullWidth > maxWidth) {
		shrunkStyle.size *= maxWidth / fullWidth;
		shrunkStyle.space *= maxWidth / fullWidth;
	}

	lines = breakIntoLines(decodeUtf8(shownText), shrunkStyle, fixedSize.width > 0 ? fixedSize.width : wrapWidth);
	const float heightPerLine = lineHeight(shrunkStyle);
	if(fixedSize.height > 0) {
		constexpr float TOLERANCE = 0.3f; // the last line may extend beyond the box by this share of its height
		const float maxLines = std::max(1.f, fixedSize.height / heightPerLine + TOLERANCE);
		if(maxLines < lines.size())
			lines.resize(size_t(maxLines));
	}

	float widest = 0;
	for(auto &line : lines)
		widest = std::max(widest, line.width);
	setSize({fixedSize.width > 0 ? fixedSize.width : widest,
			 fixedSize.height > 0 ? fixedSize.height : heightPerLine * lines.size()});
}

// Chooses the resolution at which the glyphs are rendered. While the text grows or shrinks, the existing glyphs are
// only stretched. New ones are rendered when its size stays the same for a frame. A text that is too small to read
// keeps its glyphs, since it is about to grow.
void Label::updateGlyphScale(const Transform &world, float pixelsPerUnit)
{
	constexpr float MIN_READABLE_SCALE = 0.2f, SAME_SCALE = 1e-4f;
	const float scale = std::hypot(world.a, world.b) * pixelsPerUnit;
	const bool isUnchanged = std::abs(scale - lastScale) < SAME_SCALE;
	const bool isReadable = scale > MIN_READABLE_SCALE * pixelsPerUnit;
	const bool isFirstFrame = glyphScale == 0;
	if(isFirstFrame)
		glyphScale = std::max(scale, pixelsPerUnit);
	else if(isUnchanged && isReadable)
		glyphScale = scale;
	lastScale = scale;
}

void Label::draw(Painter &painter, const Transform &world)
{
	if(shownText.empty() || !effectiveOpacity())
		return;
	const float margin = shrunkStyle.size; // letters may extend beyond the content box
	const Rect area{-margin, -margin, size().width + 2 * margin, size().height + 2 * margin};
	if(!painter.isVisible(area, world))
		return;

	updateGlyphScale(world, painter.pixelsPerUnit());
	Transform alignedWorld = world;
	const bool isUpright = world.b == 0 && world.c == 0;
	if(isUpright) { // align the text with whole pixels
		alignedWorld.tx = std::round(world.tx * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
		alignedWorld.ty = std::round(world.ty * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
	}
	if(shrunkStyle.outline > 0)
		drawLines(painter, alignedWorld, shrunkStyle.outline);
	drawLines(painter, alignedWorld, 0);
}

void Label::drawLines(Painter &painter, const Transform &world, float outline)
{
	auto &fonts = the<Fonts>();
	auto &glyphs = the<Glyphs>();
	const Paint paint{outline > 0 ? shrunkStyle.outlineColor : color(), effectiveOpacity()};
	const float heightPerLine = lineHeight(shrunkStyle);
	float lineTop = size().height - (size().height - heightPerLine * lines.size()) * alignmentShare(verticalAlign);
	for(const TextLine &line : lines) {
		const float baseline = lineTop - heightPerLine + Fonts::BASE * shrunkStyle.size;
		const float baselinePixel = std::round(baseline * glyphScale);
		float x = (size().width - line.width) * alignmentShare(horizontalAlign);
		for(char32_t character : line.glyphs) {
			const Glyph &glyph =
				glyphs.get(character, shrunkStyle.bold, shrunkStyle.size * glyphScale, outline * glyphScale);
			const Vec2 cornerPixel = Vec2{std::round(x * glyphScale), baselinePixel} + glyph.corner;
			if(glyph.place) {
				const Rect glyphArea{cornerPixel.x / glyphScale, cornerPixel.y / glyphScale,
									 glyph.part.width / glyphScale, glyph.part.height / glyphScale};
				painter.drawFromPage(glyph.place->page, glyph.part, glyphArea, world, paint);
			}
			x += fonts.characterWidth(character, shrunkStyle.bold) * shrunkStyle.size + shrunkStyle.space;
		}
		lineTop -= heightPerLine;
	}
}
