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
constexpr Size LAMP{88, 112};
constexpr float PICTURE = 62, NAME_BELOW = -84, RAYS = 1.1f;
constexpr Vec2 COUNT{44, -30};
constexpr int RARE = GoodQuality::GOLDEN, GLOW = 2101, FIRST_TIER = 3, LAST_TIER = 5;
// All in seconds. The prize appears within OPENS. The lamp floats up or down for DRIFT. The rays turn once in TURN.
constexpr double OPENS = 0.2, DRIFT = 1.5, TURN = 9;
constexpr float RISE = 5;

// Equipment of the higher tiers has a moving light around it, depending on its quality.
std::string getGlowMovement(const GoodsRow &goods)
{
	const int tier = goods.id % 10;
	const bool glows = goods.type == GoodType::eEquip && tier >= FIRST_TIER && tier <= LAST_TIER &&
					   goods.color >= GoodQuality::BLUE && goods.color <= GoodQuality::GOLDEN;
	return glows ? "effect" + std::to_string(goods.color) : "";
}
}

Rgb getLightColor(int quality)
{
	return colorOnDarkBackground(getRGBColorByQuality(quality));
}

int getPrizeQuality(const DATA_REWARD_ITEM &prize)
{
	const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
	const int color = goods ? goods->color : GoodQuality::WHITE;
	return the<DrawCfg>().checkGoldenSpecByID(prize.goods_id) ? std::max<int>(color, GoodQuality::GOLDEN) : color;
}

PrizeLamp::PrizeLamp(const DATA_REWARD_ITEM &prize) : prize(prize)
{
	setSize(LAMP);
	setAnchor({0.5f, 0.5f});
	const int quality = getPrizeQuality(prize);
	const Vec2 middle{LAMP.width / 2, LAMP.height / 2};
	if(quality >= RARE) {
		auto &rays = addNew<Sprite>("draw_rays.png");
		rays.setPosition(middle);
		rays.setScale(RAYS);
		rays.setColor(getLightColor(quality));
		rays.setAdditive(true);
		rays.run(forever(rotateBy(TURN, 360)));
	}
	addNew<Sprite>(fillPlaceholders("draw_lamp_%d.png", {quality})).setPosition(middle);
	content = &addNew<Node>();
	content->setPosition(middle);
	content->setVisible(false);
	const auto picture = createGood(prize.goods_id, {PICTURE, PICTURE});
	const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
	const std::string glow = goods ? getGlowMovement(*goods) : "";
	if(glow.empty())
		content->add(picture);
	else
		content->add(SceneEffect::create(GLOW, {.removes = false,
												.onLoaded =
													[picture](Graph &light) {
														if(Armature *frame = light.getArmature())
															frame->attachNode("reward", picture);
													},
												.movement = glow}));
	auto &name = content->addNew<Label>(getGoodName(prize.goods_id), TextStyle{.size = 18, .outline = 2.4f});
	name.setAnchor({0.5f, 0.5f});
	name.setPosition(0, NAME_BELOW);
	name.setColor(getLightColor(quality));
	if(prize.num > 1) {
		auto &count = content->addNew<Label>("×" + std::to_string(prize.num), TextStyle{.size = 18, .outline = 2.4f});
		count.setAnchor({0.5f, 0.5f});
		count.setPosition(COUNT);
	}
}

void PrizeLamp::showPrize()
{
	if(content->visible())
		return;
	content->setVisible(true);
	content->setScale(0.1f);
	content->run(ease(Ease::backOut, scaleTo(OPENS, 1)));
	const auto drift = [](float up) { return ease(Ease::sineInOut, moveBy(DRIFT, {0, up})); };
	run(forever(sequence(drift(RISE), drift(-RISE))));
	the<SoundManager>().playEffect(getPrizeQuality(prize) >= RARE ? "sound/ui/draw_rare.mp3"
																  : "sound/ui/draw_lamp.mp3");
	Button::addClickHandler(*this, [this] { the<TipsManager>().showUITips(prize, *this); });
}
