#include "features/activity/Prizes.h"
#include "config/tables/GoodsCfg.h"
#include "ui/Icons.h"

namespace {
constexpr float USUAL = 80; // normal size of an icon

void writeName(Node &below, const RewardItem &prize, PrizeLook::Name how)
{
	if(how == PrizeLook::none)
		return;
	if(how == PrizeLook::onRibbon)
		below.addNew<Sprite>("common_hongsepiaodai.png");
	constexpr Rgb INK{0x1E, 0x13, 0x10}, GLOW{0xFF, 0xF3, 0xD2};
	auto &name = below.addNew<Label>(prize.goods_id > 0 ? getGoodName(prize.goods_id) : getCurrencyName(prize.type),
									 TextStyle{.size = how == PrizeLook::onRibbon ? 16.f : 18.f});
	name.setColor(how == PrizeLook::onPaper ? INK : GLOW);
}
}

int glowQuality(const RewardItem &prize, int)
{
	const GoodsRow *row = prize.goods_id > 0 ? the<GoodsCfg>().get(prize.goods_id) : nullptr;
	return row && (row->color == GoodQuality::PURPLE || row->color == GoodQuality::GOLDEN) ? row->color : 0;
}

void showPrizes(Node &parent, const RewardItems &prizes, const PrizeLook &look)
{
	constexpr float BELOW = 18; // distance between the icon's lower edge and the prize's name
	const float first = look.centred ? -look.pitch.width * (std::ssize(prizes) - 1) / 2 : 0;
	parent.removeChildren();
	for(size_t i = 0; i < prizes.size(); i++) {
		const RewardItem prize = adaptToPlayerCareer(prizes[i]);
		auto &cell = parent.addNew<Node>();
		cell.setPosition(first + i % look.columns * look.pitch.width, -(int(i) / look.columns) * look.pitch.height);
		auto &icon = cell.addNew<Node>();
		icon.setScale(look.size / USUAL);
		for(Node *shown : showGoodTips({prize}, icon))
			if(const int quality = (look.getGlowQuality ? look.getGlowQuality : glowQuality)(prize, i + 1))
				addGlow(static_cast<Icon &>(*shown->children().front()), quality);
		auto &below = cell.addNew<Node>();
		below.setY(-look.size / 2 - BELOW);
		writeName(below, prize, look.name);
	}
}
