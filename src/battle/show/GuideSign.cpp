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
// A guide's row: id of its predecessor, resource of the arrow, position and text.
const Literal &guide(int id)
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
	const int before = guide(guideId)[1].num();
	if(before <= 0)
		return showArrow(target, guideId);
	cclog("Register ON_ATKGUIDE_DONE for prevId %d", before);
	awaitsPredecessor = the<Event>().Register(ON_ATKGUIDE_DONE, [this, &target, guideId, before](int id) {
		if(id != before)
			return;
		showArrow(target, guideId);
		awaitsPredecessor.cancel();
	});
}

void GuideSign::showArrow(Obj &target, int guideId)
{
	constexpr int BESIDE = 2;
	const auto &row = guide(guideId);
	const int arrow = row[2].num();
	if(sign || arrow <= 0)
		return;
	const bool beside = row[3].num() == BESIDE;
	sign = AtkGuide::create(arrow, guideId, beside ? "right" : "", row[4].text());
	const float height = target.getResourceHeight();
	sign->setPosition(beside ? Vec2{float(-target.mRes.mBoundingBoxX / 2), height / 2} : Vec2{0, height});
	target.sayNode().addExtraChild(sign);
}

void GuideSign::completeGuide()
{
	if(const auto shown = std::exchange(sign, nullptr)) {
		shown->remove();
		the<Event>().Trigger(ON_ATKGUIDE_DONE, shown->getGuideId());
	}
}
