#include "AlertHand.h"

std::string askedByAlert()
{
	const auto *content = isAlertActive() ? the<Theatre>().stage()->find<Label>("ttfContent") : nullptr;
	return content ? content->text() : "";
}

void answerAlert(const std::string &button)
{
	Node *node = isAlertActive() ? the<Theatre>().stage()->find(button) : nullptr;
	ASSERT_TRUE(node) << button;
	const Vec2 middle = node->worldOf({node->size().width / 2, node->size().height / 2});
	the<Input>().touchBegan(1, middle);
	the<Theatre>().tick(0.1);
	the<Input>().touchEnded(1, middle);
	the<Theatre>().tick(0.1);
}
