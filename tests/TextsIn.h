#pragma once
#include "engine/Label.h"

// All that is written on a node and what stands on it, one after the other: on the stage also what a message says.
inline std::string textsIn(const Node &node)
{
	const auto *label = dynamic_cast<const Label *>(&node);
	std::string all = label ? label->text() : "";
	for(const Node *child : node.children())
		all += textsIn(*child);
	return all;
}
