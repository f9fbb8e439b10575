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

// Whether a visible label in this node or below it has exactly this text.
inline bool isTextVisible(const Node &node, const std::string &text)
{
	if(!node.visible())
		return false;
	const auto *label = dynamic_cast<const Label *>(&node);
	if(label && label->text() == text)
		return true;
	const auto children = node.children();
	return std::any_of(children.begin(), children.end(), [&](Node *child) { return isTextVisible(*child, text); });
}
