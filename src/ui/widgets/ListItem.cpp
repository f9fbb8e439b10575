/*
 * Fills and empties one cell, marks it as selected, and passes its clicks on to its list.
 */
#include "ui/widgets/ListItem.h"
#include "ui/widgets/ListView.h"

ListItem::ListItem(ListView &list, int index, Size size) : list(list), index(index)
{
	tag = index;
	setSize(size);
}

Layout &ListItem::load(const std::string &path, Layout::Handlers handlers)
{
	form = Layout::load(path, std::move(handlers), size());
	// The cell's origin is its middle, so in a cell of 100 x 40 the layout starts at (-50, -20).
	form->root()->setPosition(bounds().x, bounds().y);
	add(form->root());
	selectedBox = form->find("selectedBox");
	return *form;
}

void ListItem::clear()
{
	removeChildren();
	// Points into the layout released below, so it must not outlive it.
	selectedBox = nullptr;
	form = nullptr;
}

void ListItem::setSelectedBoxVisible(bool visible)
{
	Node *tagged = findChild(ListView::SELECTED_BOX_TAG);
	if(Node *frame = tagged ? tagged : selectedBox)
		frame->setVisible(visible);
}

void ListItem::onClick(bool byCode)
{
	list.onClick(*this, byCode);
}
