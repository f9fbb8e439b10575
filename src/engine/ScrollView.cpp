#include "engine/ScrollView.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"

namespace {
constexpr float SLACK = 7;		   // a finger trembles this far before it drags
constexpr float SLOWING = 3.2f;	   // of a glide: the share of speed lost a second, as an exponent
constexpr float SLOWEST = 20;	   // units a second
constexpr float PULL = 14;		   // of the spring at the ends
constexpr int MOVE = 7001;		   // tag of a move in code
}

ScrollView::ScrollView(Size view, Way way) : way(way)
{
	clip = std::make_shared<ClipBox>(view);
	add(clip);
	setContainer(std::make_shared<Node>());
	setViewSize(view);
	listen({.began =
				[this](const Touch &touch) {
					if(held || !draggable || !visibleInTree() || !holds(touch.at))
						return false;
					begin();
					return true;
				},
			.moved =
				[this](const Touch &touch) {
					if(!movedByTouch && (touch.at - touch.start).length() < SLACK)
						return;
					const Vec2 from = fromWorld(touch.before), to = fromWorld(touch.at);
					drag(to - from);
				},
			.ended = [this](const Touch &) { release(); }});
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

Vec2 ScrollView::inside(Vec2 offset) const
{
	const Vec2 low = minOffset();
	return {std::clamp(offset.x, low.x, 0.0f), std::clamp(offset.y, low.y, 0.0f)};
}

void ScrollView::put(Vec2 offset)
{
	if(offset == content->position())
		return;
	content->setPosition(offset);
	if(onScroll)
		onScroll();
}

void ScrollView::setOffset(Vec2 to)
{
	stopGlide();
	put(to);
}

void ScrollView::moveOffset(Vec2 to, double seconds)
{
	stopGlide();
	const Vec2 from = offset();
	run(change(seconds, 0, 1, [=, this](float share) { put(from + (to - from) * share); }), MOVE);
}

void ScrollView::stopGlide()
{
	speed = {};
	stopEveryFrame();
	stopTagged(MOVE);
}

void ScrollView::begin()
{
	stopGlide();
	held = true;
	movedByTouch = false;
	lastMove = the<Theatre>().time();
}

void ScrollView::drag(Vec2 by)
{
	movedByTouch = true;
	if(way == Way::across)
		by.y = 0;
	if(way == Way::down)
		by.x = 0;
	const Vec2 target = offset() + by, kept = inside(target);
	const Vec2 over = target - kept;
	put(bounces ? kept + over * 0.5f : kept);
	const double now = the<Theatre>().time();
	speed = by * (1 / std::max(0.008f, static_cast<float>(now - lastMove)));
	lastMove = now;
}

void ScrollView::release()
{
	held = false;
	const bool dragged = movedByTouch;
	movedByTouch = false;
	if(!dragged)
		return;
	if(the<Theatre>().time() - lastMove > 0.1) // it rested before it was let go
		speed = {};
	everyFrame([this](double dt) { glide(dt); });
	if(onDragEnd)
		onDragEnd();
}

void ScrollView::glide(double dt)
{
	const Vec2 now = offset(), kept = inside(now);
	const Vec2 over = now - kept;
	const bool outside = over.length() > 0.5f;
	speed = speed * std::exp(-(outside ? PULL : SLOWING) * dt);
	Vec2 next = kept + over * std::exp(-PULL * dt) + speed * dt;
	if(!bounces)
		next = inside(next);
	const bool rests = speed.length() < SLOWEST && !outside;
	if(rests) {
		stopGlide();
		next = inside(next);
	}
	put(next);
}
