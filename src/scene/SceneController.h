#pragma once
#include "core/Enums.h"
#include "engine/Timers.h"
#include "net/messages/pt_12.h"
#include <map>
#include <memory>

class Alert;
class Monster;
class Node;
class Obj;
class Role;

// Synchronizes the scene with the server: requests to enter a scene, creates the players and monsters that the server
// names, and adds or removes players who come or go later. FighterOrders handles what they do.
class SceneController {
public:
	void start();

	void enterScene(int64_t scene);
	void leaveDungeon(); // offers to try again if the server doesn't answer
	void stopCheckLeaveDungeonTimer();
	void sendEnterSceneDone();
	void sendRequestNextDungeon(); // for battles that the server decides
	void sendRequestNextArea();
	void setOtherRoleVisible(bool on); // asks the server, which then removes the other players or sends them again
	bool areOtherPlayersHidden() const { return othersHidden; }

	// Create players and monsters from the server's data. The new objects don't join the scene yet. Null if the tables
	// lack them.
	std::shared_ptr<Role> createOtherRole(const DATA_SCENE_USER &player);
	std::shared_ptr<Monster> createMon(const DATA_SCENE_MON &record, const std::optional<DATA_MAP_AREA> &area = {},
									   const std::optional<DATA_MON_INIT_CONFIG> &initial = {});
	void load_mount(Role &rider, int mountId); // gives the rider a mount; 0 only removes the old one
	int getHeroMountId() const; // id of the mount on which the hero enters this scene; 0 for none

	const DATA_SCENE_USER *getOtherRoleInfo(ObjId player) const;
	// Updates another player's name, even if he isn't in the scene yet.
	void onPlayerRenamed(ObjId player, const std::string &name);
	// Updates one field in the stored data of another player, which rankings use to show his figure.
	void storePlayerLook(ObjId player, int DATA_SCENE_USER::*field, int id);
	// Life as last reported by the server, possibly for objects that aren't in the scene yet.
	std::optional<int64_t> get_hp_info(ObjId id) const;
	void storeReportedHp(ObjId id, int64_t hp) { reportedHps[id] = hp; }
	void applyReportedHp(Obj &obj); // call when the object joins the scene; it may be dead on the server

private:
	void onEnterSceneReply(const SceneEntered &reply);
	void resetHeroState();
	void addPlayersAndMonsters();
	void onPlayerJoined(const DATA_SCENE_USER &player);
	void addPlayer(const DATA_SCENE_USER &player);
	void onObjLeft(const ObjectLeftScene &left);
	void onOtherPlayersHiddenOrShown(const OtherPlayersHidden &change);
	void startCheckLeaveDungeonTimer();
	void darkenBattlefield();

	std::map<ObjId, int64_t> reportedHps;
	std::map<ObjId, DATA_SCENE_USER> otherPlayers;
	// The monsters that the server has named while the scene is still loading. They are created when it has loaded.
	std::vector<DATA_SCENE_MON> monsters;
	bool hasCreatedObjs = false; // the other players and the monsters have been created
	bool othersHidden = false;
	Timer leaveTimer;
	std::weak_ptr<Alert> leaveAlert;
	std::weak_ptr<Node> leaveVeil;
};
