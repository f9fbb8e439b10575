#include "ui/Redraw.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/ListItem.h"

namespace {
// Lists the texts and pictures below a node, without animations and without the pressed state of buttons.
void describeContents(const Node &node, std::string &description)
{
	const bool isInButton = dynamic_cast<const MenuItem *>(&node);
	for(Node *child : node.children()) {
		if(const auto *button = dynamic_cast<MenuItem *>(child))
			description += button->isEnabled() ? "\n+" : "\n-";
		if(!child->visible() || dynamic_cast<Armature *>(child))
			continue;

		const auto *sprite = dynamic_cast<Sprite *>(child);
		if(const auto *label = dynamic_cast<Label *>(child)) {
			const bool mayBeCountdown = label->hasActions();
			description += '\n' + (mayBeCountdown ? "" : label->text());
		} else if(sprite && sprite->frame() && !isInButton) {
			const auto &frame = *sprite->frame();
			description += '\n' + frame.picture + std::to_string(frame.part.x) + ' ' + std::to_string(frame.part.y);
		}
		describeContents(*child, description);
	}
}

// Describes the list row that contains the button. Outside of lists, describes the button's parent node, or the node
// itself if it is a card or icon that takes taps.
std::string describeSurroundings(const Node &button)
{
	const Node *row = dynamic_cast<const MenuItem *>(&button) ? button.parent() : &button;
	// The tag tells rows apart that differ only in their animations.
	std::string description = row ? std::to_string(row->tag) : "";
	for(const Node *ancestor = row; ancestor; ancestor = ancestor->parent())
		if(dynamic_cast<const ListItem *>(ancestor)) {
			row = ancestor;
			break;
		}
	if(row)
		describeContents(*row, description);
	return description;
}

// Returns the button in front, if several are at this position.
Node *findButtonAt(const Node &root, Vec2 position)
{
	const auto children = root.children();
	for(auto it = children.rbegin(); it != children.rend(); ++it) {
		Node &child = **it;
		if(Node *button = findButtonAt(child, position))
			return button;
		if(!child.canBeTouchedAt(position))
			continue;
		if(dynamic_cast<MenuItem *>(&child) || Button::hasTapHandler(child))
			return &child;
	}
	return nullptr;
}

bool isHeld(const Node &button)
{
	constexpr float MAX_MOVEMENT = 10; // a finger that has moved further is dragging
	if(const auto *item = dynamic_cast<const MenuItem *>(&button))
		return item->isPressed();
	const auto touch = the<TouchDispatcher>().findTouchOn(button);
	return touch && touch->at.distance(touch->start) < MAX_MOVEMENT;
}
}

void redraw(Node &place, const std::function<void()> &draw)
{
	auto &touches = the<TouchDispatcher>();
	const auto touch = touches.findTouchOn(place);
	Node *oldButton = touch ? findButtonAt(place, touch->start) : nullptr;
	if(!oldButton || !isHeld(*oldButton) || isLastTapImpatient())
		return draw();

	const std::string oldSurroundings = describeSurroundings(*oldButton);
	// `draw` may remove the button and its surroundings, which are still needed below.
	const auto keptButton = oldButton->shared_from_this(), keptPlace = place.shared_from_this();
	draw();

	const Node *newButton = findButtonAt(place, touch->start);
	if(!newButton || newButton != findButtonAt(*the<Theatre>().stage(), touch->start)) // an alert may cover it now
		return;
	if(isHeld(*newButton) || newButton->name != oldButton->name)
		return;
	if(describeSurroundings(*newButton) != oldSurroundings)
		return;

	// End the touch of the removed button. A lesson that waits for this tap must not count it as done.
	touches.cancelTouchesOn(*oldButton);
	touches.beginTouch(touch->finger, touch->start);
}
