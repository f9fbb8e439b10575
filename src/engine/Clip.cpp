#include "engine/Clip.h"
#include "engine/Painter.h"

Clip::Clip(std::shared_ptr<Node> stencil, bool inverted) : stencil(std::move(stencil)), inverted(inverted) {}

void Clip::visitBelow(Painter &painter, const Transform &world)
{
	if(!stencil || !painter.beginStencil(inverted))
		return Node::visitBelow(painter, world);
	stencil->drawOn(painter, world);
	painter.beginStenciled();
	Node::visitBelow(painter, world);
	painter.endStenciled();
}

void ClipBox::visitBelow(Painter &painter, const Transform &world)
{
	const Rect box = {0, 0, size().width, size().height};
	if(world.b == 0 && world.c == 0) {
		const Rect before = painter.clipTo(world.apply(box));
		Node::visitBelow(painter, world);
		return painter.setClip(before);
	}
	if(!painter.beginStencil(false))
		return Node::visitBelow(painter, world);
	painter.rectangle(box, world, {});
	painter.beginStenciled();
	Node::visitBelow(painter, world);
	painter.endStenciled();
}
