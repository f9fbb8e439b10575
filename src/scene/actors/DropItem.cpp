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
// Items fall from a height of FROM units. GRAVITY is in units per second squared.
constexpr double FROM = 100, GRAVITY = 3000;
constexpr float SLIDE = 450; // speed to the side while falling, in units a second
// An expired item blinks for VANISHES seconds. If an effect replaces a collected item, it takes COLLECTED_ON_THE_SPOT
// seconds.
constexpr double VANISHES = 1.2, COLLECTED_ON_THE_SPOT = 1;
constexpr int LAUNCHERS = 460; // a launcher's resource id is this number followed by the goods id
constexpr const char *GOODS_BONE = "icon";
constexpr float GOODS_SIZE = 72, NAME_ABOVE = 80;

bool needsAttackButton(int type)
{
	return type == RewardType::eChangeWeapon || type == RewardType::eSkillLauncher ||
		   type == RewardType::eSacredWeaponLauncher;
}

DropItem::Kind kindOf(const PickUp &reward)
{
	DropItem::Kind kind;
	if(const auto *row = the<DropItemTpltCfg>().get(reward.type))
		kind = {row->res_id, row->duration, row->collect_res_id};
	if(reward.type == RewardType::eChangeWeapon) {
		if(const auto *weapon = the<ChangeWeaponCfg>().get(reward.goods_id)) {
			if(weapon->dropItemResOverride > 0)
				kind.resId = weapon->dropItemResOverride;
			if(weapon->dropItemDurationOverride >= 0)
				kind.duration = weapon->dropItemDurationOverride;
		}
	} else if(needsAttackButton(reward.type)) {
		const int own = std::atoi((std::to_string(LAUNCHERS) + std::to_string(reward.goods_id)).c_str());
		if(the<ResCfg>().get(own))
			kind.resId = own;
	}
	return kind;
}
}

std::shared_ptr<DropItem> DropItem::create(const PickUp &reward)
{
	const auto made = std::make_shared<DropItem>(reward, kindOf(reward));
	made->loadAnimate();
	return made;
}

void DropItem::dropFrom(const Obj &owner, const DropRow &drop, Vec2 offset, int guideId)
{
	if(drop.type <= 0 || (isPermanentReward(drop.type) && sceneKind(the<Game>().getSceneType()).findsNothing))
		return;
	const auto item = create({{drop.type, drop.num, drop.id}});
	item->setPosition(owner.position() + offset);
	if(guideId > 0)
		item->attachedData<GuideSign>().addAtkGuide(*item, guideId);
	item->setInstID(owner.scene()->reserveId(ObjType::eDropItem));
	owner.authority().onItemDropped(*item);
	owner.scene()->objJoinScene(item);
}

DropItem::DropItem(const PickUp &reward, const Kind &kind)
	: Obj(kind.resId, ObjType::eDropItem), reward(reward), kind(kind),
	  fallDirection(the<GameRandom>().fromOneTo(100) > 50 ? 1 : -1)
{
	mTpltID = reward.type;
	if(kind.duration > 0 && isAutoCollectable())
		passed = the<Event>().Register(ON_DUNGEON_PASSED, [this] { expire(); });
}

bool DropItem::isAutoCollectable() const
{
	return !needsAttackButton(reward.type);
}

void DropItem::initAfterResLoaded()
{
	Obj::initAfterResLoaded();
	// Not `authority()`, which needs a scene: the body may load before the item joins one.
	if(the<Scene>().authority->dropsFlyToHero())
		setCurrentFloatingHeight(FROM);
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
	const GoodsRow *goods = the<GoodsCfg>().get(reward.goods_id);
	const auto look = std::make_shared<Node>();
	look->add(createGood(reward.goods_id, {GOODS_SIZE, GOODS_SIZE}));
	if(goods) {
		const auto name = createPickUpSign(getGoodName(reward.goods_id), getRGBColorByQuality(goods->color));
		name->setY(NAME_ABOVE);
		look->add(name);
	}
	getArmature()->attachNode(GOODS_BONE, look);
}

void DropItem::step(double dt)
{
	Obj::step(dt);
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
	speed += GRAVITY * dt;
	setCurrentFloatingHeight(std::max(0.0, getCurrentFloatingHeight() - speed * dt));
	setX(position().x + fallDirection * SLIDE * dt);
}

void DropItem::offerPickUpIfHeroNear()
{
	MainRole *hero = scene()->hero();
	if(!hero)
		return;
	// In battles that a server decides, dead players and their ghosts can't collect anything.
	const bool mayTake = hero->getOriginalBody().attr.hp > 0 || authority().isBattleDecidedHere();
	if(mayTake && getBoundingBox().intersects(hero->calcBeAtkRect()))
		hero->mPendingPickItem = getInstID();
	else if(hero->mPendingPickItem == getInstID())
		hero->mPendingPickItem = {};
}

void DropItem::expire()
{
	if(collected)
		return;
	if(isAutoCollectable()) {
		the<DungeonController>().collectItem(reward);
		return beCollected();
	}
	kind.duration = 0;
	run(blink(VANISHES, 3));
	callLater(VANISHES, [this] { removeSelf(); });
}

void DropItem::onTaken()
{
	if(std::exchange(collected, true))
		return;
	passed.cancel();
	attachedData<GuideSign>().completeGuide();
	removeSelf();
}

void DropItem::beCollected()
{
	if(std::exchange(collected, true))
		return;
	passed.cancel();
	the<Event>().Trigger(ON_CHILDREN_DROP_ITEM, *this);
	attachedData<GuideSign>().completeGuide();
	if(kind.collectResId > 0) {
		setAnimationVisible(false);
		if(battleShow())
			battleShow()->playEffect(kind.collectResId, 1, *this);
		return callLater(COLLECTED_ON_THE_SPOT, [this] { removeSelf(); });
	}
	if(MainRole *hero = scene() ? scene()->hero() : nullptr; hero && battleShow())
		battleShow()->showFlyingReward(*this, *hero,
									   whileAlive(*hero, [hero, reward = reward] { hero->showCollectTips(reward); }));
	removeSelf();
}
