/*
 * Builds the two lines of the question whether to sell goods: the name with the count, and the
 * total price below. Each line consists of separate labels, since its parts differ in color, and
 * writeLine centres them together.
 */
#include "features/pack/SellAlert.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/widgets/Palette.h"

namespace {
struct ColoredText {
	std::string text;
	Rgb color = INK;
};

// The values serve as the sign of the vertical shift in writeLine.
enum class LinePosition { below = -1, above = 1 };

// Writes the texts in one centred line, above or below the middle.
void writeLine(Node &parent, const std::vector<ColoredText> &parts, LinePosition position)
{
	constexpr float FONT_SIZE = 24;
	std::vector<Label *> labels;
	float width = 0;
	for(auto &part : parts) {
		auto &label = parent.addNew<Label>(part.text, FONT_SIZE);
		label.setColor(part.color);
		label.setAnchor({0, 0.5f});
		labels.push_back(&label);
		width += label.size().width;
	}

	// Half a label's height up or down makes the lines meet in the middle: 30 high gives 15 and
	// -15. front() needs at least one part.
	const float y = int(position) * labels.front()->size().height / 2;
	// The total width must be known before the first label is placed. Widths of 100, 60 and 40
	// start at -100, 0 and 60.
	float x = -width / 2;
	for(Label *label : labels) {
		label->setPosition(x, y);
		x += label->size().width;
	}
}
}

void showSellAlert(int goodsId, int count, std::function<void()> onConfirmed)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	if(!goods)
		return;

	const auto content = std::make_shared<Node>();
	std::vector<ColoredText> question{{text("pack.sell_context1")},
									  {goods->goods_name, colorOnLightBackground(getRGBColorByQuality(goods->color))}};
	if(count > 1)
		question.push_back({"×" + std::to_string(count)});
	writeLine(*content, question, LinePosition::above);

	// Widened before multiplying, since 50000 × 100000 exceeds a 32-bit int.
	const int64_t price = int64_t(goods->sell_price) * count;
	writeLine(*content,
			  {{text("pack.sell_context2")},
			   {std::to_string(price), colorOnLightBackground(Color::RED)},
			   {text("pack.sell_context3")}},
			  LinePosition::below);
	showAlert(AlertOKCancel{.content = "", .nodeContent = content, .okCallback = std::move(onConfirmed)});
}
