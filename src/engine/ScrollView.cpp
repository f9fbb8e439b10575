#include "engine/ScrollView.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include <utility>

namespace {
constexpr float TAP_TOLERANCE = 10; // a finger may move this far before it drags
constexpr float GLIDE_DECELERATION = 3.2f; // the speed falls by the factor e^-GLIDE_DECELERATION per second
constexpr float MIN_GLIDE_SPEED = 20; // units a second; a slower glide ends
constexpr float FAST_GLIDE_SPEED = 150; // units a second; a touch that stops a faster glide isn't a tap
// The finger's speed is measured over at least this many seconds. A single frame may have no touch event, since some
// displays draw more often than touch events arrive.
constexpr double SPEED_INTERVAL = 0.016;
constexpr float STRETCH = 0.4f; // beyond its edge, the content moves by this share of the finger's movement
constexpr float PULL = 14; // strength of the spring that pulls the content back to its edge
constexpr int SCROLL_TO_ACTION = 7001; // tag of the action in scrollTo

// Small arrows at the edges where the content continues. They are hidden while the content can't be dragged.
class EdgeMarks : public Node {
public:
	EdgeMarks(const ScrollView &view, const bool &draggable) : view(view), draggable(draggable)
	{
		enableUpdates(true);
		for(auto &mark : marks)
			mark = &addNew<Drawing>();
		for(Drawing *mark : marks) {
			mark->addPolygon({{-11, 2}, {11, 2}, {0, -10}}, {{30, 19, 16}});
			mark->addPolygon({{-7, 0}, {7, 0}, {0, -7}}, {{255, 214, 132}});
		}
		marks[above]->setRotation(180);
		marks[toLeft]->setRotation(90);
		marks[toRight]->setRotation(-90);
	}

protected:
	void update(double) override
	{
		const Size size = view.viewSize();
		const Vec2 offset = view.offset(), minOffset = view.minOffset();
		updateMark(below, {size.width / 2, 0}, -offset.y);
		updateMark(above, {size.width / 2, size.height}, offset.y - minOffset.y);
		updateMark(toLeft, {0, size.height / 2}, -offset.x);
		updateMark(toRight, {size.width, size.height / 2}, offset.x - minOffset.x);
	}

private:
	enum Edge { below, above, toLeft, toRight };
	void updateMark(Edge edge, Vec2 position, float hiddenLength)
	{
		constexpr float MIN_HIDDEN_LENGTH = 6;
		marks[edge]->setPosition(position);
		marks[edge]->setVisible(draggable && hiddenLength > MIN_HIDDEN_LENGTH);
	}

	const ScrollView &view;
	const bool &draggable;
	std::array<Drawing *, 4> marks;
};
}

ScrollView::ScrollView(Size view, ScrollDirection direction) : scrollDirection(direction)
{
	clip = std::make_shared<ClipBox>(view);
	add(clip);
	auto &marks = addNew<EdgeMarks>(*this, draggable);
	marks.setDepth(1);
	marks.name = "marks";
	setContainer(std::make_shared<Node>());
	setViewSize(view);

	const auto onTouchBegan = [this](const Touch &touch) {
		if(!draggable || !canBeTouchedAt(touch.at))
			return false;
		beginTouch();
		return true;
	};
	const auto onTouchMoved = [this](const Touch &touch) {
		const Vec2 position = worldToLocal(touch.at);
		const Vec2 movementSinceStart = limitToDirection(position - worldToLocal(touch.start));
		if(movedByTouch || movementSinceStart.length() > TAP_TOLERANCE)
			dragBy(limitToDirection(position - worldToLocal(touch.previous)));
	};

	addTouchListener({.began = onTouchBegan,
					  .moved = onTouchMoved,
					  .ended = [this](const Touch &) { endTouch(); },
					  .scrolls = true});
}

bool ScrollView::isInDraggedView(const Node &node)
{
	for(const Node *ancestor = node.parent(); ancestor; ancestor = ancestor->parent()) {
		const auto *view = dynamic_cast<const ScrollView *>(ancestor);
		if(view && view->wasDragged())
			return true;
	}
	return false;
}

void ScrollView::setContainer(std::shared_ptr<Node> to)
{
	if(content)
		content->remove();
	content = std::move(to);
	clip->add(content);
}

void ScrollView::setViewSize(Size to)
{
	setSize(to);
	clip->setSize(to);
}

void ScrollView::setContentSize(Size to)
{
	content->setSize(to);
}

Vec2 ScrollView::minOffset() const
{
	const Size contentSize = content->size() * content->scaleX();
	return {std::min(0.0f, size().width - contentSize.width), std::min(0.0f, size().height - contentSize.height)};
}

Vec2 ScrollView::limitToDirection(Vec2 movement) const
{
	return {scrollDirection == ScrollDirection::down ? 0 : movement.x,
			scrollDirection == ScrollDirection::across ? 0 : movement.y};
}

Vec2 ScrollView::clampOffset(Vec2 offset) const
{
	const Vec2 min = minOffset();
	return {std::clamp(offset.x, min.x, 0.0f), std::clamp(offset.y, min.y, 0.0f)};
}

void ScrollView::applyOffset(Vec2 offset)
{
	if(offset == content->position())
		return;
	content->setPosition(offset);
	onOffsetChanged();
}

void ScrollView::onOffsetChanged()
{
	if(onScroll)
		onScroll();
}

void ScrollView::setOffset(Vec2 to)
{
	stopScrolling();
	applyOffset(to);
}

void ScrollView::scrollTo(Vec2 newOffset, double seconds)
{
	stopScrolling();
	autoScrolls = true;
	const Vec2 oldOffset = offset();
	const auto applyProgress = [=, this](float progress) {
		applyOffset(oldOffset + (newOffset - oldOffset) * progress);
	};
	run(sequence(animateValue(seconds, 0, 1, applyProgress), call([this] { autoScrolls = false; })), SCROLL_TO_ACTION);
}

void ScrollView::stopScrolling()
{
	speed = {};
	glides = autoScrolls = false;
	stopEveryFrameCallback();
	stopActionsWithTag(SCROLL_TO_ACTION);
}

void ScrollView::onLeaveStage()
{
	stopScrolling();
	movedByTouch = false;
	content->setPosition(clampOffset(offset()));
}

void ScrollView::beginTouch()
{
	const bool stopsFastGlide = glides && speed.length() > FAST_GLIDE_SPEED;
	stopScrolling();
	movedByTouch = stopsFastGlide;
	dragged = {};
	everyFrame([this, secondsSinceMeasurement = 0.0](double dt) mutable {
		secondsSinceMeasurement += dt;
		if(secondsSinceMeasurement < SPEED_INTERVAL)
			return;
		measureSpeed(secondsSinceMeasurement);
		secondsSinceMeasurement = 0;
	});
	if(stopsFastGlide)
		onDragBegan();
}

void ScrollView::dragBy(Vec2 distance)
{
	if(!movedByTouch) {
		movedByTouch = true;
		onDragBegan();
	}
	dragged = dragged + distance;

	// Beyond the edge, the content follows more slowly.
	const Vec2 oldOffset = offset();
	const Vec2 distanceBeyondEdge = oldOffset - clampOffset(oldOffset);
	if(distanceBeyondEdge.x)
		distance.x *= STRETCH;
	if(distanceBeyondEdge.y)
		distance.y *= STRETCH;
	const Vec2 newOffset = oldOffset + distance;
	applyOffset(bounces ? newOffset : clampOffset(newOffset));
}

// Measures the finger's speed. It is smoothed over a few frames, since one frame may have several touch events and
// another none.
void ScrollView::measureSpeed(double seconds)
{
	speed = speed * 0.4f + dragged * static_cast<float>(0.6 / seconds);
	dragged = {};
}

void ScrollView::endTouch()
{
	const bool wasDragged = movedByTouch;
	movedByTouch = false;
	glides = true;
	everyFrame([this](double dt) { stepGlide(dt); });
	onReleased(wasDragged);
}

void ScrollView::stepGlide(double dt)
{
	constexpr float EDGE_TOLERANCE = 0.5f;
	const Vec2 oldOffset = offset(), nearestAllowedOffset = clampOffset(oldOffset);
	const Vec2 distanceBeyondEdge = oldOffset - nearestAllowedOffset;
	const bool isBeyondEdge = distanceBeyondEdge.length() > EDGE_TOLERANCE;

	speed = speed * std::exp(-(isBeyondEdge ? PULL : GLIDE_DECELERATION) * dt);
	Vec2 newOffset = nearestAllowedOffset + distanceBeyondEdge * std::exp(-PULL * dt) + speed * dt;
	if(!bounces)
		newOffset = clampOffset(newOffset);

	const bool hasEnded = speed.length() < MIN_GLIDE_SPEED && !isBeyondEdge;
	if(hasEnded) {
		stopScrolling();
		newOffset = clampOffset(newOffset);
	}
	applyOffset(newOffset);
}
