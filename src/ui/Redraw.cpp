#include "ui/Redraw.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "ui/NodeTools.h"
#include "ui/widgets/ListItem.h"

namespace {
// Words and pictures, without what moves by itself and how a finger changes a button.
void describe(const Node &node, std::string &looks)
{
	const bool isButton = dynamic_cast<const MenuItem *>(&node);
	for(Node *part : node.children()) {
		if(const auto *button = dynamic_cast<MenuItem *>(part))
			looks += button->enabled() ? "\n+" : "\n-";
		if(!part->visible() || dynamic_cast<Armature *>(part))
			continue;
		if(const auto *label = dynamic_cast<Label *>(part))
			looks += '\n' + label->text();
		else if(const auto *sprite = dynamic_cast<Sprite *>(part); sprite && sprite->frame() && !isButton)
			looks += '\n' + sprite->frame()->picture + std::to_string(sprite->frame()->part.x) + ' ' +
					 std::to_string(sprite->frame()->part.y);
		describe(*part, looks);
	}
}

// Its row, or what else it stands on.
std::string looksRound(const MenuItem &button)
{
	const Node *row = button.parent();
	for(const Node *above = row; above; above = above->parent())
		if(dynamic_cast<const ListItem *>(above)) {
			row = above;
			break;
		}
	std::string looks;
	if(row)
		describe(*row, looks);
	return looks;
}

MenuItem *buttonAt(const Node &place, Vec2 at)
{
	const auto parts = place.children();
	for(auto it = parts.rbegin(); it != parts.rend(); ++it) {
		if(MenuItem *found = buttonAt(**it, at))
			return found;
		if(auto *button = dynamic_cast<MenuItem *>(*it); button && button->touchedAt(at))
			return button;
	}
	return nullptr;
}
}

void redraw(Node &place, const std::function<void()> &draw)
{
	auto &touches = the<TouchDispatcher>();
	const auto touch = touches.touchOn(place);
	const MenuItem *before = touch ? buttonAt(place, touch->start) : nullptr;
	if(!before || !before->isHeld() || tapsAgain())
		return draw();
	const std::string looks = looksRound(*before);
	const auto old = before->shared_from_this();
	draw();
	const MenuItem *now = buttonAt(place, touch->start);
	if(!now || now->isHeld() || now->name != before->name || looksRound(*now) != looks)
		return;
	touches.endOn(*old); // it is gone; a lesson that waits for this tap doesn't take it for done
	touches.begin(touch->finger, touch->start);
}
