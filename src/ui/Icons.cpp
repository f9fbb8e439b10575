/*
 * Builds icons for goods, equipment and currencies by stacking sprites in an Icon node: the frame
 * at the back, then a coloured background, the picture, and texts or a badge. createGoodIcon does
 * the work for goods, createEquipIcon adds a level to its result, and translateRewardItemToSprite
 * chooses between goods and currencies. The raw pointers in an Icon refer to its own children, so
 * they are valid only while those stay in it. Frame names can be looked up only once their sheets
 * are loaded, which is why the Icon constructor, createGood and getCurrencySpriteFrameName touch
 * GoodsSheets first.
 */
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
constexpr int PLACEHOLDER_GOODS_ID = 82010101; // its picture is shown for goods without one
constexpr int GLOW_EFFECT = 2101, CURRENCY_SHINE_EFFECT = 1502; // ids of effects
constexpr const char *SQUARE_FRAME = "common_tubiaokuang.png", *ROUND_FRAME = "common_yuanxingtubiaokuang.png";
constexpr Size USUAL_SIZE{80, 80}; // the icon size for which texts and badges are designed

// Loads the sheets with the pictures of goods, which are then found by their frame names.
struct GoodsSheets {
	// Runs when the shared instance is created, so later uses of the<GoodsSheets>() add nothing.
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

std::string backgroundFrame(int quality)
{
	// Indexed by quality, so the order matters: 3 gives "purple.png".
	constexpr const char *COLORS[] = {"white", "green", "blue", "purple", "orange"};
	// Negative values and those from 5 up fall back to white, which keeps the index inside the
	// array.
	const bool isKnown = quality >= 0 && quality < static_cast<int>(std::size(COLORS));
	return std::string(COLORS[isKnown ? quality : 0]) + ".png";
}

// Needs the sheets to be loaded, because a frame that can't be found yet would count as missing
// and be replaced by the placeholder.
std::string goodsPictureFrame(int goodsId, const GoodsRow *row)
{
	// A missing row and a row whose icon is 0 are treated alike.
	const int icon = row && row->icon ? row->icon : PLACEHOLDER_GOODS_ID;
	const std::string frame = std::to_string(icon) + ".png";
	if(the<Frames>().find(frame))
		return frame;
	ccerr("GOODS %d ICON %s CONFIG ERROR", goodsId, icon);
	return std::to_string(PLACEHOLDER_GOODS_ID) + ".png";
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
	// Also reached by types that are no currency at all.
	default: return GoodQuality::BLUE;
	}
}

bool isSquare(const IconLook &look)
{
	// A frame left out counts as square, but eNone doesn't, so goods without a frame get neither a
	// coloured background nor the glow of equipment.
	return look.frame.value_or(GoodIconType::eRect) == GoodIconType::eRect;
}

const GoodsRow *findGoodsRow(int goodsId)
{
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
	// Callers must cope with null; the log entry is the only other sign of an unknown id.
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
	// An optional without a value also differs from eNone, so the square frame is the default.
	// Depth -99 keeps it behind backgrounds, which are added at -1 or 0.
	if(look.frame != GoodIconType::eNone)
		addPicture(isSquare(look) ? SQUARE_FRAME : ROUND_FRAME, -99);
}

Sprite &Icon::addPicture(const std::string &frame, double depth)
{
	auto sprite = std::make_shared<Sprite>(frame);
	// Uses the icon's current size, so the size has to be set before pictures are added; later
	// changes don't stretch them.
	sprite->stretchTo(size());
	sprite->setPosition(size().width / 2, size().height / 2);
	add(sprite, depth);
	return *sprite;
}

Label &Icon::addCornerText(const std::string &text, Rgb color, int horizontal, int vertical)
{
	constexpr float FONT_SIZE = 16, MIN_FONT_SIZE = 13, MAX_FONT_SIZE = 20;
	const float scale = size().width / USUAL_SIZE.width;
	const float margin = 10 * scale; // keeps the text inside the background
	// Serves both as the label's anchor and as a fraction of the icon's size, so the text grows
	// inwards from its corner however long it is.
	const Vec2 corner{horizontal < 0 ? 0.f : 1.f, vertical < 0 ? 0.f : 1.f}; // 0 to 1, from the lower left

	// An icon 62 wide has a scale of 0.775, and its 12.4 is raised to 13; one 120 wide would get
	// 24 and is held at 20.
	const float fontSize = std::clamp(FONT_SIZE * scale, MIN_FONT_SIZE, MAX_FONT_SIZE);
	auto &label = addNew<Label>(text, TextStyle{.size = fontSize, .outline = 2});
	label.setColor(colorOnDarkBackground(color));
	label.setAnchor(corner);
	// In the lower right corner of an 80 by 80 icon, this gives x = 80 - 10 = 70 and y = 0 + 5 =
	// 5.
	label.setPosition(corner.x * size().width - horizontal * margin,
					  corner.y * size().height - vertical * margin * 0.5f);
	return label;
}

std::shared_ptr<Icon> createIcon(const std::string &frame, IconLook look)
{
	auto icon = std::make_shared<Icon>(look);
	// If the picture is missing, tipsMarker stays null and the icon shows just its frame.
	if(the<Frames>().find(frame))
		icon->tipsMarker = &icon->addPicture(frame);
	return icon;
}

std::shared_ptr<Icon> createEmptyIcon(IconLook look)
{
	constexpr int ROUND_OPACITY = 60; // an empty round frame is dimmed
	// Created without a frame, because the frame is added below as an ordinary picture that
	// tipsMarker can point to.
	const auto icon = std::make_shared<Icon>(IconLook{.size = look.size, .frame = GoodIconType::eNone});
	// Only an explicit eRect gives the square; a frame left out compares unequal to it and ends up
	// round.
	if(look.frame == GoodIconType::eRect) {
		icon->tipsMarker = &icon->addPicture(SQUARE_FRAME);
	} else {
		icon->tipsMarker = &icon->addPicture(ROUND_FRAME);
		icon->tipsMarker->setOpacity(ROUND_OPACITY);
	}
	return icon;
}

// Shows the level of a jade stone on a plate in the upper left corner.
static void addStoneLevel(Icon &icon, int goodsId)
{
	// addBadge must have set extraNode before this is called.
	Node &badge = *icon.extraNode;
	const Size plate = badge.addNew<Sprite>("common_dengjidi.png").size();
	const Size iconSize = icon.size();
	badge.setScale(iconSize.width / USUAL_SIZE.width, iconSize.height / USUAL_SIZE.height);
	// Lies half a scaled plate away from the left and top edges, so the plate fits into the corner
	// at any icon size.
	badge.setPosition(plate.width / 2 * badge.scaleX(), iconSize.height - plate.height / 2 * badge.scaleY());

	// The level is in the third and fourth digits from the right: an id ending in 0567 gives 05,
	// which is level 5.
	const int stoneLevel = goodsId / 100 % 100;
	const auto digits = getArtNum("common_yushi", stoneLevel);
	digits->setPosition(-digits->size().width / 2, 0);
	badge.add(digits);
}

static void addBadge(Icon &icon, int goodsId, const GoodsRow &row)
{
	// Created for each type of goods, even if it stays empty, and before addStoneLevel, which
	// fills it.
	icon.extraNode = &icon.addNew<Node>();
	if(row.type == GoodType::eEquipFragment)
		icon.labelLv = &icon.addCornerText("Lv" + std::to_string(row.level), Color::GREEN, -1, 1);
	else if(row.type == GoodType::eStone)
		addStoneLevel(icon, goodsId);
}

void addGlow(Icon &icon, int quality)
{
	// The quality becomes part of the movement's name below, so values outside this range must not
	// get through.
	if(quality < GoodQuality::BLUE || quality > GoodQuality::GOLDEN)
		return;
	const auto glow =
		SceneEffect::create(GLOW_EFFECT, {.removes = false, .movement = "effect" + std::to_string(quality)});
	const Size size = icon.size();
	glow->setScale(size.width / USUAL_SIZE.width, size.height / USUAL_SIZE.height);
	glow->setPosition(size.width / 2, size.height / 2);
	icon.add(glow);
}

std::shared_ptr<Icon> createGoodIcon(int goodsId, IconLook look)
{
	const GoodsRow *row = findGoodsRow(goodsId);
	const bool hasSquareFrame = isSquare(look);
	// Without a row, quality 0 gives the white background.
	const std::string background = hasSquareFrame ? backgroundFrame(row ? row->color : 0) : "";
	const auto icon = createIcon(background, look);
	icon->picture = &icon->addPicture(goodsPictureFrame(goodsId, row));
	// An unknown id still yields an icon with the placeholder picture, but extraNode and labelLv
	// remain null.
	if(!row)
		return icon;

	const bool isExperienceBook = row->type == GoodType::eGeneralGoods && row->subtype == 1;
	// The overlay is null if its frame isn't in a loaded sheet; the book is then shown without it.
	if(isExperienceBook)
		if(const auto overlay = qualityIcon2(row->color, look.size)) {
			overlay->setPosition(look.size.width / 2, look.size.height / 2);
			icon->add(overlay);
		}
	if(look.glow && hasSquareFrame && row->type == GoodType::eEquip)
		addGlow(*icon, row->color);
	addBadge(*icon, goodsId, *row);
	return icon;
}

std::shared_ptr<Icon> createEquipIcon(int goodsId, std::optional<int> level, bool addWing, IconLook look)
{
	const auto icon = createGoodIcon(goodsId, look);
	// No level means a plain goods icon, whereas level 0 goes on and gets a label that may be
	// hidden.
	if(!level)
		return icon;

	const int wingBonus = addWing ? the<WingController>().get_wing_stren_add() : 0;
	const int totalLevel = *level + wingBonus;
	const Rgb color = wingBonus > 0 ? Color::GOLDEN : Color::WHITE;
	// The sum decides, not the item's own level: level 0 with a wing bonus of 3 shows a golden
	// "+3", while 0 without a bonus stays hidden.
	icon->addCornerText("+" + std::to_string(totalLevel), color, -1, 1).setVisible(totalLevel >= 1);
	return icon;
}

std::shared_ptr<Icon> createCurrencyIcon(int type, IconLook look)
{
	const RewardKind *kind = findRewardKind(type);
	// An unknown type gives an empty square instead of null, so the result can be used without a
	// check. Of the look, only the size is kept.
	if(!kind || !kind->icon)
		return createEmptyIcon({.size = look.size, .frame = GoodIconType::eRect});
	const auto icon = createIcon(kind->icon, look);
	// createIcon has put the picture at depth 0, so -1 slips the colour between it and the frame.
	icon->addPicture(backgroundFrame(currencyQuality(type)), -1);
	return icon;
}

std::shared_ptr<Icon> translateRewardItemToSprite(const RewardItem &item, IconLook look)
{
	std::shared_ptr<Icon> icon;
	if(item.type == RewardType::eGoods)
		icon = createGoodIcon(adaptToPlayerCareer(item).goods_id, look);
	else
		icon = createCurrencyIcon(item.type, look);

	// labelNum stays null when no count is wanted.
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
	const bool isKnown = quality >= GoodQuality::WHITE && quality <= GoodQuality::GOLDEN;
	const int shownQuality = isKnown ? quality : GoodQuality::WHITE;
	auto overlay = std::make_shared<Sprite>("quality_" + std::to_string(shownQuality) + ".png");
	overlay->stretchTo(size);
	// Null tells the caller that there is no such picture.
	return overlay->frame() ? overlay : nullptr;
}

std::string getCurrencySpriteFrameName(int typeOrGoodsId)
{
	constexpr std::pair<int, const char *> GOODS[] = {
		{91170001, "91170001.png"}, {91330001, "common_1_bingjingshi.png"}, {91330002, "common_1_xuantieshi.png"}};
	the<GoodsSheets>();
	// These goods are searched before the reward kinds, so an entry here wins.
	for(auto &[id, frame] : GOODS)
		if(id == typeOrGoodsId)
			return frame;

	const RewardKind *kind = findRewardKind(typeOrGoodsId);
	if(kind && kind->smallIcon)
		return kind->smallIcon;
	cclog("can't get currencySpriteFrameName by currencyType %d", typeOrGoodsId);
	// An unknown id still gets a picture, so the caller always receives a frame name.
	return "commonnew_tongqian.png";
}

void addCurrencyEffect(Node &node, const std::string &kind)
{
	// The name identifies the effect among the node's children; a second call finds it and doesn't
	// stack another one.
	constexpr const char *NAME = "currencyEffect";
	auto *effect = node.find<SceneEffect>(NAME);
	if(!effect) {
		const auto newEffect = SceneEffect::create(CURRENCY_SHINE_EFFECT, {.removes = false});
		newEffect->name = NAME;
		newEffect->setPosition(node.size().width / 2, node.size().height / 2);
		node.add(newEffect);
		effect = newEffect.get();
	}
	// Reached by new and existing effects alike, so a call with another kind switches the one
	// effect to that animation.
	effect->restartAnimation("effect_" + kind);
}

// Adds the icon of a reward that opens its tips when it is tapped.
static Node &addRewardIcon(Node &row, const RewardItem &item, const RewardLook &look)
{
	auto &button = row.addNew<MenuItem>();
	const auto icon = translateRewardItemToSprite(item, {.count = look.amounts && !look.promised});
	button.setSize(icon->size());
	// The icon is placed by its middle, so half its size makes it cover the button exactly.
	icon->setPosition(icon->size().width / 2, icon->size().height / 2);
	button.add(icon);

	// Applies to goods of any type, while createGoodIcon lets only equipment glow.
	if(look.promised) {
		const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
		if(goods && goods->color > GoodQuality::BLUE)
			addGlow(*icon, goods->color);
	}

	// The item is adapted and copied now, as the caller's list may be gone by the time of the tap.
	// The raw pointer is enough because the icon is a child of this button.
	button.onTap = [playerItem = adaptToPlayerCareer(item), icon = icon.get()](int, MenuItem &) {
		const bool isEquipment = getGoodsType(playerItem.goods_id) == GoodType::eEquip;
		the<TipsManager>().showTips(isEquipment ? TipsType::eEquip : TipsType::about, playerItem, *icon);
	};
	return button;
}

std::vector<Node *> showGoodTips(const RewardItems &items, Node &parent, RewardLook look)
{
	const float gap = look.gap.value_or(items.size() < 4 ? 10 : 0);
	auto &row = parent.addNew<Node>();
	// Holds the tappable buttons, not the Icon nodes inside them. They belong to the row, so the
	// pointers must not outlive it.
	std::vector<Node *> icons;
	for(auto &item : items)
		icons.push_back(&addRewardIcon(row, item, look));
	alignInRow(icons, gap);

	// Each icon counts as 80 plus a gap: three icons with a gap of 10 make 270, so the row moves
	// by 135 to start or end at the parent's position.
	const float width = items.size() * (USUAL_SIZE.width + gap);
	if(look.align == Align::start)
		row.setX(width / 2);
	else if(look.align == Align::end)
		row.setX(-width / 2);
	return icons;
}
