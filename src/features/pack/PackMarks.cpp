#include "features/pack/PackMarks.h"
#include "config/tables/ComposeCfg.h"
#include "core/MultiLang.h"
#include "features/pack/PackRules.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
struct MarkPlace {
	int tag; // by which the mark is found again
	double depth;
};
constexpr MarkPlace BETTER{1000, 1}, COMPOSABLE{1001, -1}, GIFT{1002, 1};

// Adds the mark if it is needed but missing. Removes it if it is no longer needed.
template <class CreateMark> void updateMark(Node &parent, MarkPlace place, bool isNeeded, CreateMark createMark)
{
	Node *mark = parent.findChild(place.tag);
	if(mark && !isNeeded)
		mark->remove();
	if(!mark && isNeeded)
		parent.add(createMark(), place.depth, place.tag);
}

bool isComposable(const DATA_GOODS_BRIEF &item)
{
	const ComposeRow *rule = the<ComposeCfg>().get(item.goods_id);
	return rule && item.num >= rule->required_num; // only the stack in this cell counts
}

// Creates a ribbon for the icon's upper right corner. Its parent will be the icon's node for badges, so the position
// and scale of that node are cancelled out.
std::shared_ptr<Node> createRibbon(const Icon &icon)
{
	const Node &badges = *icon.extraNode;
	const auto ribbon = std::make_shared<Sprite>("common_lvsebiaoqian.png");
	const Vec2 corner{icon.size().width - ribbon->size().width / 2 - 4,
					  icon.size().height - ribbon->size().height / 2 - 4};
	ribbon->setPosition((corner.x - badges.position().x) / badges.scaleX(),
						(corner.y - badges.position().y) / badges.scaleY());
	ribbon->setScale(1 / badges.scaleX(), 1 / badges.scaleY());

	auto &word = ribbon->addNew<Label>(text("compose.composable"), TextStyle{.size = 13, .outline = 1.4f});
	word.setColor(colorOnDarkBackground(Color::WHITE));
	word.setAnchor({0.5f, 0.5f});
	word.setRotation(45);
	word.setPosition(ribbon->size().width * 0.58f, ribbon->size().height * 0.58f);
	return ribbon;
}

std::shared_ptr<Node> createSprite(const char *frame, Vec2 position)
{
	auto sprite = std::make_shared<Sprite>(frame);
	sprite->setPosition(position);
	return sprite;
}
}

void updateItemMarks(Node &cell, const DATA_GOODS_BRIEF &item, Icon &icon)
{
	updateMark(cell, BETTER, isEquipMorePowerful(item.goods_id), [] {
		return createSprite("commonnew_lvsejiantou.png", {27, -27});
	});
	if(icon.extraNode)
		updateMark(*icon.extraNode, COMPOSABLE, isComposable(item), [&] { return createRibbon(icon); });
	updateMark(cell, GIFT, hasUseMark(item.goods_id), [] { return createSprite("common_gantanhao.png", {31, 31}); });
}
