#include "engine/NodeActivity.h"

void Node::NodeActivity::stopEverything()
{
	stopActionsWhere([](const Action &) { return true; });
	frameCallback = nullptr;
}

void Node::NodeActivity::stepActions(Node &node, double dt, uint64_t tick)
{
	for(size_t i = 0; i < actions.size(); i++) { // the list may grow, since an action may add others
		if(actions[i].stopped || actions[i].creationTick == tick)
			continue;

		Action &action = *actions[i].action;
		const bool mustStart = !actions[i].started;
		actions[i].started = true;
		currentAction = i;
		double result = 0; // 0 or more ends the action. An exception also ends it, since this then stays 0.
		callSafely([&] {
			if(mustStart)
				action.start(node);
			result = action.step(node, dt);
		});
		if(result >= 0)
			actions[i].stopped = true;
	}
	currentAction = NONE;
	std::erase_if(actions, [](auto &entry) { return entry.stopped; });
}
