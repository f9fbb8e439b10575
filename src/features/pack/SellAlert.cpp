#include "features/pack/SellAlert.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr float LETTERS = 24;

struct Words {
	std::string text;
	Rgb color = INK;
};

// Writes the texts in one centred line. It lies above the middle if side is 1, below it if side is -1.
void writeLine(Node &on, const std::vector<Words> &line, int side)
{
	std::vector<Label *> labels;
	float width = 0;
	for(auto &words : line) {
		auto &label = on.addNew<Label>(words.text, LETTERS);
		label.setColor(words.color);
		label.setAnchor({0, 0.5f});
		labels.push_back(&label);
		width += label.size().width;
	}
	const float height = labels.front()->size().height;
	float x = -width / 2;
	for(Label *label : labels) {
		label->setPosition(x, side * height / 2);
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
	std::vector<Words> what{{text("pack.sell_context1")},
							{goods->goods_name, colorOnLightBackground(getRGBColorByQuality(goods->color))}};
	if(count > 1)
		what.push_back({"×" + std::to_string(count)});
	writeLine(*content, what, 1);
	writeLine(*content,
			  {{text("pack.sell_context2")},
			   {std::to_string(int64_t(goods->sell_price) * count), colorOnLightBackground(Color::RED)},
			   {text("pack.sell_context3")}},
			  -1);
	showAlert(AlertOKCancel{.content = "", .nodeContent = content, .okCallback = std::move(onConfirmed)});
}
