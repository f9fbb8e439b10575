#include "engine/ScrollView.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include <utility>

namespace {
constexpr float SLACK = 10; // a finger may move this far before it drags
constexpr float SLOWING = 3.2f; // deceleration of a glide: its speed falls by the factor e^-SLOWING per second
constexpr float SLOWEST = 20; // units a second; a slower glide ends
constexpr float FAST = 150; // units a second; a touch that stops a faster glide isn't a tap
// The finger's speed is measured over at least this many seconds. A single frame may have no touch event, since some
// displays draw more often than touch events arrive.
constexpr double MEASURED = 0.016;
constexpr float STRETCH = 0.4f; // beyond its edge, the content moves by this share of the finger's movement
constexpr float PULL = 14; // strength of the spring that pulls the content back to its edge
constexpr int MOVE = 7001; // tag of the action in scrollTo

// Small arrows at the edges where the content continues. They are hidden while the content can't be dragged.
class EdgeMarks : public Node {
public:
	EdgeMarks(const ScrollView &of, const bool &draggable) : view(of), draggable(draggable)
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
		const Size all = view.viewSize();
		const Vec2 now = view.offset(), low = view.minOffset();
		show(below, {all.width / 2, 0}, -now.y);
		show(above, {all.width / 2, all.height}, now.y - low.y);
		show(toLeft, {0, all.height / 2}, -now.x);
		show(toRight, {all.width, all.height / 2}, now.x - low.x);
	}

private:
	enum Edge { below, above, toLeft, toRight };
	void show(Edge edge, Vec2 at, float hidden)
	{
		marks[edge]->setPosition(at);
		marks[edge]->setVisible(draggable && hidden > LEAST_HIDDEN);
	}

	static constexpr float LEAST_HIDDEN = 6;
	const ScrollView &view;
	const bool &draggable;
	std::array<Drawing *, 4> marks;
};
}

ScrollView::ScrollView(Size view, ScrollDirection way) : scrollDirection(way)
{
	clip = std::make_shared<ClipBox>(view);
	add(clip);
	auto &marks = addNew<EdgeMarks>(*this, draggable);
	marks.setDepth(1);
	marks.name = "marks";
	setContainer(std::make_shared<Node>());
	setViewSize(view);
	addTouchListener({.began =
						  [this](const Touch &touch) {
							  if(!draggable || !canBeTouchedAt(touch.at))
								  return false;
							  beginTouch();
							  return true;
						  },
					  .moved =
						  [this](const Touch &touch) {
							  if(!movedByTouch &&
								 limitToDirection(worldToLocal(touch.at) - worldToLocal(touch.start)).length() <= SLACK)
								  return;
							  dragBy(limitToDirection(worldToLocal(touch.at) - worldToLocal(touch.previous)));
						  },
					  .ended = [this](const Touch &) { endTouch(); },
					  .scrolls = true});
}

bool ScrollView::isInDraggedView(const Node &node)
{
	for(const Node *above = node.parent(); above; above = above->parent())
		if(const auto *view = dynamic_cast<const ScrollView *>(above); view && view->wasDragged())
			return true;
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
	const Size all = content->size() * content->scaleX();
	return {std::min(0.0f, size().width - all.width), std::min(0.0f, size().height - all.height)};
}

Vec2 ScrollView::limitToDirection(Vec2 move) const
{
	return {scrollDirection == ScrollDirection::down ? 0 : move.x,
			scrollDirection == ScrollDirection::across ? 0 : move.y};
}

Vec2 ScrollView::clampOffset(Vec2 offset) const
{
	const Vec2 low = minOffset();
	return {std::clamp(offset.x, low.x, 0.0f), std::clamp(offset.y, low.y, 0.0f)};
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
	moves = true;
	const Vec2 from = offset();
	run(sequence(
			animateValue(seconds, 0, 1, [=, this](float share) { applyOffset(from + (newOffset - from) * share); }),
			call([this] { moves = false; })),
		MOVE);
}

void ScrollView::stopScrolling()
{
	speed = {};
	glides = moves = false;
	stopEveryFrameCallback();
	stopActionsWithTag(MOVE);
}

void ScrollView::onLeaveStage()
{
	stopScrolling();
	movedByTouch = false;
	content->setPosition(clampOffset(offset()));
}

void ScrollView::beginTouch()
{
	const bool fast = glides && speed.length() > FAST;
	stopScrolling();
	movedByTouch = fast;
	dragged = {};
	everyFrame([this, since = 0.0](double dt) mutable {
		since += dt;
		if(since >= MEASURED)
			measureSpeed(std::exchange(since, 0));
	});
	if(fast)
		onDragBegan();
}

void ScrollView::dragBy(Vec2 distance)
{
	if(!movedByTouch) {
		movedByTouch = true;
		onDragBegan();
	}
	dragged = dragged + distance;
	const Vec2 now = offset(), over = now - clampOffset(now);
	const Vec2 target =
		now + Vec2{over.x ? distance.x * STRETCH : distance.x, over.y ? distance.y * STRETCH : distance.y};
	applyOffset(bounces ? target : clampOffset(target));
}

// Measures the finger's speed. It is smoothed over a few frames, since one frame may have several touch events and
// another none.
void ScrollView::measureSpeed(double dt)
{
	speed = speed * 0.4f + dragged * static_cast<float>(0.6 / dt);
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
	const Vec2 now = offset(), kept = clampOffset(now);
	const Vec2 over = now - kept;
	const bool outside = over.length() > 0.5f;
	speed = speed * std::exp(-(outside ? PULL : SLOWING) * dt);
	Vec2 next = kept + over * std::exp(-PULL * dt) + speed * dt;
	if(!bounces)
		next = clampOffset(next);
	const bool rests = speed.length() < SLOWEST && !outside;
	if(rests) {
		stopScrolling();
		next = clampOffset(next);
	}
	applyOffset(next);
}
