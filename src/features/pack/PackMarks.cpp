#include "features/pack/PackMarks.h"
#include "config/tables/ComposeCfg.h"
#include "core/MultiLang.h"
#include "features/pack/PackRules.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
enum MarkTag { BETTER = 1000, COMPOSABLE, GIFT };

// Adds the mark if it is needed but missing. Removes it if it is no longer needed.
template <class AddMark> void updateMark(Node &parent, int tag, bool isNeeded, AddMark addMark)
{
	Node *mark = parent.findChild(tag);
	if(mark && !isNeeded)
		mark->remove();
	if(!mark && isNeeded)
		addMark();
}

bool isComposable(const DATA_GOODS_BRIEF &item)
{
	const ComposeRow *rule = the<ComposeCfg>().get(item.goods_id);
	return rule && item.num >= rule->required_num; // only the stack in this cell counts
}

// Adds a ribbon at the icon's upper right corner. The ribbon's parent is the node for badges, so the position and scale
// of that node are cancelled out.
void addRibbon(Icon &icon)
{
	Node &badges = *icon.extraNode;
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
	badges.add(ribbon, -1, COMPOSABLE);
}

void addSprite(Node &cell, int tag, const char *frame, Vec2 position)
{
	const auto sprite = std::make_shared<Sprite>(frame);
	sprite->setPosition(position);
	cell.add(sprite, 1, tag);
}
}

void updateItemMarks(Node &cell, const DATA_GOODS_BRIEF &item, Icon &icon)
{
	updateMark(cell, BETTER, isEquipMorePowerful(item.goods_id), [&] {
		addSprite(cell, BETTER, "commonnew_lvsejiantou.png", {27, -27});
	});
	if(icon.extraNode)
		updateMark(*icon.extraNode, COMPOSABLE, isComposable(item), [&] { addRibbon(icon); });
	const bool canOpen = item.goods_id == DRAW_BREEZE10_GOODS_ID || isGiftBagCanUse(item.goods_id);
	updateMark(cell, GIFT, canOpen, [&] { addSprite(cell, GIFT, "common_gantanhao.png", {31, 31}); });
}
