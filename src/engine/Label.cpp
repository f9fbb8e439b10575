#include "engine/Label.h"
#include "engine/Fonts.h"
#include "engine/Glyphs.h"
#include "engine/Painter.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"

namespace {
float alignmentShare(Align align)
{
	return align == Align::start ? 0 : align == Align::middle ? 0.5f : 1;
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
	wrap = width;
	layOutLines();
}

void Label::setMaxWidth(float width)
{
	most = width;
	layOutLines();
}

void Label::setFixedSize(Size to, Align newAcross, Align newDown)
{
	box = to;
	horizontalAlign = newAcross;
	verticalAlign = newDown;
	layOutLines();
}

void Label::setAlign(Align to)
{
	horizontalAlign = to;
}

void Label::layOutLines()
{
	shrunkStyle = requestedStyle;
	if(const float wide = most > 0 ? textWidth(shownText, shrunkStyle) : 0; wide > most) {
		shrunkStyle.size *= most / wide;
		shrunkStyle.space *= most / wide;
	}
	lines = breakIntoLines(decodeUtf8(shownText), shrunkStyle, box.width > 0 ? box.width : wrap);
	const float high = lineHeight(shrunkStyle);
	if(const float fitting = std::max(1.f, box.height / high + 0.3f); box.height > 0 && fitting < lines.size())
		lines.resize(size_t(fitting));
	float widest = 0;
	for(auto &line : lines)
		widest = std::max(widest, line.width);
	setSize({box.width > 0 ? box.width : widest, box.height > 0 ? box.height : high * lines.size()});
}

// Chooses the resolution at which the glyphs are rendered. While the text grows or shrinks, the existing glyphs are
// only stretched. New ones are rendered when its size stays the same for a frame. A text that is too small to read
// keeps its glyphs, since it is about to grow.
float Label::updateGlyphScale(const Transform &world, float pixelsPerUnit)
{
	constexpr float READABLE = 0.2f;
	const float scale = std::hypot(world.a, world.b) * pixelsPerUnit;
	if(glyphScale == 0)
		glyphScale = std::max(scale, pixelsPerUnit);
	else if(std::abs(scale - lastScale) < 1e-4f && scale > READABLE * pixelsPerUnit)
		glyphScale = scale;
	lastScale = scale;
	return glyphScale;
}

void Label::draw(Painter &painter, const Transform &world)
{
	if(shownText.empty() || !effectiveOpacity() ||
	   !painter.isVisible({-shrunkStyle.size, -shrunkStyle.size, size().width + 2 * shrunkStyle.size,
						   size().height + 2 * shrunkStyle.size},
						  world))
		return;
	updateGlyphScale(world, painter.pixelsPerUnit());
	Transform at = world;
	if(world.b == 0 && world.c == 0) { // align text with whole pixels unless it is rotated
		at.tx = std::round(world.tx * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
		at.ty = std::round(world.ty * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
	}
	if(shrunkStyle.outline > 0)
		drawLines(painter, at, shrunkStyle.outline);
	drawLines(painter, at, 0);
}

void Label::drawLines(Painter &painter, const Transform &world, float outline)
{
	auto &fonts = the<Fonts>();
	auto &glyphs = the<Glyphs>();
	const Paint paint{outline > 0 ? shrunkStyle.outlineColor : color(), effectiveOpacity()};
	const float high = lineHeight(shrunkStyle);
	float top = size().height - (size().height - high * lines.size()) * alignmentShare(verticalAlign);
	for(const TextLine &line : lines) {
		const float base = std::round((top - high + Fonts::BASE * shrunkStyle.size) * glyphScale);
		float pen = (size().width - line.width) * alignmentShare(horizontalAlign);
		top -= high;
		for(char32_t code : line.glyphs) {
			const Glyph &glyph =
				glyphs.get(code, shrunkStyle.bold, shrunkStyle.size * glyphScale, outline * glyphScale);
			const Vec2 corner = Vec2{std::round(pen * glyphScale), base} + glyph.corner;
			pen += fonts.characterWidth(code, shrunkStyle.bold) * shrunkStyle.size + shrunkStyle.space;
			if(glyph.block)
				painter.drawFromPage(glyph.block->page, glyph.part,
									 {corner.x / glyphScale, corner.y / glyphScale, glyph.part.width / glyphScale,
									  glyph.part.height / glyphScale},
									 world, paint);
		}
	}
}
