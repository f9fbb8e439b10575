/*
 * Lays out prizes as a grid of icons with optional names and glows. Each prize is first adapted to
 * the player's career, and that version then supplies the icon, the glow and the name.
 */
#include "features/activity/Prizes.h"
#include "config/tables/GoodsCfg.h"
#include "ui/Icons.h"

namespace {
void showPrizeName(Node &parent, const RewardItem &prize, PrizeLook::Name style)
{
	constexpr Rgb DARK{0x1E, 0x13, 0x10}, LIGHT{0xFF, 0xF3, 0xD2};
	if(style == PrizeLook::none)
		return;
	if(style == PrizeLook::onRibbon)
		parent.addNew<Sprite>("common_hongsepiaodai.png");

	// Goods are named by their id; a prize without one is a currency and is named by its type.
	const std::string name = prize.goods_id > 0 ? getGoodName(prize.goods_id) : getCurrencyName(prize.type);
	auto &label = parent.addNew<Label>(name, TextStyle{.size = style == PrizeLook::onRibbon ? 16.f : 18.f});
	label.setColor(style == PrizeLook::onPaper ? DARK : LIGHT);
}
}

int glowQuality(const RewardItem &prize, int)
{
	const GoodsRow *row = prize.goods_id > 0 ? the<GoodsCfg>().get(prize.goods_id) : nullptr;
	const bool glows = row && (row->color == GoodQuality::PURPLE || row->color == GoodQuality::GOLDEN);
	return glows ? row->color : 0;
}

void addRewardGlow(Node &rewardNode, int quality)
{
	// Needs a node whose first child is the Icon: the cast doesn't check this, and a node without
	// children has no front().
	addGlow(static_cast<Icon &>(*rewardNode.children().front()), quality);
}

void showPrizes(Node &parent, const RewardItems &prizes, const PrizeLook &look)
{
	constexpr float NORMAL_ICON_SIZE = 80;
	constexpr float NAME_DISTANCE = 18; // between the icon's lower edge and the middle of the prize's name
	// Moves the first icon left by half the row's width: three prizes at a pitch of 146 stand at
	// -146, 0 and 146.
	const float firstX = look.centred ? -look.pitch.width * (std::ssize(prizes) - 1) / 2 : 0;
	const auto getGlowQuality = look.getGlowQuality ? look.getGlowQuality : glowQuality;

	parent.removeChildren();
	for(size_t i = 0; i < prizes.size(); i++) {
		const RewardItem prize = adaptToPlayerCareer(prizes[i]);
		// Fills row by row: with four columns, the sixth prize (i = 5) is in row 1, column 1.
		// `columns` must not be 0.
		const int row = int(i) / look.columns, column = int(i) % look.columns;
		auto &cell = parent.addNew<Node>();
		cell.setPosition(firstX + column * look.pitch.width, -row * look.pitch.height);

		auto &iconNode = cell.addNew<Node>();
		iconNode.setScale(look.size / NORMAL_ICON_SIZE);
		for(Node *rewardNode : showGoodTips({prize}, iconNode))
			if(const int quality = getGlowQuality(prize, i + 1))
				addRewardGlow(*rewardNode, quality);

		auto &nameNode = cell.addNew<Node>();
		nameNode.setY(-look.size / 2 - NAME_DISTANCE);
		showPrizeName(nameNode, prize, look.name);
	}
}
