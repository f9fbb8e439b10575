#include "scene/SceneOrders.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/show/BattleShow.h"
#include "battle/show/SceneEffect.h"
#include "core/Scheduler.h"
#include "features/dungeon/DungeonController.h"
#include "features/mount/MountController.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_16.h"
#include "scene/BattleCourse.h"
#include "scene/FighterOrders.h"
#include "scene/LookChanges.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneMessages.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"

namespace {
// ---------------------------------------------------------------- new monsters

void addMonster(const MonsterAddedToScene &added)
{
	if(const auto monster = the<SceneController>().createMon(added.mon, added.area, added.mon_init_config))
		the<Scene>().objJoinScene(monster);
}

void summonMonster(const MonsterSummoned &summoned)
{
	if(Node *effects = the<Game>().layer(LayerOrder::eEffectLayer)) {
		const auto effect = SceneEffect::create(AddMonEffectId);
		effect->setPosition(summoned.mon_info.x, summoned.mon_info.y);
		effects->add(effect);
	}

	const auto monster = the<SceneController>().createMon(summoned.mon_info, summoned.area);
	if(!monster)
		return;
	if(const Obj *summoner = findObjByLowerBits(summoned.originator_id))
		monster->followOrient(*summoner);
	the<Scene>().objJoinScene(monster);
}

// The monster returns once its dead body has left the scene.
void reviveMonster(const MonsterRevived &revived)
{
	constexpr double CHECK_INTERVAL_SECONDS = 0.3;
	const auto reviveIfBodyIsGone = [revived] {
		if(the<Scene>().findObj(revived.mon.instance_id))
			return reviveMonster(revived);
		const auto monster = the<SceneController>().createMon(revived.mon, revived.area, revived.mon_init_config);
		if(!monster)
			return;
		cancelRemoteWalk(*monster); // the monster may be the same object as before its death
		monster->resetState();
		the<Scene>().objJoinScene(monster);
		monster->revive();
	};
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene(reviveIfBodyIsGone), CHECK_INTERVAL_SECONDS);
}

// ---------------------------------------------------------------- items

void dropItem(const ItemDropped &dropped)
{
	const auto item = DropItem::create({dropped.reward_item});
	item->setInstID(dropped.instance_id);
	item->setPosition(dropped.x, dropped.y);
	the<Scene>().objJoinScene(item);
}

void receiveReward(Role &role, const PickUp &reward)
{
	role.showCollectTips(reward);
	// Rewards that aren't kept, such as healing, only affect the player who took them.
	const bool isHero = &role == the<Scene>().hero();
	if(isPermanentReward(reward.type) || isHero)
		the<DungeonController>().collectItem(reward);
}

// Removes the item, and lets a light fly to the player who took it. In modes with a team leader, the server hands out
// the items, so the player receives the reward with the light. In the other modes, the hero has already received it in
// MainRole::collectPendingPickItem.
void pickUpItem(Obj &obj, const ItemPickedUp &pickUp)
{
	auto *item = dynamic_cast<DropItem *>(&obj);
	if(!item || item->getCollected())
		return;
	item->onTaken();

	const ObjId teamLeader = the<SceneFeatures>().getCurrentFeature().getTeamLeader();
	const bool serverHandsOutItems = bool(teamLeader);
	const ObjId receiver = pickUp.player_id ? pickUp.player_id : teamLeader;
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(receiver));
	if(!role || !role->battleShow())
		return;

	std::function<void()> onLightArrived;
	if(serverHandsOutItems)
		onLightArrived = whileAlive(*role, [role, reward = item->getRewardItem()] { receiveReward(*role, reward); });
	role->battleShow()->showFlyingReward(*item, *role, onLightArrived);
}

// ---------------------------------------------------------------- mounts

struct MountChanges : LookChanges {};

void showMount(Role &rider, int mountId)
{
	if(the<Game>().isTown()) // if the player was called into a fight meanwhile, his mount stays behind
		the<SceneController>().load_mount(rider, mountId);
}

// The server reports the hero's new mount in the same way as those of other players. So the player's own mounts are
// requested again for every rider.
void changeMount(const PlayerMountChanged &rider)
{
	the<MountController>().query_info();
	the<MountChanges>().applyAtOnce(rider.player_id, rider.mount_id);
}

// ---------------------------------------------------------------- the course of the battle

void clearArea(const AreaCleared &)
{
	the<BattleCourse>().onAreaClearedByServer();
}

void onAllPlayersLoaded()
{
	the<Event>().Trigger(ON_ALL_ROLES_ENTER_SCENE);
}
}

void subscribeToSceneMessages()
{
	subscribeToFighterMessages();
	onSceneMessage(addMonster);
	onSceneMessage(summonMonster);
	onSceneMessage(reviveMonster);
	onSceneMessage(dropItem);
	onObjMessage(pickUpItem);
	onSceneMessage(clearArea);

	auto &socket = the<GameSocket>();
	the<MountChanges>().start(&DATA_SCENE_USER::mount_id, showMount);
	socket.on<PlayerMountChanged>(changeMount);
	socket.on<AllPlayersLoaded>(onAllPlayersLoaded);
	socket.on<FightReadiness>([](const FightReadiness &state) {
		if(state.flag == 1)
			onAllPlayersLoaded();
	});
}
