/*
 * Builds the picture of one prize and reveals it later. The constructor adds the lamp, with
 * turning rays behind the rarer prizes, and a content node that holds the picture, the name and
 * the count but stays hidden. showPrize then makes this node visible, starts the movement and the
 * sound, and makes the lamp react to taps. Rays, lamp image, name colour and sound all depend on
 * getPrizeQuality, so they agree about how rare a prize is.
 */
#include "features/draw/PrizeLamp.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DrawCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
// From this quality on, a prize gets rays and the sound for rare prizes.
constexpr int MIN_RARE_QUALITY = GoodQuality::GOLDEN;

// Equipment of the higher tiers has a moving light around it, depending on its quality. Returns the name of the light's
// animation, or an empty string.
std::string getGlowMovement(const GoodsRow &goods)
{
	// The tier is the last decimal digit of the goods id: equipment with id 1234 has tier 4 and
	// can glow, 1236 has tier 6 and can't.
	constexpr int FIRST_GLOWING_TIER = 3, LAST_GLOWING_TIER = 5;
	const int tier = goods.id % 10;
	const bool isHighTier = tier >= FIRST_GLOWING_TIER && tier <= LAST_GLOWING_TIER;
	const bool hasGlowColor = goods.color >= GoodQuality::BLUE && goods.color <= GoodQuality::GOLDEN;
	const bool glows = goods.type == GoodType::eEquip && isHighTier && hasGlowColor;
	return glows ? "effect" + std::to_string(goods.color) : "";
}

// Adds a centred text in the style of the lottery.
Label &addPrizeLabel(Node &parent, const std::string &labelText, Vec2 position)
{
	auto &label = parent.addNew<Label>(labelText, TextStyle{.size = 18, .outline = 2.4f});
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(position);
	return label;
}
}

Rgb getLightColor(int quality)
{
	return colorOnDarkBackground(getRGBColorByQuality(quality));
}

// Goods without a row in the table count as white. A sacred weapon is raised to golden if its
// colour is lower, and keeps a colour that is higher.
int getPrizeQuality(const DATA_REWARD_ITEM &prize)
{
	const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
	const int color = goods ? goods->color : GoodQuality::WHITE;
	const bool isSacredWeapon = the<DrawCfg>().checkGoldenSpecByID(prize.goods_id);
	return isSacredWeapon ? std::max<int>(color, GoodQuality::GOLDEN) : color;
}

PrizeLamp::PrizeLamp(const DATA_REWARD_ITEM &prize) : prize(prize)
{
	constexpr Size SIZE{88, 112};
	constexpr Vec2 MIDDLE{SIZE.width / 2, SIZE.height / 2};
	setSize(SIZE);
	setAnchor({0.5f, 0.5f});

	const int quality = getPrizeQuality(prize);
	if(quality >= MIN_RARE_QUALITY)
		addRays(quality, MIDDLE);
	addNew<Sprite>(fillPlaceholders("draw_lamp_%d.png", {quality})).setPosition(MIDDLE);

	constexpr Vec2 NAME_POSITION{0, -84}, COUNT_POSITION{44, -30};
	// The node must exist before addPicture is called, which adds the picture to it.
	content = &addNew<Node>();
	content->setPosition(MIDDLE);
	content->setVisible(false);
	addPicture();
	addPrizeLabel(*content, getGoodName(prize.goods_id), NAME_POSITION).setColor(getLightColor(quality));
	if(prize.num > 1)
		addPrizeLabel(*content, "×" + std::to_string(prize.num), COUNT_POSITION);
}

void PrizeLamp::addRays(int quality, Vec2 position)
{
	constexpr double SECONDS_PER_TURN = 9;
	auto &rays = addNew<Sprite>("draw_rays.png");
	rays.setPosition(position);
	rays.setScale(1.1f);
	rays.setColor(getLightColor(quality));
	rays.setAdditive(true);
	rays.run(forever(rotateBy(SECONDS_PER_TURN, 360)));
}

void PrizeLamp::addPicture()
{
	constexpr float PICTURE_SIZE = 62;
	constexpr int GLOW_EFFECT = 2101;
	const auto picture = createGood(prize.goods_id, {PICTURE_SIZE, PICTURE_SIZE});
	const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
	const std::string glowMovement = goods ? getGlowMovement(*goods) : "";
	if(glowMovement.empty()) {
		content->add(picture);
		return;
	}

	// The lambda holds its own copy of the picture's handle, because it may run after addPicture
	// has returned.
	const auto attachPicture = [picture](Graph &glow) {
		if(Armature *figure = glow.getArmature())
			figure->attachNode("reward", picture);
	};
	content->add(
		SceneEffect::create(GLOW_EFFECT, {.removes = false, .onLoaded = attachPicture, .movement = glowMovement}));
}

void PrizeLamp::showPrize()
{
	constexpr double APPEAR_SECONDS = 0.2, FLOAT_SECONDS = 1.5;
	constexpr float FLOAT_HEIGHT = 5;
	// Visible content means that the prize has been revealed already. Without this check, another
	// call would start a second floating movement, repeat the sound and add another click handler.
	if(content->visible())
		return;
	content->setVisible(true);
	content->setScale(0.1f);
	content->run(ease(Ease::backOut, scaleTo(APPEAR_SECONDS, 1)));

	// The moves are relative: 5 up in 1.5 seconds, then 5 down in the next 1.5, so each round ends
	// where it began. They run on the whole lamp, whereas the growing above affects the content
	// alone.
	const auto floatBy = [](float height) { return ease(Ease::sineInOut, moveBy(FLOAT_SECONDS, {0, height})); };
	run(forever(sequence(floatBy(FLOAT_HEIGHT), floatBy(-FLOAT_HEIGHT))));

	const bool isRare = getPrizeQuality(prize) >= MIN_RARE_QUALITY;
	the<SoundManager>().playEffect(isRare ? "sound/ui/draw_rare.mp3" : "sound/ui/draw_lamp.mp3");
	Button::addClickHandler(*this, [this] { the<TipsManager>().showUITips(prize, *this); });
}
