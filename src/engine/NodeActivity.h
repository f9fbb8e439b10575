#pragma once
#include "engine/Action.h"
#include "engine/Errors.h"
#include "engine/Node.h"
#include "engine/Touch.h"
#include <map>

struct Node::NodeActivity {
	struct Entry {
		ActionPtr action;
		uint64_t creationTick; // the tick in which the action was added; it starts in the next tick
		bool started = false, stopped = false;
	};
	std::vector<Entry> actions;
	size_t currentAction = NONE; // index of the action whose step is running
	static constexpr size_t NONE = -1;
	std::vector<std::shared_ptr<TouchListener>> listeners; // touches are offered to the newest listener first
	std::map<std::type_index, std::shared_ptr<void>> attachedData;
	std::shared_ptr<std::function<void(double)>> frameCallback;
	int priority = 0;
	bool wantsUpdates = false;
	// Whether the node is in the Theatre's lists of nodes that need a call in every tick.
	bool listedForFrames = false, listedForActions = false, listedForUpdates = false;

	template <class Which> void stopActionsWhere(Which condition)
	{
		for(auto &entry : actions)
			if(condition(*entry.action))
				entry.stopped = true;
	}

	void stopEverything(); // stops the actions and the frame callback, but not Node::update
	void stepActions(Node &node, double dt, uint64_t tick);
};
