#include "engine/Sprite.h"
#include "engine/Painter.h"
#include "engine/Runtime.h"

Sprite::Sprite()
{
	setAnchor({0.5f, 0.5f});
}

Sprite::Sprite(const std::string &frameOrFile) : Sprite()
{
	setFrame(frameOrFile);
}

bool Sprite::setFrame(const std::string &frameOrFile)
{
	const FramePtr found = the<Frames>().findOrLoad(frameOrFile);
	if(found)
		setFrame(found);
	else
		the<Frames>().reportMissing(frameOrFile);
	return found != nullptr;
}

void Sprite::setFrame(FramePtr to)
{
	shown = std::move(to);
	if(shown)
		setSize(shown->full);
}

void Sprite::stretchTo(Size newSize)
{
	setSize(newSize);
}

void Sprite::setMirrored(bool x, bool y)
{
	mirrorX = x;
	mirrorY = y;
}

Paint Sprite::currentPaint() const
{
	return {color(), effectiveOpacity(), grey, additive};
}

Transform Sprite::applyMirroring(const Transform &world) const
{
	if(!mirrorX && !mirrorY)
		return world;
	return world * Transform{mirrorX ? -1.f : 1.f,		 0, 0, mirrorY ? -1.f : 1.f, mirrorX ? size().width : 0,
							 mirrorY ? size().height : 0};
}

void Sprite::draw(Painter &painter, const Transform &world)
{
	if(shown && effectiveOpacity())
		painter.drawPicture(*shown, bounds(), applyMirroring(world), currentPaint());
}

// ---------------------------------------------------------------- panels, drawn in nine pieces

Panel::Panel(const std::string &frame, Size size, Insets borders) : borders(borders)
{
	Sprite::setFrame(frame);
	if(size.width > 0)
		setSize(size);
}

void Panel::setFrame(FramePtr to)
{
	const Size kept = size();
	Sprite::setFrame(std::move(to));
	if(kept.width > 0)
		setSize(kept);
}

void Panel::draw(Painter &painter, const Transform &world)
{
	if(!shown || !effectiveOpacity())
		return;
	const Insets &edge = borders.isAnySet() ? borders : shown->insets;
	const Size &whole = shown->full;
	// If the panel is smaller than its borders, they are scaled down.
	const float across = std::min(1.f, size().width / std::max(1.f, edge.left + edge.right));
	const float up = std::min(1.f, size().height / std::max(1.f, edge.top + edge.bottom));
	// If the picture extends beyond the frame, for example with a shadow, it also extends beyond the panel.
	const float left = std::max(0.f, -shown->trimmed.x), top = std::max(0.f, -shown->trimmed.y);
	const float right = std::max(0.f, shown->trimmed.x + shown->part.width - whole.width);
	const float bottom = std::max(0.f, shown->trimmed.y + shown->part.height - whole.height);
	const float columns[] = {-left, edge.left, whole.width - edge.right, whole.width + right};
	const float rows[] = {-top, edge.top, whole.height - edge.bottom, whole.height + bottom};
	const float xs[] = {-left * across, edge.left * across, size().width - edge.right * across,
						size().width + right * across};
	const float ys[] = {size().height + top * up, size().height - edge.top * up, edge.bottom * up, -bottom * up};
	const Transform place = applyMirroring(world);
	for(int row = 0; row < 3; row++)
		for(int column = 0; column < 3; column++) {
			const Rect from = {columns[column], rows[row], columns[column + 1] - columns[column],
							   rows[row + 1] - rows[row]};
			const Rect onto = {xs[column], ys[row + 1], xs[column + 1] - xs[column], ys[row] - ys[row + 1]};
			if(onto.width > 0 && onto.height > 0)
				painter.drawPicturePart(*shown, from, onto, place, currentPaint());
		}
}

void scaleToCover(Sprite &backdrop, Size area)
{
	const Size its = backdrop.size();
	backdrop.setPosition(area.width * backdrop.anchor().x, area.height * backdrop.anchor().y);
	if(its.width > 0 && its.height > 0)
		backdrop.setScale(std::max(area.width / its.width, area.height / its.height));
}
