/*
 * Lets rewards drop to the ground and brings them to the hero. An item gets its body and duration
 * from getKind, and once in a scene, step() makes it fall, offers it to a hero who touches it, and
 * counts its time on the ground. If the authority doesn't let drops fly to the hero, step() only
 * makes the offer. The flag `collected` is shared by beCollected() and onTaken(), so that just the
 * first of them takes effect.
 */
#include "scene/actors/DropItem.h"
#include "battle/BattleAuthority.h"
#include "battle/show/BattleShow.h"
#include "battle/show/GuideSign.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/DropItemTpltCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Drops.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "features/dungeon/DungeonController.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/PickUpSign.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include <utility>

namespace {
bool needsAttackButton(int type)
{
	return type == RewardType::eChangeWeapon || type == RewardType::eSkillLauncher ||
		   type == RewardType::eSacredWeaponLauncher;
}

// A launcher's resource id is 460 followed by its goods id.
int getLauncherResId(int goodsId)
{
	// Goods id 1203 gives 4601203. An id of more than six digits would exceed the range of int.
	return std::atoi(("460" + std::to_string(goodsId)).c_str());
}

// Later sources win: first the defaults of Kind, then the row for the reward type, then what
// belongs to the single weapon or launcher.
DropItem::Kind getKind(const PickUp &reward)
{
	DropItem::Kind kind;
	if(const auto *row = the<DropItemTpltCfg>().get(reward.type))
		kind = {row->res_id, row->duration, row->collect_res_id};
	if(reward.type == RewardType::eChangeWeapon) {
		if(const auto *weapon = the<ChangeWeaponCfg>().get(reward.goods_id)) {
			if(weapon->dropItemResOverride > 0)
				kind.resId = weapon->dropItemResOverride;
			// Unlike the resource id above, 0 is a valid override here, as it means no time limit.
			// A negative number keeps the duration of the reward type.
			if(weapon->dropItemDurationOverride >= 0)
				kind.duration = weapon->dropItemDurationOverride;
		}
	} else if(needsAttackButton(reward.type)) {
		const int launcherResId = getLauncherResId(reward.goods_id);
		// A launcher without a body of its own keeps the one of its reward type.
		if(the<ResCfg>().get(launcherResId))
			kind.resId = launcherResId;
	}
	return kind;
}
}

std::shared_ptr<DropItem> DropItem::create(const PickUp &reward)
{
	const auto item = std::make_shared<DropItem>(reward, getKind(reward));
	item->loadAnimate();
	return item;
}

void DropItem::dropFrom(const Obj &owner, const DropRow &drop, Vec2 offset, int guideId)
{
	if(drop.type <= 0)
		return;
	if(isPermanentReward(drop.type) && sceneKind(the<Game>().getSceneType()).noPermanentDrops)
		return;

	const auto item = create({{drop.type, drop.num, drop.id}});
	item->setPosition(owner.position() + offset);
	if(guideId > 0)
		item->attachedData<GuideSign>().addAtkGuide(*item, guideId);
	// The id has to be there before the authority hears of the item and before it joins the scene,
	// because the hero's pending item is remembered by this id.
	item->setInstID(owner.scene()->reserveId(ObjType::eDropItem));
	owner.authority().onItemDropped(*item);
	owner.scene()->objJoinScene(item);
}

DropItem::DropItem(const PickUp &reward, const Kind &kind)
	: Obj(kind.resId, ObjType::eDropItem), reward(reward), kind(kind),
	  fallDirection(the<GameRandom>().fromOneTo(100) > 50 ? 1 : -1)
{
	mTpltID = reward.type;
	// At victory, such an item is collected at once instead of after its remaining time. Weapons
	// and launchers don't take part, nor do items without a time limit.
	if(kind.duration > 0 && isAutoCollectable())
		victorySubscription = the<Event>().Register(ON_DUNGEON_PASSED, [this] { expire(); });
}

bool DropItem::isAutoCollectable() const
{
	return !needsAttackButton(reward.type);
}

void DropItem::initAfterResLoaded()
{
	constexpr double FALL_HEIGHT = 100;
	Obj::initAfterResLoaded();
	// Not `authority()`, which needs a scene: the body may load before the item joins one.
	if(the<Scene>().authority->dropsFlyToHero())
		setCurrentFloatingHeight(FALL_HEIGHT);
	if(reward.type == RewardType::eGoods)
		showGoodsIcon();
}

std::shared_ptr<Node> DropItem::makeShadow() const
{
	if(!mRes.showShadow)
		return nullptr;
	const auto shadow = std::make_shared<Sprite>("hs.png");
	shadow->setScale(0.4f);
	return shadow;
}

void DropItem::showGoodsIcon()
{
	if(!getArmature())
		return;

	constexpr float ICON_SIZE = 72, NAME_Y = 80;
	const GoodsRow *goods = the<GoodsCfg>().get(reward.goods_id);
	const auto iconAndName = std::make_shared<Node>();
	iconAndName->add(createGood(reward.goods_id, {ICON_SIZE, ICON_SIZE}));
	// Goods missing from the table get an icon without a name.
	if(goods) {
		const auto name = createPickUpSign(getGoodName(reward.goods_id), getRGBColorByQuality(goods->color));
		name->setY(NAME_Y);
		iconAndName->add(name);
	}
	getArmature()->attachNode("icon", iconAndName);
}

void DropItem::step(double dt)
{
	Obj::step(dt);
	// Waits for the body, because initAfterResLoaded() sets the height from which the item falls.
	if(!scene() || collected || !isResLoaded())
		return;
	if(!authority().dropsFlyToHero()) // the server decides how long the item stays
		return offerPickUpIfHeroNear();
	if(getCurrentFloatingHeight() > 0)
		return fall(dt);

	offerPickUpIfHeroNear();
	secondsOnGround += dt;
	if(kind.duration > 0 && secondsOnGround > kind.duration)
		expire();
}

void DropItem::fall(double dt)
{
	constexpr double GRAVITY = 3000; // units per second squared
	constexpr float HORIZONTAL_SPEED = 450; // units a second
	// The speed grows first and then moves the item. A frame of 0.02 seconds from rest gives a
	// speed of 60, a fall of 1.2 and a shift of 9 sideways. The whole height of 100 takes about
	// 0.26 seconds, in which the item moves about 116 units to the side.
	speed += GRAVITY * dt;
	setCurrentFloatingHeight(std::max(0.0, getCurrentFloatingHeight() - speed * dt));
	setX(position().x + fallDirection * HORIZONTAL_SPEED * dt);
}

void DropItem::offerPickUpIfHeroNear()
{
	MainRole *hero = scene()->hero();
	if(!hero)
		return;
	// In battles that a server decides, dead players and their ghosts can't collect anything.
	const bool mayTake = hero->getOriginalBody().attr.hp > 0 || authority().isBattleDecidedHere();
	// The hero has room for one pending item. If several touch him, the last one to step wins, and
	// an item out of reach withdraws only its own offer, not that of another.
	if(mayTake && getBoundingBox().intersects(hero->calcBeAtkRect()))
		hero->mPendingPickItem = getInstID();
	else if(hero->mPendingPickItem == getInstID())
		hero->mPendingPickItem = {};
}

void DropItem::expire()
{
	if(collected)
		return;
	// The reward is credited here, since beCollected() only shows the collection and removes the
	// item.
	if(isAutoCollectable()) {
		the<DungeonController>().collectItem(reward);
		return beCollected();
	}

	constexpr double BLINK_SECONDS = 1.2;
	// The time on the ground stays above the old limit, so without this each further step would
	// start the blinking anew. While it blinks, the item can still be picked up.
	kind.duration = 0; // expires only once
	run(blink(BLINK_SECONDS, 3));
	callLater(BLINK_SECONDS, [this] { removeSelf(); });
}

// Unlike beCollected(), this triggers no event and shows no reward flying to the hero, as somebody
// else may have taken the item.
void DropItem::onTaken()
{
	if(collected)
		return;
	collected = true;
	victorySubscription.cancel();
	attachedData<GuideSign>().completeGuide();
	removeSelf();
}

void DropItem::beCollected()
{
	if(collected)
		return;
	// Set before the event, so that a listener who calls this again changes nothing.
	collected = true;
	victorySubscription.cancel();
	the<Event>().Trigger(ON_CHILDREN_DROP_ITEM, *this);
	attachedData<GuideSign>().completeGuide();

	const bool disappearsOnTheSpot = kind.collectResId > 0;
	if(disappearsOnTheSpot) {
		constexpr double EFFECT_SECONDS = 1;
		setAnimationVisible(false);
		if(battleShow())
			battleShow()->playEffect(kind.collectResId, 1, *this);
		// The hidden item stays in the scene for the length of the effect; `collected` keeps
		// step() from offering it again.
		return callLater(EFFECT_SECONDS, [this] { removeSelf(); });
	}

	MainRole *hero = scene() ? scene()->hero() : nullptr;
	if(hero && battleShow()) {
		// The reward is copied because the item is removed right below and may be gone on arrival.
		// The hero may be gone by then as well, hence whileAlive.
		const auto onArrived = whileAlive(*hero, [hero, reward = reward] { hero->showCollectTips(reward); });
		battleShow()->showFlyingReward(*this, *hero, onArrived);
	}
	removeSelf();
}
