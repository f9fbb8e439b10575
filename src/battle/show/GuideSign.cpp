/*
 * Shows an arrow at a target once per character and guide, which the key-value store remembers. A
 * guide without a predecessor appears at once. Another one subscribes to the event that
 * `completeGuide` triggers, so signs on different targets follow each other without knowing one
 * another.
 */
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
struct ArrowRow {
	int predecessorId, resId;
	bool isBesideTarget; // else the arrow is above the target
	std::string text;
};

ArrowRow readArrowRow(int guideId)
{
	constexpr int BESIDE_TARGET = 2;
	const Literal &row = the<Registry>().getList("atkGuideConf." + std::to_string(guideId));
	return {int(row[1].num()), int(row[2].num()), row[3].num() == BESIDE_TARGET, row[4].text()};
}
}

void GuideSign::addAtkGuide(Obj &target, int guideId)
{
	const ObjId role = the<RoleController>().getRoleID();
	const std::string key = "AtkGuide_" + std::to_string(guideId) + "_" + std::to_string(role.value());
	auto &store = the<KeyValueStore>();
	// A missing key counts as true. Guide 3 and role 7 share the key "AtkGuide_3_7".
	const bool isNewForCharacter = store.getBool(key, true);
	if(!isNewForCharacter)
		return;
	// The guide counts as seen from here on, even if its arrow still has to wait for the
	// predecessor.
	store.setBool(key, false);

	const int predecessorId = readArrowRow(guideId).predecessorId;
	if(predecessorId <= 0)
		return showArrow(target, guideId);
	cclog("Register ON_ATKGUIDE_DONE for prevId %d", predecessorId);
	// The handler refers to this object and to the target without owning them, so both must exist
	// as long as the subscription does.
	awaitsPredecessor = the<Event>().Register(ON_ATKGUIDE_DONE, [this, &target, guideId, predecessorId](int doneId) {
		if(doneId != predecessorId)
			return;
		showArrow(target, guideId);
		awaitsPredecessor.cancel();
	});
}

void GuideSign::showArrow(Obj &target, int guideId)
{
	const ArrowRow row = readArrowRow(guideId);
	if(sign || row.resId <= 0)
		return;

	sign = AtkGuide::create(row.resId, guideId, row.isBesideTarget ? "right" : "", row.text);
	const float height = target.getResourceHeight();
	// With a bounding box 80 wide and a height of 120, the arrow is placed at (-40, 60) beside the
	// target, or at (0, 120) above it.
	if(row.isBesideTarget)
		sign->setPosition(-target.mRes.mBoundingBoxX / 2, height / 2);
	else
		sign->setPosition(0, height);
	target.sayNode().addExtraChild(sign);
}

void GuideSign::completeGuide()
{
	// Clearing the member first makes a second call do nothing, so the event is triggered once per
	// arrow. The local pointer keeps the sign alive until its id has been read.
	const auto doneSign = std::exchange(sign, nullptr);
	if(!doneSign)
		return;
	doneSign->remove();
	the<Event>().Trigger(ON_ATKGUIDE_DONE, doneSign->getGuideId());
}
