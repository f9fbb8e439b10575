/*
 * Wraps the normal drawing of the children in the painter's clipping, with a stencil node as the
 * shape for Clip and the node's own box for ClipBox.
 */
#include "engine/Clip.h"
#include "engine/Painter.h"

Clip::Clip(std::shared_ptr<Node> stencil, bool inverted) : inverted(inverted)
{
	setStencil(std::move(stencil));
}

void Clip::setStencil(std::shared_ptr<Node> newStencil)
{
	// Another node may have adopted the old stencil by now, and then it stays there.
	if(stencil && stencil->parent() == this)
		stencil->remove();
	stencil = std::move(newStencil);
	if(!stencil)
		return;
	add(stencil); // the stencil's actions only run if it is in the tree
	excludeFromDrawing(*stencil);
}

void Clip::drawWithChildren(Painter &painter, const Transform &world)
{
	const auto drawContent = [&] { Node::drawWithChildren(painter, world); };
	if(stencil)
		painter.drawClipped(
			inverted, [&] { stencil->drawOn(painter, world); }, drawContent);
	else
		drawContent();
}

void ClipBox::drawWithChildren(Painter &painter, const Transform &world)
{
	// With b and c at 0 the box is only moved and scaled, so clipTo can take it as a rectangle.
	const bool isUpright = world.b == 0 && world.c == 0;
	if(isUpright) {
		const Rect outerClip = painter.clipTo(world.apply(bounds()));
		Node::drawWithChildren(painter, world);
		painter.setClip(outerClip);
		return;
	}

	constexpr bool INVERTED = false;
	painter.drawClipped(
		INVERTED, [&] { painter.drawRectangle(bounds(), world, {}); }, [&] { Node::drawWithChildren(painter, world); });
}
