#include "engine/NodeActivity.h"

void Node::Running::stopEverything()
{
	stopWhere([](const Action &) { return true; });
	frameCall = nullptr;
}

void Node::Running::act(Node &node, double dt, uint64_t tick)
{
	for(size_t i = 0; i < actions.size(); i++) { // the list may grow, since an action may add others
		if(actions[i].stopped || actions[i].born == tick)
			continue;
		Action &action = *actions[i].action;
		const bool starts = !actions[i].started;
		actions[i].started = true;
		double left = 0; // not negative, so that an action ends if it throws an exception
		now = i;
		trapped([&] {
			if(starts)
				action.start(node);
			left = action.step(node, dt);
		});
		if(left >= 0)
			actions[i].stopped = true;
	}
	now = NONE;
	std::erase_if(actions, [](auto &entry) { return entry.stopped; });
}
