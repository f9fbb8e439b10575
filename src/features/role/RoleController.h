#pragma once
#include "net/messages/Records.h"
#include <functional>
#include <memory>
#include <set>

struct DATA_ATTR_ITEM;
using PlayerProfile = struct SCMD13001;
using FunctionsOpened = struct SCMD13019;

// The player's own role. The fields are named as in the server's messages. Until the server has sent them, numbers are
// 0 and names are "0".
struct RoleInfo : DATA_GEN_ATTR, DATA_BATTLE_ATTR {
	RoleInfo() { name = guild_name = "0"; }
};

// The state of the player's own role, as last received from the server. PackController has the bag.
class RoleController {
public:
	RoleController();
	~RoleController();

	void start();

	RoleInfo &getRoleInfo() { return role; } // the record itself, not a copy
	void storeRoleInfo(const OwnHero &record);
	// Reports a new player's progress (LogEventType) to the server. With `once`, only the first time on this device.
	void log_event(int event, bool once = false);

	void raiseLevelBeforeServer(int level);

	void handleRoleNameChange(const std::string &name); // to be called when the server has accepted the name
	const std::string &get_name() const { return role.name; }
	int get_career() const { return role.career; } // Career
	int get_gender() const { return role.gender; } // GenderType
	int get_lv() const { return role.lv; }
	int get_exp() const { return role.exp; } // experience points within the current level
	int get_vip() const { return role.vip; }
	int get_reg_time() const { return role.reg_time; }
	int get_server_num() const { return role.server_num; }
	int get_player_sn() const { return role.player_sn; } // serial number of the character on its server

	int get_coin() const { return role.coin; }
	int get_gold() const { return role.gold; } // bought with real money
	int get_prestige() const { return role.prestige; }
	int get_experience() const { return role.experience; } // for learning skills
	int get_fighting_spirit() const { return role.fighting_spirit; }
	int get_strategy() const { return role.strategy; } // for formations
	int get_ps() const { return role.ps; } // stamina
	int get_ps_lim() const { return role.ps_lim; }

	void out_guild() { role.guild_id = {}; } // the player has left the guild, or it was dissolved
	ObjId get_guild_id() const { return role.guild_id; }
	const std::string &get_guild_name() const { return role.guild_name; }
	int get_guild_pos() const { return role.guild_pos; } // GUILD_POSITION

	// These ids are 0 if the hero rides no mount, wears no wings, and so on.
	int get_mount_id() const { return role.mount_id; }
	int get_wing_id() const { return role.wing_id; }
	int get_title_id() const { return role.title_id; }
	int get_jade_stone_suite_id() const { return role.jade_stone_suite_id; }
	int get_shining_weapon_id() const { return role.shining_weapon; }

	int get_power() const { return role.power; }
	int64_t get_hp() const { return role.hp; }
	int get_force() const { return role.force; }
	int get_attack() const { return role.total_attack; }
	int get_ext_attack() const { return role.ext_attack; }
	int get_int_attack() const { return role.int_attack; }
	int get_total_defence() const { return role.total_defence; }
	int get_int_defence() const { return role.int_defence; }
	int get_hit() const { return role.hit; }
	int get_dodge() const { return role.dodge; }
	int get_crit() const { return role.crit; }
	int get_tenacity() const { return role.tenacity; }
	int get_ap() const { return role.ap; }
	int get_block() const { return role.block; }
	int get_blessing() const { return role.blessing; }
	int get_accuracy() const { return role.accuracy; }
	int get_cursing() const { return role.cursing; }

	ObjId getRoleID() const { return id; }
	void setRoleID(ObjId newId) { id = newId; }
	const std::string &get_account_name() const { return account; }
	void set_account_name(const std::string &name) { account = name; }
	const std::string &getServerName() const { return server; }
	void setServerName(const std::string &name) { server = name; }

	void query_other_player_info(ObjId playerId); // shows the player's profile when the reply arrives
	void save_check_point(int barrierId, const std::string &name); // reports progress, for the operator's statistics

	// Functions of the game by FunctionIDS. A new one stays new until the player has seen it.
	bool is_function_open(int function) const { return openedFunctions.contains(function); }
	bool isNewOpenfunction(int function) const { return newFunctions.contains(function); }
	void removeNewOpenfunction(int function) { newFunctions.erase(function); }
	void setOpenFunctions(const std::vector<int16_t> &functionIds)
	{
		openedFunctions = {functionIds.begin(), functionIds.end()};
	}
	void openNewFunction(int function);
	void check_pending_open_function(); // announces functions that opened outside the town; call it in town

	bool hasRecharge() const { return recharged; }
	bool isFirstRechargeActActived() const { return firstRechargeOffered; }
	bool isInRegThreeDays() const { return registeredLately; }

	// Buying stamina
	void request_buy_ps_remain_times(); // the reply triggers FINISH_PULL_PS_DATA
	void buy_ps(); // triggers BUY_PS_SUCCESS, or tells the player why it was refused
	int get_buy_ps_remain_times() const { return buyPsTimes; } // purchases left today
	int get_buy_ps_gold() const { return buyPsGold; } // price of the next purchase
	int get_vip_extra_add_ps() const { return buyPsExtra; }

private:
	// Files are downloaded in the background from this level on. Before, the scenes for beginners have priority.
	static constexpr int MIN_LEVEL_FOR_DOWNLOADS = 5;

	void enterGame(const OwnHero &record);
	void applyAttributeChange(const DATA_ATTR_ITEM &item);
	void setLevel(int newLevel);
	void onFunctionsOpened(const FunctionsOpened &message);
	void reportRoleToSdk() const;

	RoleInfo role;
	int buyPsTimes = 0, buyPsGold = 0, buyPsExtra = 0;
	ObjId id;
	std::string account, server;
	std::set<int> openedFunctions, newFunctions;
	std::vector<int> unannouncedFunctions; // functions that opened outside the town
	bool recharged = false, firstRechargeOffered = false, registeredLately = false;
	std::shared_ptr<const PlayerProfile> receivedProfile;
	// Shows the requested profile, unless the player has left the scene since the request.
	std::function<void()> showProfile;
};
