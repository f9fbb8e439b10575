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
	const Size size = node->size();
	for(auto &above : nodes)
		above->setY(above->position().y + size.height);
	inner = {std::max(inner.width, size.width), inner.height + size.height};
	setSize({inner.width + 2 * MARGIN, inner.height + 2 * MARGIN});
	background->setSize(this->size());
	background->setPosition(this->size().width / 2, this->size().height / 2);
	node->setPosition(size.width * node->anchor().x + MARGIN, size.height * node->anchor().y + MARGIN);
	add(node);
	nodes.push_back(std::move(node));
}
