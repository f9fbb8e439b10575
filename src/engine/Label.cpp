#include "engine/Label.h"
#include "engine/Fonts.h"
#include "engine/Glyphs.h"
#include "engine/Painter.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"

namespace {
float shareOf(Align align)
{
	return align == Align::start ? 0 : align == Align::middle ? 0.5f : 1;
}
}

Label::Label(const std::string &text, TextStyle style) : shown(text), given(style)
{
	setAnchor({0.5f, 0.5f});
	arrange();
}

void Label::setText(const std::string &to)
{
	if(to == shown)
		return;
	shown = to;
	arrange();
}

void Label::setStyle(TextStyle to)
{
	given = to;
	arrange();
}

void Label::setWrap(float width)
{
	wrap = width;
	arrange();
}

void Label::setMost(float width)
{
	most = width;
	arrange();
}

void Label::setBox(Size to, Align newAcross, Align newDown)
{
	box = to;
	across = newAcross;
	down = newDown;
	arrange();
}

void Label::setAlign(Align to)
{
	across = to;
}

void Label::arrange()
{
	look = given;
	if(const float wide = most > 0 ? textWidth(shown, look) : 0; wide > most) {
		look.size *= most / wide;
		look.space *= most / wide;
	}
	lines = breakText(decodeUtf8(shown), look, box.width > 0 ? box.width : wrap);
	const float high = lineHeight(look);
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
float Label::sharpness(const Transform &world, float pixelsPerUnit)
{
	constexpr float READABLE = 0.2f;
	const float scale = std::hypot(world.a, world.b) * pixelsPerUnit;
	if(sharp == 0)
		sharp = std::max(scale, pixelsPerUnit);
	else if(std::abs(scale - lastScale) < 1e-4f && scale > READABLE * pixelsPerUnit)
		sharp = scale;
	lastScale = scale;
	return sharp;
}

void Label::draw(Painter &painter, const Transform &world)
{
	if(shown.empty() || !shownOpacity() ||
	   !painter.sees({-look.size, -look.size, size().width + 2 * look.size, size().height + 2 * look.size}, world))
		return;
	sharpness(world, painter.pixelsPerUnit());
	Transform at = world;
	if(world.b == 0 && world.c == 0) { // align text with whole pixels unless it is rotated
		at.tx = std::round(world.tx * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
		at.ty = std::round(world.ty * painter.pixelsPerUnit()) / painter.pixelsPerUnit();
	}
	if(look.outline > 0)
		drawLines(painter, at, look.outline);
	drawLines(painter, at, 0);
}

void Label::drawLines(Painter &painter, const Transform &world, float outline)
{
	auto &fonts = the<Fonts>();
	auto &glyphs = the<Glyphs>();
	const Paint paint{outline > 0 ? look.outlineColor : color(), shownOpacity()};
	const float high = lineHeight(look);
	float top = size().height - (size().height - high * lines.size()) * shareOf(down);
	for(const TextLine &line : lines) {
		const float base = std::round((top - high + Fonts::BASE * look.size) * sharp);
		float pen = (size().width - line.width) * shareOf(across);
		top -= high;
		for(char32_t code : line.glyphs) {
			const Glyph &glyph = glyphs.find(code, look.bold, look.size * sharp, outline * sharp);
			const Vec2 corner = Vec2{std::round(pen * sharp), base} + glyph.corner;
			pen += fonts.advance(code, look.bold) * look.size + look.space;
			if(glyph.block)
				painter.stamp(glyph.block->page, glyph.part,
							  {corner.x / sharp, corner.y / sharp, glyph.part.width / sharp, glyph.part.height / sharp},
							  world, paint);
		}
	}
}
