#pragma once
#include "engine/Label.h"

// The texts of all labels in this node and below it, joined. For the stage this includes floating messages.
inline std::string collectTexts(const Node &node)
{
	const auto *label = dynamic_cast<const Label *>(&node);
	std::string texts = label ? label->text() : "";
	for(const Node *child : node.children())
		texts += collectTexts(*child);
	return texts;
}
