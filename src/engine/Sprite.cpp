/*
 * Draws frames of sprite sheets, either in one piece or as a panel of nine pieces. Setting a frame
 * by name ends in the virtual setFrame that takes a pointer, which lets a panel keep its size
 * where a plain sprite takes on the size of the frame. Both kinds share the paint and the
 * mirroring, and draw nothing without a frame or at zero opacity.
 */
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
	// A null frame leaves the size as it was.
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
	// Flipping alone would move the picture out of its bounds, so it is shifted back by its size:
	// at width 100, x = 10 lands on 90.
	Transform mirroring;
	if(mirrorX) {
		mirroring.a = -1;
		mirroring.tx = size().width;
	}
	if(mirrorY) {
		mirroring.d = -1;
		mirroring.ty = size().height;
	}
	return world * mirroring;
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
	// Has to be read first, since the call below overwrites the size.
	const Size oldSize = size();
	Sprite::setFrame(std::move(to));
	if(oldSize.width > 0)
		setSize(oldSize);
}

void Panel::draw(Painter &painter, const Transform &world)
{
	if(!shown || !effectiveOpacity())
		return;
	// One set border is enough to replace all those of the frame; the two sources aren't mixed.
	const Insets &inset = borders.isAnySet() ? borders : shown->insets;
	const Size &full = shown->full;
	// If the panel is smaller than its borders, they are scaled down.
	const float scaleX = std::min(1.f, size().width / std::max(1.f, inset.left + inset.right));
	// With borders of 20 and 20, a height of 30 gives 0.75. Both borders shrink to 15 and the
	// middle row gets no height.
	const float scaleY = std::min(1.f, size().height / std::max(1.f, inset.top + inset.bottom));
	// If the picture extends beyond the frame, for example with a shadow, it also extends beyond the panel.
	const float extraLeft = std::max(0.f, -shown->trimmed.x), extraTop = std::max(0.f, -shown->trimmed.y);
	// If the picture starts at -4 and is 110 wide in a frame of 100, it extends by 4 on the left
	// and 6 on the right.
	const float extraRight = std::max(0.f, shown->trimmed.x + shown->part.width - full.width);
	const float extraBottom = std::max(0.f, shown->trimmed.y + shown->part.height - full.height);

	// The edges of the nine pieces, from left to right and from top to bottom: first in the frame with y pointing down,
	// then in the panel with y pointing up.
	const float frameXs[] = {-extraLeft, inset.left, full.width - inset.right, full.width + extraRight};
	const float frameYs[] = {-extraTop, inset.top, full.height - inset.bottom, full.height + extraBottom};
	// With borders of 20 and no shadow, a frame 100 wide is cut at 0, 20, 80 and 100, and a panel
	// 300 wide at 0, 20, 280 and 300. Only the middle column is stretched.
	const float panelXs[] = {-extraLeft * scaleX, inset.left * scaleX, size().width - inset.right * scaleX,
							 size().width + extraRight * scaleX};
	const float panelYs[] = {size().height + extraTop * scaleY, size().height - inset.top * scaleY,
							 inset.bottom * scaleY, -extraBottom * scaleY};

	const Transform mirroredWorld = applyMirroring(world);
	for(int row = 0; row < 3; row++)
		for(int column = 0; column < 3; column++) {
			const Rect framePart = {frameXs[column], frameYs[row], frameXs[column + 1] - frameXs[column],
									frameYs[row + 1] - frameYs[row]};
			// panelYs falls from row to row, so the lower edge of a piece is the next entry.
			const Rect panelPart = {panelXs[column], panelYs[row + 1], panelXs[column + 1] - panelXs[column],
									panelYs[row] - panelYs[row + 1]};
			if(panelPart.width > 0 && panelPart.height > 0)
				painter.drawPicturePart(*shown, framePart, panelPart, mirroredWorld, currentPaint());
		}
}

void scaleToCover(Sprite &backdrop, Size area)
{
	backdrop.setPosition(area.width * backdrop.anchor().x, area.height * backdrop.anchor().y);
	const Size size = backdrop.size();
	// The larger ratio leaves no gap: a 200 x 100 picture in a 400 x 300 area is scaled by 3, not
	// 2, and loses 200 of its width.
	if(size.width > 0 && size.height > 0)
		backdrop.setScale(std::max(area.width / size.width, area.height / size.height));
}
