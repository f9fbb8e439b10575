// Role: shows collected rewards above its head.
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "scene/actors/PickUpSign.h"
#include "scene/actors/Role.h"
#include "ui/Formats.h"
#include "ui/RewardText.h"

namespace {
constexpr size_t MOST = 4;
constexpr float GAP = 30, ABOVE_HEAD = 10;
constexpr int TOLD_KINDS[] = {RewardType::eGold,	   RewardType::eCoin,		  RewardType::eGoods,
							  RewardType::eExperience, RewardType::eInBattleHpUp, RewardType::eInBattleForceUp};

std::shared_ptr<Node> tip(const RewardItem &reward)
{
	const bool isGoods = reward.type == RewardType::eGoods;
	const GoodsRow *goods = isGoods ? the<GoodsCfg>().get(reward.goods_id) : nullptr;
	std::string words = translateRewardItemToString(reward);
	if(!isGoods)
		words += " +" + std::to_string(reward.num);
	return createPickUpSign(words, goods ? getRGBColorByQuality(goods->color) : Color::GREEN);
}
}

void Role::showCollectTips(const RewardItem &reward)
{
	const auto shown = sayNode().getExtraChildren();
	if(std::find(std::begin(TOLD_KINDS), std::end(TOLD_KINDS), reward.type) == std::end(TOLD_KINDS) ||
	   shown.size() >= MOST)
		return;
	for(Node *earlier : shown)
		earlier->setY(earlier->position().y + GAP);
	const auto place = std::make_shared<Node>(); // later tips move this node up, while the tip itself rises within it
	place->setY(getResourceHeight() + ABOVE_HEAD);
	sayNode().addExtraChild(place);
	const auto rising = tip(reward);
	rising->passOpacityToChildren(true);
	place->add(rising);
	rising->run(sequence(moveBy(0.5, {0, 40}), wait(2), parallel(moveBy(0.2, {0, 10}), fadeOut(0.2)),
						 call([&place = *place] { place.remove(); })));
}
