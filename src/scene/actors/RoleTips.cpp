// Role: shows collected rewards above its head.
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "scene/actors/PickUpSign.h"
#include "scene/actors/Role.h"
#include "ui/Formats.h"
#include "ui/RewardText.h"

namespace {
bool hasTip(int rewardType)
{
	switch(rewardType) {
	case RewardType::eGold:
	case RewardType::eCoin:
	case RewardType::eGoods:
	case RewardType::eExperience:
	case RewardType::eInBattleHpUp:
	case RewardType::eInBattleForceUp: return true;
	default: return false;
	}
}

std::shared_ptr<Node> createTip(const RewardItem &reward)
{
	std::string words = translateRewardItemToString(reward);
	if(reward.type != RewardType::eGoods)
		return createPickUpSign(words + " +" + std::to_string(reward.num), Color::GREEN);
	const GoodsRow *goods = the<GoodsCfg>().get(reward.goods_id);
	// An id missing from the goods table still gets a tip, in green.
	return createPickUpSign(words, goods ? getRGBColorByQuality(goods->color) : Color::GREEN);
}
}

void Role::showCollectTips(const RewardItem &reward)
{
	constexpr size_t MAX_TIPS = 4;
	constexpr float TIP_HEIGHT = 30, DISTANCE_FROM_HEAD = 10;
	const auto visibleTips = sayNode().getExtraChildren();
	// A fifth reward gets no tip while four are still shown, and it isn't queued for later.
	if(!hasTip(reward.type) || visibleTips.size() >= MAX_TIPS)
		return;
	// Makes room at the bottom: tips at 10 and 40 above the head go to 40 and 70, and the new one
	// takes 10.
	for(Node *olderTip : visibleTips)
		olderTip->setY(olderTip->position().y + TIP_HEIGHT);

	const auto place = std::make_shared<Node>(); // later tips move this node up, while the tip itself rises within it
	place->setY(getResourceHeight() + DISTANCE_FROM_HEAD);
	sayNode().addExtraChild(place);

	const auto tip = createTip(reward);
	tip->passOpacityToChildren(true);
	place->add(tip);
	// The tip lives 0.5 + 2 + 0.2 = 2.7 s, then frees its slot. The lambda holds a plain
	// reference, since a shared_ptr would make the place own itself through its tip.
	tip->run(sequence(moveBy(0.5, {0, 40}), wait(2), parallel(moveBy(0.2, {0, 10}), fadeOut(0.2)),
					  call([&place = *place] { place.remove(); })));
}
