/*
 * Stacks nodes in a column by pushing the earlier ones up for each new one, then fits the size and
 * the background around them.
 */
#include "ui/widgets/LinearLayout.h"

namespace {
constexpr float MARGIN = 10;
}

LinearLayout::LinearLayout() : background(std::make_shared<Panel>("common_tipskuang.png"))
{
	add(background, -1);
}

void LinearLayout::addNode(std::shared_ptr<Node> node)
{
	if(!node)
		return;
	const Size nodeSize = node->size();
	// With heights 20 and then 30, the first node's lower edge rises from 10 to 40.
	for(auto &upperNode : nodes)
		upperNode->setY(upperNode->position().y + nodeSize.height);

	contentSize = {std::max(contentSize.width, nodeSize.width), contentSize.height + nodeSize.height};
	setSize({contentSize.width + 2 * MARGIN, contentSize.height + 2 * MARGIN});
	background->setSize(size());
	background->setPosition(size().width / 2, size().height / 2);

	node->setPosition(nodeSize.width * node->anchor().x + MARGIN, nodeSize.height * node->anchor().y + MARGIN);
	add(node);
	nodes.push_back(std::move(node));
}
