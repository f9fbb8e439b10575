#include "engine/Touch.h"
#include "engine/NodeActivity.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

void TouchDispatcher::collectListeners(Node &node, std::vector<Claim> &list)
{
	const auto kids = node.children();
	const size_t inFront = node.indexOfFirstChildInFront();
	for(size_t i = kids.size(); i > inFront; i--)
		collectListeners(*kids[i - 1], list);
	if(node.active)
		for(auto it = node.active->listeners.rbegin(); it != node.active->listeners.rend(); ++it)
			list.push_back({node.weak_from_this(), *it});
	for(size_t i = inFront; i > 0; i--)
		collectListeners(*kids[i - 1], list);
}

TouchDispatcher::Finger *TouchDispatcher::findFinger(int finger)
{
	const auto it = std::find_if(fingers.begin(), fingers.end(), [&](auto &f) { return f.touch.finger == finger; });
	return it == fingers.end() ? nullptr : &*it;
}

void TouchDispatcher::beginTouch(int finger, Vec2 at)
{
	Stage *stage = the<Theatre>().stage();
	if(ignoresNewTouches || !stage || findFinger(finger))
		return;
	fingers.push_back({{finger, at, at, at, false}, {}});
	std::vector<Claim> order;
	collectListeners(*stage, order);
	std::shared_ptr<Node> taker; // the node that swallowed the touch; only scroll views around it still get the touch
	for(auto &[nodeHeld, listenerHeld] : order) {
		const auto node = nodeHeld.lock();
		const auto listener = listenerHeld.lock();
		if(!node || !listener || !node->isOnStage() || listener->isRemoved)
			continue;
		if(taker && !(listener->handlers.scrolls && isSameOrAncestorOf(*node, taker.get())))
			continue;
		Finger *now = findFinger(finger); // a handler may have ended all touches
		if(!now)
			return;
		if(!offerTouch(*listener, *now))
			continue;
		if((now = findFinger(finger)))
			now->claims.push_back({nodeHeld, listenerHeld});
		if(listener->handlers.swallows && listener->handlers.scrolls)
			return;
		if(listener->handlers.swallows)
			taker = node;
	}
}

bool TouchDispatcher::isSameOrAncestorOf(const Node &node, const Node *other)
{
	while(other && other != &node)
		other = other->parent();
	return other;
}

bool TouchDispatcher::offerTouch(TouchListener &listener, const Finger &finger)
{
	const Touch touch = finger.touch;
	bool claimed = false;
	if(listener.handlers.allFingers) {
		callSafely([&] { listener.handlers.allFingers({touch}, false); });
		return true;
	}
	if(listener.finger != TouchListener::NONE || !listener.handlers.began)
		return false;
	callSafely([&] { claimed = listener.handlers.began(touch); });
	if(claimed)
		listener.finger = touch.finger;
	return claimed;
}

void TouchDispatcher::moveTouch(int finger, Vec2 at)
{
	Finger *it = findFinger(finger);
	if(!it || it->touch.at == at)
		return;
	it->touch.previous = it->touch.at;
	it->touch.at = at;
	notifyListeners(*it, false);
	if((it = findFinger(finger)))
		it->touch.previous = at; // so that this finger's movement is 0 when only others move
}

void TouchDispatcher::endTouch(int finger, Vec2 at)
{
	moveTouch(finger, at);
	Finger *it = findFinger(finger);
	if(!it)
		return;
	Finger over = std::move(*it);
	std::erase_if(fingers, [&](auto &f) { return f.touch.finger == finger; });
	notifyListeners(over, true);
}

void TouchDispatcher::cancelAllTouches()
{
	while(!fingers.empty())
		cancelTouch(fingers.back());
}

void TouchDispatcher::cancelTouchesOn(const Node &node)
{
	const auto now = fingers;
	for(auto &it : now)
		if(Finger *finger = isClaimedOn(node, it) ? findFinger(it.touch.finger) : nullptr)
			cancelTouch(*finger);
}

std::optional<Touch> TouchDispatcher::findTouchOn(const Node &node) const
{
	const auto it = std::ranges::find_if(fingers, [&](auto &finger) { return isClaimedOn(node, finger); });
	return it == fingers.end() ? std::nullopt : std::optional(it->touch);
}

bool TouchDispatcher::isClaimedOn(const Node &node, const Finger &finger)
{
	return std::ranges::any_of(finger.claims,
							   [&](const Claim &claim) { return isSameOrAncestorOf(node, claim.node.lock().get()); });
}

void TouchDispatcher::cancelTouch(Finger &finger)
{
	finger.touch.cancelled = true;
	endTouch(finger.touch.finger, finger.touch.at);
}

// Handlers may begin or end other touches, so this function works on copies, not on the list of fingers.
void TouchDispatcher::notifyListeners(const Finger &finger, bool ended)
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
		if(!node->isOnStage() || listener->isRemoved)
			continue;
		if(listener->handlers.allFingers) {
			const auto touches = ended ? std::vector<Touch>{touch} : touchesClaimedBy(*listener);
			callSafely([&] { listener->handlers.allFingers(touches, ended); });
		} else {
			callSafely([&] { callIfSet(ended ? listener->handlers.ended : listener->handlers.moved, touch); });
		}
	}
}

std::vector<Touch> TouchDispatcher::touchesClaimedBy(const TouchListener &listener) const
{
	std::vector<Touch> touches;
	for(auto &finger : fingers)
		for(auto &claim : finger.claims)
			if(claim.listener.lock().get() == &listener)
				touches.push_back(finger.touch);
	return touches;
}
