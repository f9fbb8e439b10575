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
// What a button must have in common with the one that takes its place, so that both are the same for the player. Rows
// have no ids, so they are recognised by what they show.
struct Identity {
	std::string name;
	int holderTag = 0; // tells icons apart that differ only in their animations
	std::vector<std::string> rowContents;

	bool operator==(const Identity &) const = default;
};

// Lists the texts and pictures below a node, and which buttons are enabled. Animations, countdowns and the pressed
// state of buttons are left out, because they may change while the finger is down.
void listContents(const Node &node, std::vector<std::string> &contents)
{
	const bool isInButton = dynamic_cast<const MenuItem *>(&node);
	for(Node *child : node.children()) {
		if(const auto *button = dynamic_cast<MenuItem *>(child))
			contents.push_back(button->isEnabled() ? "enabled" : "disabled");
		const bool isAnimation = dynamic_cast<Armature *>(child);
		if(!child->visible() || isAnimation)
			continue;

		const auto *label = dynamic_cast<Label *>(child);
		const auto *sprite = dynamic_cast<Sprite *>(child);
		if(label) {
			const bool mayBeCountdown = label->hasActions();
			contents.push_back(mayBeCountdown ? "" : label->text());
		} else if(sprite && sprite->frame() && !isInButton) {
			const auto &frame = *sprite->frame();
			contents.push_back(frame.picture + std::to_string(frame.part.x) + ' ' + std::to_string(frame.part.y));
		}
		listContents(*child, contents);
	}
}

// Returns the list row that contains the node, or the node itself if it isn't in a list.
const Node &findRow(const Node &node)
{
	for(const Node *ancestor = &node; ancestor; ancestor = ancestor->parent())
		if(dynamic_cast<const ListItem *>(ancestor))
			return *ancestor;
	return node;
}

Identity identify(const Node &button)
{
	Identity identity{.name = button.name};
	const bool isCardOrIcon = !dynamic_cast<const MenuItem *>(&button); // takes taps without a button in it
	const Node *holder = isCardOrIcon ? &button : button.parent();
	if(holder) {
		identity.holderTag = holder->tag;
		listContents(findRow(*holder), identity.rowContents);
	}
	return identity;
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
	if(!oldButton || !isHeld(*oldButton))
		return draw();
	if(isLastTapImpatient()) // `draw` may show what the first tap has done, so the repeated one must not go on
		return draw();

	const Identity oldIdentity = identify(*oldButton);
	// `draw` may remove the button and its surroundings, which are still needed below.
	const auto keptButton = oldButton->shared_from_this(), keptPlace = place.shared_from_this();
	draw();

	const Node *newButton = findButtonAt(place, touch->start);
	if(!newButton || newButton != findButtonAt(*the<Theatre>().stage(), touch->start)) // an alert may cover it now
		return;
	if(isHeld(*newButton) || identify(*newButton) != oldIdentity)
		return;

	// End the touch of the removed button. A lesson that waits for this tap must not count it as done.
	touches.cancelTouchesOn(*oldButton);
	touches.beginTouch(touch->finger, touch->start);
}
