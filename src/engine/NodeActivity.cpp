#include "engine/NodeActivity.h"

void Node::NodeActivity::stopEverything()
{
	stopActionsWhere([](const Action &) { return true; });
	frameCall = nullptr;
}

void Node::NodeActivity::stepActions(Node &node, double dt, uint64_t tick)
{
	for(size_t i = 0; i < actions.size(); i++) { // the list may grow, since an action may add others
		if(actions[i].stopped || actions[i].born == tick)
			continue;
		Action &action = *actions[i].action;
		const bool starts = !actions[i].started;
		actions[i].started = true;
		double left = 0; // 0 or more ends the action. An exception also ends it, since `left` then stays 0.
		currentAction = i;
		callSafely([&] {
			if(starts)
				action.start(node);
			left = action.step(node, dt);
		});
		if(left >= 0)
			actions[i].stopped = true;
	}
	currentAction = NONE;
	std::erase_if(actions, [](auto &entry) { return entry.stopped; });
}
