#include "engine/Touch.h"
#include "engine/NodeActivity.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

void TouchDispatcher::collectListeners(Node &node, std::vector<Claim> &list)
{
	const auto children = node.children();
	const size_t inFront = node.indexOfFirstChildInFront();
	for(size_t i = children.size(); i > inFront; i--)
		collectListeners(*children[i - 1], list);

	if(node.activity) {
		const auto &listeners = node.activity->listeners;
		for(size_t i = listeners.size(); i > 0; i--) // the newest listener first
			list.push_back({node.weak_from_this(), listeners[i - 1]});
	}

	for(size_t i = inFront; i > 0; i--)
		collectListeners(*children[i - 1], list);
}

TouchDispatcher::Finger *TouchDispatcher::findFinger(int finger)
{
	for(Finger &candidate : fingers)
		if(candidate.touch.finger == finger)
			return &candidate;
	return nullptr;
}

// Any handler may end touches, which changes the list of fingers. So the finger is looked up again after each of them.
void TouchDispatcher::beginTouch(int finger, Vec2 at)
{
	Stage *stage = the<Theatre>().stage();
	if(ignoresNewTouches || !stage || findFinger(finger))
		return;

	const Touch newTouch{.finger = finger, .at = at, .previous = at, .start = at};
	fingers.push_back({newTouch, {}});
	std::vector<Claim> candidates;
	collectListeners(*stage, candidates);

	std::shared_ptr<Node> swallower; // the node that swallowed the touch
	for(auto &candidate : candidates) {
		const auto node = candidate.node.lock();
		const auto listener = candidate.listener.lock();
		if(!node || !listener || !node->isOnStage() || listener->isRemoved)
			continue;

		// Once a node has swallowed the touch, only scroll views around this node still get it.
		const bool isAroundSwallower = swallower && isSameOrAncestorOf(*node, swallower.get());
		if(swallower && !(listener->handlers.scrolls && isAroundSwallower))
			continue;

		const Finger *offeredFinger = findFinger(finger);
		if(!offeredFinger)
			return;
		const bool isClaimed = offerTouch(*listener, *offeredFinger);
		if(!isClaimed)
			continue;

		if(Finger *claimedFinger = findFinger(finger))
			claimedFinger->claims.push_back(candidate);
		if(!listener->handlers.swallows)
			continue;
		if(listener->handlers.scrolls)
			return; // scroll views around this one must not scroll with it
		swallower = node;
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
	const Touch touch = finger.touch; // a copy, since a handler may end the touch
	if(listener.handlers.allFingers) {
		callSafely([&] { listener.handlers.allFingers({touch}, false); });
		return true;
	}

	const bool isBusy = listener.finger != TouchListener::NONE;
	if(isBusy || !listener.handlers.began)
		return false;
	bool isClaimed = false;
	callSafely([&] { isClaimed = listener.handlers.began(touch); });
	if(isClaimed)
		listener.finger = touch.finger;
	return isClaimed;
}

void TouchDispatcher::moveTouch(int finger, Vec2 at)
{
	Finger *movedFinger = findFinger(finger);
	if(!movedFinger || movedFinger->touch.at == at)
		return;
	movedFinger->touch.previous = movedFinger->touch.at;
	movedFinger->touch.at = at;
	notifyListeners(*movedFinger, false);

	movedFinger = findFinger(finger); // null if a handler has ended the touch
	if(movedFinger)
		movedFinger->touch.previous = at; // so that this finger's movement is 0 when only others move
}

void TouchDispatcher::endTouch(int finger, Vec2 at)
{
	moveTouch(finger, at);
	Finger *listedFinger = findFinger(finger);
	if(!listedFinger)
		return;
	const Finger endedFinger = std::move(*listedFinger);
	std::erase_if(fingers, [&](auto &it) { return it.touch.finger == finger; });
	notifyListeners(endedFinger, true);
}

void TouchDispatcher::cancelAllTouches()
{
	while(!fingers.empty())
		cancelTouch(fingers.back());
}

void TouchDispatcher::cancelTouchesOn(const Node &node)
{
	const auto oldFingers = fingers; // a copy, since cancelling a touch removes its finger
	for(auto &oldFinger : oldFingers) {
		if(!isClaimedOn(node, oldFinger))
			continue;
		Finger *finger = findFinger(oldFinger.touch.finger); // null if a handler has ended the touch
		if(finger)
			cancelTouch(*finger);
	}
}

std::optional<Touch> TouchDispatcher::findTouchOn(const Node &node) const
{
	for(const Finger &finger : fingers)
		if(isClaimedOn(node, finger))
			return finger.touch;
	return {};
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
			listener->finger = TouchListener::NONE; // free for the next finger
		if(!node->isOnStage() || listener->isRemoved)
			continue;

		const TouchHandlers &handlers = listener->handlers;
		if(handlers.allFingers) {
			const auto touches = ended ? std::vector<Touch>{touch} : touchesClaimedBy(*listener);
			callSafely([&] { handlers.allFingers(touches, ended); });
		} else {
			const auto &handler = ended ? handlers.ended : handlers.moved;
			callSafely([&] { callIfSet(handler, touch); });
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
