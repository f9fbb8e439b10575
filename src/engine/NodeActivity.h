#pragma once
#include "engine/Action.h"
#include "engine/Errors.h"
#include "engine/Node.h"
#include "engine/Touch.h"
#include <map>

struct Node::Running {
	struct Entry {
		ActionPtr action;
		uint64_t born; // the tick in which it was started; it first moves in the next
		bool started = false, stopped = false;
	};
	std::vector<Entry> actions;
	size_t now = NONE; // the action that runs
	static constexpr size_t NONE = -1;
	std::vector<std::shared_ptr<TouchListener>> listeners; // the newest in front
	std::map<std::type_index, std::shared_ptr<void>> extras;
	std::shared_ptr<std::function<void(double)>> frameCall;
	int priority = 0;
	bool animates = false;
	bool listedForFrames = false, listedForActions = false, listedForAnimation = false; // by the theatre

	template <class Which> void stopWhere(Which which)
	{
		for(auto &entry : actions)
			if(which(*entry.action))
				entry.stopped = true;
	}

	void stopEverything(); // what was asked of the node, not what it does by itself
	void act(Node &node, double dt, uint64_t tick);
};
