#include "ui/Redraw.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/ListItem.h"

namespace {
// Lists the texts and pictures below a node, without animations and without the pressed state of buttons.
void describeContents(const Node &node, std::string &looks)
{
	const bool isButton = dynamic_cast<const MenuItem *>(&node);
	for(Node *part : node.children()) {
		if(const auto *button = dynamic_cast<MenuItem *>(part))
			looks += button->isEnabled() ? "\n+" : "\n-";
		if(!part->visible() || dynamic_cast<Armature *>(part))
			continue;
		if(const auto *label = dynamic_cast<Label *>(part))
			looks += '\n' + (label->hasActions() ? "" : label->text()); // a label with an action may be a countdown
		else if(const auto *sprite = dynamic_cast<Sprite *>(part); sprite && sprite->frame() && !isButton)
			looks += '\n' + sprite->frame()->picture + std::to_string(sprite->frame()->part.x) + ' ' +
					 std::to_string(sprite->frame()->part.y);
		describeContents(*part, looks);
	}
}

// Describes the list row that contains the button. Outside of lists, describes the button's parent node, or the node
// itself if it is a card or icon that takes taps.
std::string describeSurroundings(const Node &button)
{
	const Node *row = dynamic_cast<const MenuItem *>(&button) ? button.parent() : &button;
	// The tag tells rows apart that differ only in their animations.
	std::string looks = row ? std::to_string(row->tag) : "";
	for(const Node *above = row; above; above = above->parent())
		if(dynamic_cast<const ListItem *>(above)) {
			row = above;
			break;
		}
	if(row)
		describeContents(*row, looks);
	return looks;
}

Node *findButtonAt(const Node &place, Vec2 at)
{
	const auto parts = place.children();
	for(auto it = parts.rbegin(); it != parts.rend(); ++it) {
		if(Node *found = findButtonAt(**it, at))
			return found;
		if((*it)->canBeTouchedAt(at) && (dynamic_cast<MenuItem *>(*it) || Button::hasTapHandler(**it)))
			return *it;
	}
	return nullptr;
}

bool isHeld(const Node &button)
{
	constexpr float SLACK = 10; // a finger that has moved further is dragging
	if(const auto *item = dynamic_cast<const MenuItem *>(&button))
		return item->isPressed();
	const auto touch = the<TouchDispatcher>().findTouchOn(button);
	return touch && touch->at.distance(touch->start) < SLACK;
}
}

void redraw(Node &place, const std::function<void()> &draw)
{
	auto &touches = the<TouchDispatcher>();
	const auto touch = touches.findTouchOn(place);
	Node *before = touch ? findButtonAt(place, touch->start) : nullptr;
	if(!before || !isHeld(*before) || isRepeatedTap())
		return draw();
	const std::string looks = describeSurroundings(*before);
	const auto old = before->shared_from_this(), kept = place.shared_from_this(); // `draw` may remove them
	draw();
	const Node *now = findButtonAt(place, touch->start);
	if(!now || now != findButtonAt(*the<Theatre>().stage(), touch->start)) // an alert may cover it now
		return;
	if(isHeld(*now) || now->name != before->name || describeSurroundings(*now) != looks)
		return;
	// End the touch of the removed button. A lesson that waits for this tap must not count it as done.
	touches.cancelTouchesOn(*old);
	touches.beginTouch(touch->finger, touch->start);
}
