#include "ui/Icons.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/wing/WingController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/RewardKinds.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int NO_PICTURE = 82010101; // the goods id whose picture is shown for goods without one
constexpr int GLOW = 2101, CURRENCY_SHINE = 1502; // ids of effects
constexpr const char *SQUARE = "common_tubiaokuang.png", *ROUND = "common_yuanxingtubiaokuang.png";
constexpr Size USUAL{80, 80}; // the icon size for which texts and badges are designed

// Loads the sheets with the pictures of goods, which are then found by their frame names.
struct GoodsSheets {
	GoodsSheets()
	{
		auto &frames = the<Frames>();
		for(const char *sheet : {"ui/common", "ui/commonnew", "ui/common_1", "images/goodsIcon/goodIcons",
								 "images/sacredWeaponIcons/sacred_weapon", "ui/regalia"})
			frames.addSheet(sheet);
		for(int i = 1; i <= 6; i++)
			frames.addSheet("images/goodsIcon/goodIcons_" + std::to_string(i));
	}
};

std::string backgroundFrame(int color)
{
	constexpr const char *PANES[] = {"white", "green", "blue", "purple", "orange"};
	return std::string(color >= 0 && color < static_cast<int>(std::size(PANES)) ? PANES[color] : "white") + ".png";
}

std::string goodsPictureFrame(int goodsId, const GoodsRow *row)
{
	const int icon = row && row->icon ? row->icon : NO_PICTURE;
	const std::string frame = std::to_string(icon) + ".png";
	if(the<Frames>().find(frame))
		return frame;
	ccerr("GOODS %d ICON %s CONFIG ERROR", goodsId, icon);
	return std::to_string(NO_PICTURE) + ".png";
}

// The icon of a currency has the background colour of this quality.
int currencyQuality(int currency)
{
	switch(currency) {
	case RewardType::eGold: return GoodQuality::GOLDEN;
	case RewardType::eExperience:
	case RewardType::eFightingSpirit:
	case RewardType::ePrestige: return GoodQuality::PURPLE;
	case RewardType::eExp:
	case RewardType::ePs:
	case RewardType::eVitality: return GoodQuality::GREEN;
	default: return GoodQuality::BLUE;
	}
}

bool isSquare(const IconLook &look)
{
	return look.frame.value_or(GoodIconType::eRect) == GoodIconType::eRect;
}

const GoodsRow *findGoodsRow(int goodsId)
{
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
	if(!row)
		ccerr("can't find config for good %d", goodsId);
	return row;
}
}

Icon::Icon(const IconLook &look)
{
	the<GoodsSheets>();
	setSize(look.size);
	setAnchor({0.5f, 0.5f});
	if(look.frame != GoodIconType::eNone)
		addPicture(isSquare(look) ? SQUARE : ROUND, -99);
}

Sprite &Icon::addPicture(const std::string &frame, double depth)
{
	auto sprite = std::make_shared<Sprite>(frame);
	sprite->stretchTo(size());
	sprite->setPosition(size().width / 2, size().height / 2);
	add(sprite, depth);
	return *sprite;
}

Label &Icon::addCornerText(const std::string &text, Rgb color, int horizontal, int vertical)
{
	const float scale = size().width / USUAL.width, margin = 10 * scale; // keeps the text inside the background
	const Vec2 side{horizontal < 0 ? 0.f : 1.f, vertical < 0 ? 0.f : 1.f};
	auto &label = addNew<Label>(text, TextStyle{.size = std::clamp(16 * scale, 13.f, 20.f), .outline = 2});
	label.setColor(colorOnDarkBackground(color));
	label.setAnchor(side);
	label.setPosition(side.x * size().width - horizontal * margin, side.y * size().height - vertical * margin * 0.5f);
	return label;
}

std::shared_ptr<Icon> createIcon(const std::string &frame, IconLook look)
{
	auto icon = std::make_shared<Icon>(look);
	if(the<Frames>().find(frame))
		icon->tipsMarker = &icon->addPicture(frame);
	return icon;
}

std::shared_ptr<Icon> createEmptyIcon(IconLook look)
{
	auto icon = std::make_shared<Icon>(IconLook{.size = look.size, .frame = GoodIconType::eNone});
	const bool square = look.frame == GoodIconType::eRect;
	icon->tipsMarker = &icon->addPicture(square ? SQUARE : ROUND);
	if(!square)
		icon->tipsMarker->setOpacity(60); // an empty round frame is dimmed
	return icon;
}

static void addBadge(Icon &icon, int goodsId, const GoodsRow &row)
{
	icon.extraNode = &icon.addNew<Node>();
	if(row.type == GoodType::eEquipFragment)
		icon.labelLv = &icon.addCornerText("Lv" + std::to_string(row.level), Color::GREEN, -1, 1);
	if(row.type != GoodType::eStone)
		return;
	auto &ground = icon.extraNode->addNew<Sprite>("common_dengjidi.png");
	const Size badge = ground.size(), size = icon.size();
	icon.extraNode->setScale(size.width / USUAL.width, size.height / USUAL.height);
	icon.extraNode->setPosition(badge.width / 2 * icon.extraNode->scaleX(),
								size.height - badge.height / 2 * icon.extraNode->scaleY());
	const auto level = getArtNum("common_yushi", goodsId / 100 % 100);
	level->setPosition(-level->size().width / 2, 0);
	icon.extraNode->add(level);
}

void addGlow(Icon &icon, int color)
{
	if(color < GoodQuality::BLUE || color > GoodQuality::GOLDEN)
		return;
	const auto glow = SceneEffect::create(GLOW, {.removes = false, .movement = "effect" + std::to_string(color)});
	const Size size = icon.size();
	glow->setScale(size.width / USUAL.width, size.height / USUAL.height);
	glow->setPosition(size.width / 2, size.height / 2);
	icon.add(glow);
}

std::shared_ptr<Icon> createGoodIcon(int goodsId, IconLook look)
{
	const GoodsRow *row = findGoodsRow(goodsId);
	const bool square = isSquare(look);
	const auto icon = createIcon(square ? backgroundFrame(row ? row->color : 0) : "", look);
	icon->picture = &icon->addPicture(goodsPictureFrame(goodsId, row));
	if(!row)
		return icon;
	if(row->type == GoodType::eGeneralGoods && row->subtype == 1)
		if(const auto overlay = qualityIcon2(row->color, look.size)) {
			overlay->setPosition(look.size.width / 2, look.size.height / 2);
			icon->add(overlay);
		}
	if(look.glow && square && row->type == GoodType::eEquip)
		addGlow(*icon, row->color);
	addBadge(*icon, goodsId, *row);
	return icon;
}

std::shared_ptr<Icon> createEquipIcon(int goodsId, std::optional<int> level, bool addWing, IconLook look)
{
	const auto icon = createGoodIcon(goodsId, look);
	if(!level)
		return icon;
	const int wing = addWing ? the<WingController>().get_wing_stren_add() : 0;
	const int shown = *level + wing;
	icon->addCornerText("+" + std::to_string(shown), wing > 0 ? Color::GOLDEN : Color::WHITE, -1, 1)
		.setVisible(shown >= 1);
	return icon;
}

std::shared_ptr<Icon> createCurrencyIcon(int type, IconLook look)
{
	const RewardKind *kind = findRewardKind(type);
	if(!kind || !kind->icon)
		return createEmptyIcon({.size = look.size, .frame = GoodIconType::eRect});
	const auto icon = createIcon(kind->icon, look);
	icon->addPicture(backgroundFrame(currencyQuality(type)), -1);
	return icon;
}

std::shared_ptr<Icon> translateRewardItemToSprite(const RewardItem &item, IconLook look)
{
	const auto icon = item.type == RewardType::eGoods ? createGoodIcon(adaptToPlayerCareer(item).goods_id, look)
													  : createCurrencyIcon(item.type, look);
	if(look.count)
		icon->labelNum = &icon->addCornerText(format_currency_num(item.num), Color::WHITE, 1, -1);
	return icon;
}

std::shared_ptr<Sprite> createGood(int goodsId, Size size)
{
	the<GoodsSheets>();
	auto picture = std::make_shared<Sprite>(goodsPictureFrame(goodsId, findGoodsRow(goodsId)));
	picture->stretchTo(size);
	return picture;
}

std::shared_ptr<Sprite> qualityIcon2(int quality, Size size)
{
	const int known = quality >= GoodQuality::WHITE && quality <= GoodQuality::GOLDEN ? quality : GoodQuality::WHITE;
	auto overlay = std::make_shared<Sprite>("quality_" + std::to_string(known) + ".png");
	overlay->stretchTo(size);
	return overlay->frame() ? overlay : nullptr;
}

std::string getCurrencySpriteFrameName(int typeOrGoodsId)
{
	constexpr std::pair<int, const char *> GOODS[] = {
		{91170001, "91170001.png"}, {91330001, "common_1_bingjingshi.png"}, {91330002, "common_1_xuantieshi.png"}};
	the<GoodsSheets>();
	for(auto &[id, frame] : GOODS)
		if(id == typeOrGoodsId)
			return frame;
	const RewardKind *kind = findRewardKind(typeOrGoodsId);
	if(kind && kind->smallIcon)
		return kind->smallIcon;
	cclog("can't get currencySpriteFrameName by currencyType %d", typeOrGoodsId);
	return "commonnew_tongqian.png";
}

void addCurrencyEffect(Node &node, const std::string &kind)
{
	constexpr const char *NAME = "currencyEffect";
	auto *effect = node.find<SceneEffect>(NAME);
	if(!effect) {
		const auto made = SceneEffect::create(CURRENCY_SHINE, {.removes = false});
		made->name = NAME;
		made->setPosition(node.size().width / 2, node.size().height / 2);
		node.add(made);
		effect = made.get();
	}
	effect->restartAnimation("effect_" + kind);
}

std::vector<Node *> showGoodTips(const RewardItems &items, Node &parent, RewardLook look)
{
	const float gap = look.gap.value_or(items.size() < 4 ? 10 : 0);
	auto &row = parent.addNew<Node>();
	std::vector<Node *> places;
	for(auto &item : items) {
		auto &place = row.addNew<MenuItem>();
		const auto icon = translateRewardItemToSprite(item, {.count = !look.promised});
		place.setSize(icon->size());
		icon->setPosition(icon->size().width / 2, icon->size().height / 2);
		place.add(icon);
		if(const GoodsRow *row = look.promised ? the<GoodsCfg>().get(item.goods_id) : nullptr;
		   row && row->color > GoodQuality::BLUE)
			addGlow(*icon, row->color);
		place.onTap = [mine = adaptToPlayerCareer(item), shown = icon.get()](int, MenuItem &) {
			const bool equip = mine.goods_id / 1000000 == GoodType::eEquip;
			the<TipsManager>().showTips(equip ? TipsType::eEquip : TipsType::about, mine, *shown);
		};
		places.push_back(&place);
	}
	alignInRow(places, gap);
	const float width = items.size() * (USUAL.width + gap);
	row.setPosition(look.align == Align::start ? width / 2 : look.align == Align::end ? -width / 2 : 0, 0);
	return places;
}
