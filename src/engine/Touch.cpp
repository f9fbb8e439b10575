#include "engine/Touch.h"
#include "engine/NodeActivity.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

void TouchDispatcher::collect(Node &node, std::vector<Claim> &list)
{
	const auto kids = node.children();
	const size_t inFront = node.firstInFront();
	for(size_t i = kids.size(); i > inFront; i--)
		collect(*kids[i - 1], list);
	if(node.active)
		for(auto it = node.active->listeners.rbegin(); it != node.active->listeners.rend(); ++it)
			list.push_back({node.weak_from_this(), *it});
	for(size_t i = inFront; i > 0; i--)
		collect(*kids[i - 1], list);
}

TouchDispatcher::Finger *TouchDispatcher::find(int finger)
{
	const auto it = std::find_if(fingers.begin(), fingers.end(), [&](auto &f) { return f.touch.finger == finger; });
	return it == fingers.end() ? nullptr : &*it;
}

void TouchDispatcher::begin(int finger, Vec2 at)
{
	Stage *stage = the<Theatre>().stage();
	if(resting || !stage || find(finger))
		return;
	fingers.push_back({{finger, at, at, at, false}, {}});
	std::vector<Claim> order;
	collect(*stage, order);
	std::shared_ptr<Node> taker; // has swallowed the touch; only scroll views around this node still get it
	for(auto &[nodeHeld, listenerHeld] : order) {
		const auto node = nodeHeld.lock();
		const auto listener = listenerHeld.lock();
		if(!node || !listener || !node->running() || listener->gone)
			continue;
		if(taker && !(listener->on.scrolls && carries(*node, taker.get())))
			continue;
		Finger *now = find(finger); // a handler may have ended all touches
		if(!now)
			return;
		if(!claims(*listener, *now))
			continue;
		if((now = find(finger)))
			now->claims.push_back({nodeHeld, listenerHeld});
		if(listener->on.swallows && listener->on.scrolls)
			return;
		if(listener->on.swallows)
			taker = node;
	}
}

bool TouchDispatcher::carries(const Node &node, const Node *other)
{
	while(other && other != &node)
		other = other->parent();
	return other;
}

bool TouchDispatcher::claims(TouchListener &listener, const Finger &finger)
{
	const Touch touch = finger.touch;
	bool claimed = false;
	if(listener.on.all) {
		trapped([&] { listener.on.all({touch}, false); });
		return true;
	}
	if(listener.finger != TouchListener::NONE || !listener.on.began)
		return false;
	trapped([&] { claimed = listener.on.began(touch); });
	if(claimed)
		listener.finger = touch.finger;
	return claimed;
}

void TouchDispatcher::move(int finger, Vec2 at)
{
	Finger *it = find(finger);
	if(!it || it->touch.at == at)
		return;
	it->touch.before = it->touch.at;
	it->touch.at = at;
	tell(*it, false);
	if((it = find(finger)))
		it->touch.before = at; // so that this finger's movement is 0 when only others move
}

void TouchDispatcher::end(int finger, Vec2 at)
{
	move(finger, at);
	Finger *it = find(finger);
	if(!it)
		return;
	Finger over = std::move(*it);
	std::erase_if(fingers, [&](auto &f) { return f.touch.finger == finger; });
	tell(over, true);
}

void TouchDispatcher::endAll()
{
	while(!fingers.empty())
		takeAway(fingers.back());
}

void TouchDispatcher::endOn(const Node &node)
{
	const auto now = fingers;
	for(auto &it : now)
		if(Finger *finger = isOn(node, it) ? find(it.touch.finger) : nullptr)
			takeAway(*finger);
}

std::optional<Touch> TouchDispatcher::touchOn(const Node &node) const
{
	const auto it = std::ranges::find_if(fingers, [&](auto &finger) { return isOn(node, finger); });
	return it == fingers.end() ? std::nullopt : std::optional(it->touch);
}

bool TouchDispatcher::isOn(const Node &node, const Finger &finger)
{
	return std::ranges::any_of(finger.claims,
							   [&](const Claim &claim) { return carries(node, claim.node.lock().get()); });
}

void TouchDispatcher::takeAway(Finger &finger)
{
	finger.touch.lost = true;
	end(finger.touch.finger, finger.touch.at);
}

// Handlers may begin or end other touches, so this function works on copies, not on the list of fingers.
void TouchDispatcher::tell(const Finger &finger, bool ended)
{
	const Touch touch = finger.touch;
	const auto claims = finger.claims;
	for(auto &claim : claims) {
		const auto node = claim.node.lock();
		const auto listener = claim.listener.lock();
		if(!node || !listener)
			continue;
		if(ended && listener->finger == touch.finger)
			listener->finger = TouchListener::NONE;
		if(!node->running() || listener->gone)
			continue;
		if(listener->on.all) {
			const auto touches = ended ? std::vector<Touch>{touch} : touchesOf(*listener);
			trapped([&] { listener->on.all(touches, ended); });
		} else {
			trapped([&] { fire(ended ? listener->on.ended : listener->on.moved, touch); });
		}
	}
}

std::vector<Touch> TouchDispatcher::touchesOf(const TouchListener &listener) const
{
	std::vector<Touch> touches;
	for(auto &finger : fingers)
		for(auto &claim : finger.claims)
			if(claim.listener.lock().get() == &listener)
				touches.push_back(finger.touch);
	return touches;
}
