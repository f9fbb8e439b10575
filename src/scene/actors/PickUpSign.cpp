/*
 * Measures a label, then puts a panel of matching size and the label under one parent node.
 */
#include "scene/actors/PickUpSign.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/widgets/Palette.h"

std::shared_ptr<Node> createPickUpSign(const std::string &words, Rgb color)
{
	constexpr TextStyle WORDS{.size = 20, .outline = 2};
	constexpr Size MARGIN{10, 5};
	const auto label = std::make_shared<Label>(words, WORDS);
	label->setColor(colorOnDarkBackground(color));
	// The margin covers both sides together: a label of 80 by 24 gets a panel of 90 by 29.
	const Size size{label->size().width + MARGIN.width, label->size().height + MARGIN.height};
	const auto sign = std::make_shared<Node>();
	sign->add(std::make_shared<Panel>("common_1_jianqukuang.png", size));
	sign->add(label);
	return sign;
}
