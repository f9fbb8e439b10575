#include "ui/PadFocus.h"
#include "engine/Controls.h"
#include "engine/Frames.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/ListView.h"
#include <algorithm>
#include <limits>
#include <utility>

namespace {
constexpr float SLIDER_STEP = 10; // how far one key press moves a slider
constexpr int SIMULATED_FINGER = 99; // a touch id that no real finger has
constexpr std::pair<const char *, Vec2> DIRECTIONS[] = {
	{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};

Vec2 worldMiddle(const Node &node)
{
	return getNodeWorldSpaceRect(node).middle();
}

bool reactsToTaps(Node &node)
{
	if(const auto *item = dynamic_cast<const MenuItem *>(&node)) {
		const auto *push = dynamic_cast<const PushButton *>(item);
		const bool hasHandler = item->onTap || (push && push->onTouchStage);
		return item->isEnabled() && hasHandler;
	}

	const auto *cell = dynamic_cast<const ListItem *>(&node);
	if(!cell)
		return dynamic_cast<const Slider *>(&node) || Button::hasTapHandler(node);
	const ListView &list = cell->get_list_view();
	const auto &options = list.m_parameters();
	// A list with both options switched off may still handle taps by `turnPagesBySwipes`. It can be recognised by its
	// selected cell.
	return options.enable_click || (!options.enable_scroll && list.get_selectedIndex());
}

bool canBeReached(Node &node)
{
	const Vec2 middle = worldMiddle(node);
	const Size window = the<Theatre>().visibleSize();
	const bool isInWindow = Rect{0, 0, window.width, window.height}.contains(middle);
	return isInWindow && node.canBeTouchedAt(middle) && reactsToTaps(node);
}

// Adds the visible nodes below `root` that meet the condition.
void collectNodes(const Node &root, std::vector<Node *> &found, bool (*condition)(Node &) = canBeReached)
{
	for(Node *child : root.children()) {
		if(!child->visible())
			continue;
		if(condition(*child))
			found.push_back(child);
		collectNodes(*child, found, condition);
	}
}

ListView *findEnclosingList(Node *node)
{
	while(node && !dynamic_cast<ListItem *>(node))
		node = node->parent();
	return node ? &static_cast<ListItem *>(node)->get_list_view() : nullptr;
}

ScrollView *findEnclosingScrollView(Node *node)
{
	while(node && !dynamic_cast<ScrollView *>(node))
		node = node->parent();
	return static_cast<ScrollView *>(node);
}

// The nearest node in a direction, or in any direction if `direction` is zero. To prefer nodes straight ahead,
// distances to the side count more.
Node *findNearest(const std::vector<Node *> &nodes, Vec2 start, Vec2 direction)
{
	constexpr float SIDE_WEIGHT = 2, MIN_DISTANCE = 1;
	const bool isAnyDirection = direction == Vec2();
	Node *nearest = nullptr;
	float shortestDistance = std::numeric_limits<float>::max();
	for(Node *node : nodes) {
		const Vec2 offset = worldMiddle(*node) - start;
		const float forward = offset.x * direction.x + offset.y * direction.y;
		const float toSide = std::abs(offset.x * direction.y) + std::abs(offset.y * direction.x);
		if(!isAnyDirection && forward <= MIN_DISTANCE)
			continue;

		const float distance = isAnyDirection ? offset.length() : forward + SIDE_WEIGHT * toSide;
		if(distance < shortestDistance) {
			shortestDistance = distance;
			nearest = node;
		}
	}
	return nearest;
}

// Looks for the next node of the current scroll view that is hidden in this direction, and scrolls until the node is
// visible. Returns the node, or null if there is none.
Node *scrollIntoView(Node *current, Node *next, Vec2 start, Vec2 direction)
{
	ScrollView *view = findEnclosingScrollView(current);
	if(!view || findEnclosingList(current) || findEnclosingScrollView(next) == view)
		return nullptr;

	std::vector<Node *> nodes;
	collectNodes(view->container(), nodes, reactsToTaps);
	Node *hidden = findNearest(nodes, start, direction);
	if(!hidden)
		return nullptr;

	// Bring the node to the middle of the view, as far as the view can scroll.
	const Vec2 oldOffset = view->offset(), minOffset = view->minOffset();
	const Vec2 middle{view->viewSize().width / 2, view->viewSize().height / 2};
	const Vec2 newOffset = oldOffset + middle - view->worldToLocal(worldMiddle(*hidden));
	view->setOffset({std::clamp(newOffset.x, minOffset.x, 0.f), std::clamp(newOffset.y, minOffset.y, 0.f)});
	if(canBeReached(*hidden))
		return hidden;
	view->setOffset(oldOffset);
	return nullptr;
}

// If `next` lies outside the list, turns the list's page in this direction instead. Returns false if there is no
// further page.
bool turnPageOfList(ListView *list, Node *next, Vec2 direction)
{
	if(!list || !list->m_parameters().enable_scroll || findEnclosingList(next) == list)
		return false;
	const bool isVertical = list->m_parameters().direction == DIRECTION_VERTICAL;
	const int pageStep = isVertical ? -direction.y : direction.x;
	const int page = list->get_cur_page() + pageStep;
	if(pageStep == 0 || page < 1 || page > list->get_total_page())
		return false;
	constexpr bool ANIMATED = true;
	list->set_page(page, ANIMATED);
	return true;
}
}

bool PadFocus::hasFocusableNode(const Node &root)
{
	std::vector<Node *> nodes;
	collectNodes(root, nodes);
	return !nodes.empty();
}

void PadFocus::tapCloseButton(const Node &root)
{
	std::vector<Node *> nodes;
	collectNodes(root, nodes);
	std::ranges::reverse(nodes); // a panel over the screen comes first, with its own cross
	const FramePtr cross = the<Frames>().find("common_close.png");
	const auto showsCross = [&](const Node *node) {
		return std::ranges::any_of(node->children(), [&](const Node *child) {
			const auto *sprite = dynamic_cast<const Sprite *>(child);
			return sprite && sprite->frame() == cross;
		});
	};

	auto button = std::ranges::find_if(nodes, showsCross);
	for(const char *wayOut : {"btnCancel", "btnClose", "btnOk"})
		if(button == nodes.end())
			button = std::ranges::find(nodes, wayOut, &Node::name);
	if(button != nodes.end())
		simulateTap(worldMiddle(**button));
}

void PadFocus::update(const Node &root, const std::set<std::string> &pressed, std::optional<Vec2> suggestedPlace)
{
	const auto oldPressed = std::exchange(lastPressed, pressed);
	const auto isNewlyPressed = [&](const char *key) { return pressed.contains(key) && !oldPressed.contains(key); };

	std::optional<Vec2> direction;
	for(auto &[key, keyDirection] : DIRECTIONS)
		if(!direction && isNewlyPressed(key))
			direction = keyDirection;
	if(!isHighlightShown && !direction) {
		if(suggestedPlace && isNewlyPressed("buttonA"))
			simulateTap(*suggestedPlace);
		return;
	}

	const auto current = highlighted.lock();
	if(!isHighlightShown || !current || !current->isOnStage() || !canBeReached(*current))
		return showHighlight(root);
	if(highlightFrame.expired()) // the node was redrawn without its frame
		highlightNode(current.get());

	if(direction)
		moveHighlight(root, *direction);
	else if(isNewlyPressed("buttonA"))
		simulateTap(worldMiddle(*current));
}

void PadFocus::showHighlight(const Node &root)
{
	if(!isHighlightShown) { // begin with the node nearest to the middle of the window
		isHighlightShown = true;
		const Size window = the<Theatre>().visibleSize();
		highlightPosition = {window.width / 2, window.height / 2};
	}
	highlightNode(findNextNode(root, {}));
}

void PadFocus::moveHighlight(const Node &root, Vec2 direction)
{
	const auto current = highlighted.lock();
	auto *slider = dynamic_cast<Slider *>(current.get());
	if(slider && direction.x)
		return slider->setValue(slider->value() + direction.x * SLIDER_STEP);

	Node *next = findNextNode(root, direction);
	if(turnPageOfList(findEnclosingList(current.get()), next, direction))
		return;
	if(Node *hidden = scrollIntoView(current.get(), next, highlightPosition, direction))
		next = hidden;
	if(next)
		highlightNode(next);
}

Node *PadFocus::findNextNode(const Node &root, Vec2 direction) const
{
	std::vector<Node *> nodes;
	collectNodes(root, nodes);
	return findNearest(nodes, highlightPosition, direction);
}

void PadFocus::highlightNode(Node *node)
{
	if(const auto oldFrame = highlightFrame.lock())
		oldFrame->remove();
	highlighted.reset();
	if(!node)
		return;
	highlighted = node->weak_from_this();
	highlightPosition = worldMiddle(*node);

	constexpr float MARGIN = 12; // how much larger than its node the frame is
	constexpr double FRAME_DEPTH = 100; // in front of the node's contents
	const Rect box = node->bounds();
	const auto frame =
		std::make_shared<Panel>("common_xuanzhongkuang.png", Size{box.width + MARGIN, box.height + MARGIN});
	frame->setPosition(box.middle());
	node->add(frame, FRAME_DEPTH);
	highlightFrame = frame;
}

void PadFocus::simulateTap(Vec2 position)
{
	the<Input>().touchBegan(SIMULATED_FINGER, position);
	the<Input>().touchEnded(SIMULATED_FINGER, position);
}

void PadFocus::hideHighlight()
{
	highlightNode(nullptr);
	isHighlightShown = false;
	lastPressed.clear();
}
