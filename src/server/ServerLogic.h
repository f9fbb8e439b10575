#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include "scene/actors/Monster.h"
#include "server/HostAuthority.h"
#include "server/SceneRules.h"

class DropItem;
class Role;

inline constexpr EventName<DropItem &, Role *> ON_REMOTE_DROP_ITEM_COLLECTED{"ON_REMOTE_DROP_ITEM_COLLECTED"};
inline constexpr EventName<> ON_REMOTE_PASS_DUNGEON{"ON_REMOTE_PASS_DUNGEON"}; // all monsters of the dungeon are dead

// Runs the battle of a BattleHost: creates the scene, adds the players, and tells the clients what they can't decide
// themselves. A host keeps the same scene as long as it runs.
class ServerLogic {
public:
	void init();
	void update(double dt); // must be called every frame

	ObjId getSceneId() const { return sceneId; } // 0 until the scene is created
	int getSceneType() const; // a SceneType
	// Whether the scene is complete. Monsters that were added before aren't reported to the clients.
	bool isSceneReady() const { return ready; }

	void collect(DropItem &item, Role *collector); // `collector` is null if nobody picked up the item
	DATA_SCENE_USER to_data_scene_user(Role &role) const;

private:
	template <class M> void addListener(void (ServerLogic::*handler)(const M &));
	void onWalk(const ReportWalkVelocity &walk);
	void onCreateScene(const CreateBattleScene &message);
	void onPlayerJoined(const AddPlayerToScene &message);
	void onSnapshotRequested(const RequestBattleSnapshot &message);
	void onHandPlayerToAI(const HandPlayerToAI &message);
	void onPauseOrResume(const SetBattlePaused &message);
	void onSwitchMonsterAI(const SetMonstersActive &message);
	void onAddMonster(const AddMonsterToScene &message);
	void onLifeReported(const SetFighterLife &message);
	void onGoToNextArea(const EnterNextArea &);
	void onPickUp(const PickUpItem &message);
	void onQuickTimeEventTapped(const ReportTappedSkillLevel &message);
	void onFighterHit(Obj &attacker, Obj &victim, double damage);
	void onMonsterDied(Monster &monster);
	void checkAreaPassed();

	ObjId sceneId;
	bool ready = false, areaPassed = false;
	std::map<ObjId, DATA_SCENE_USER> appearances; // data about the appearance of all players who ever joined
	std::shared_ptr<HostAuthority> authority;
	std::unique_ptr<SceneRules> rules;
	Subscription hits, deaths;
};

DATA_SCENE_MON to_data_scene_mon(const Monster &monster);
// The monster's initial settings from the map. Empty for monsters that the map didn't place.
std::optional<DATA_MON_INIT_CONFIG> getMonsterInitConfig(const Monster &monster);

// The fighter to blame for an attack. For a bullet, this is the shooter.
struct Killer {
	ObjType::Value type;
	ObjId id;
};
Killer findKiller(const Obj &attacker);
