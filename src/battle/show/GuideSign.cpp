#include "battle/show/GuideSign.h"
#include "battle/fighter/Obj.h"
#include "battle/show/AtkGuide.h"
#include "config/Literal.h"
#include "config/Registry.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "engine/KeyValueStore.h"
#include "features/role/RoleController.h"
#include <utility>

namespace {
// A getGuideRow's row: id of its predecessor, resource of the arrow, position and text.
const Literal &getGuideRow(int id)
{
	return the<Registry>().getList("atkGuideConf." + std::to_string(id));
}
}

void GuideSign::addAtkGuide(Obj &target, int guideId)
{
	const ObjId role = the<RoleController>().getRoleID();
	const std::string key = "AtkGuide_" + std::to_string(guideId) + "_" + std::to_string(role.value());
	auto &store = the<KeyValueStore>();
	if(!store.getBool(key, true))
		return;
	store.setBool(key, false);

	const int predecessorId = getGuideRow(guideId)[1].num();
	if(predecessorId <= 0)
		return showArrow(target, guideId);
	cclog("Register ON_ATKGUIDE_DONE for prevId %d", predecessorId);
	awaitsPredecessor = the<Event>().Register(ON_ATKGUIDE_DONE, [this, &target, guideId, predecessorId](int doneId) {
		if(doneId != predecessorId)
			return;
		showArrow(target, guideId);
		awaitsPredecessor.cancel();
	});
}

void GuideSign::showArrow(Obj &target, int guideId)
{
	constexpr int BESIDE = 2;
	const auto &row = getGuideRow(guideId);
	const int arrowResId = row[2].num();
	if(sign || arrowResId <= 0)
		return;

	const bool isBesideTarget = row[3].num() == BESIDE;
	sign = AtkGuide::create(arrowResId, guideId, isBesideTarget ? "right" : "", row[4].text());
	const float height = target.getResourceHeight();
	if(isBesideTarget)
		sign->setPosition(-target.mRes.mBoundingBoxX / 2, height / 2);
	else
		sign->setPosition(0, height);
	target.sayNode().addExtraChild(sign);
}

void GuideSign::completeGuide()
{
	const auto doneSign = std::exchange(sign, nullptr);
	if(!doneSign)
		return;
	doneSign->remove();
	the<Event>().Trigger(ON_ATKGUIDE_DONE, doneSign->getGuideId());
}
