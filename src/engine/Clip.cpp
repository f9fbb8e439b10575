#include "engine/Clip.h"
#include "engine/Painter.h"

Clip::Clip(std::shared_ptr<Node> stencil, bool inverted) : inverted(inverted)
{
	setStencil(std::move(stencil));
}

void Clip::setStencil(std::shared_ptr<Node> to)
{
	if(stencil && stencil->parent() == this)
		stencil->remove();
	stencil = std::move(to);
	if(!stencil)
		return;
	add(stencil); // as a child of this node, its actions run
	drawMyself(*stencil);
}

void Clip::drawAll(Painter &painter, const Transform &world)
{
	if(!stencil || !painter.beginStencil(inverted))
		return Node::drawAll(painter, world);
	stencil->drawOn(painter, world);
	painter.beginStenciled();
	Node::drawAll(painter, world);
	painter.endStenciled();
}

void ClipBox::drawAll(Painter &painter, const Transform &world)
{
	if(world.b == 0 && world.c == 0) {
		const Rect before = painter.clipTo(world.apply(bounds()));
		Node::drawAll(painter, world);
		return painter.setClip(before);
	}
	if(!painter.beginStencil(false))
		return Node::drawAll(painter, world);
	painter.rectangle(bounds(), world, {});
	painter.beginStenciled();
	Node::drawAll(painter, world);
	painter.endStenciled();
}
