#pragma once
#include "net/messages/Records.h"
#include <functional>
#include <memory>
#include <set>

struct DATA_ATTR_ITEM;
struct SCMD13001;
struct SCMD13019;

// The player's own role under the server's names for its fields. A number that never came is 0, a text "0".
struct RoleInfo : DATA_GEN_ATTR, DATA_BATTLE_ATTR {
	RoleInfo() { name = guild_name = "0"; }
};

// What the server says of the player's own role, except for what the bag holds.
class RoleController {
public:
	RoleController();
	~RoleController();

	void start();

	RoleInfo &getRoleInfo() { return role; } // the live record
	void store(const SCMD13000 &record);
	// Tells the server how far a new player has come (LogEventType); with `once` only the first time on this device.
	void log_event(int event, bool once = false);

	void simulateLvUp(int level); // before the server says so

	void handleRoleNameChange(const std::string &name); // the server took it
	const std::string &get_name() const { return role.name; }
	int get_career() const { return role.career; } // Career
	int get_gender() const { return role.gender; } // GenderType
	int get_lv() const { return role.lv; }
	int get_exp() const { return role.exp; } // within the level
	int get_vip() const { return role.vip; }
	int get_reg_time() const { return role.reg_time; }
	int get_server_num() const { return role.server_num; }
	int get_player_sn() const { return role.player_sn; } // on its server

	int get_coin() const { return role.coin; }
	int get_gold() const { return role.gold; } // bought with money
	int get_prestige() const { return role.prestige; }
	int get_experience() const { return role.experience; } // for learning skills
	int get_fighting_spirit() const { return role.fighting_spirit; }
	int get_strategy() const { return role.strategy; } // for formations
	int get_ps() const { return role.ps; } // stamina
	int get_ps_lim() const { return role.ps_lim; }

	void out_guild() { role.guild_id = {}; } // he left it, or it is no more
	ObjId get_guild_id() const { return role.guild_id; }
	const std::string &get_guild_name() const { return role.guild_name; }
	int get_guild_pos() const { return role.guild_pos; } // GUILD_POSITION

	int get_mount_id() const { return role.mount_id; } // ridden, 0 for none; so with the others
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
	void setRoleID(ObjId to) { id = to; }
	const std::string &get_account_name() const { return account; }
	void set_account_name(const std::string &name) { account = name; }
	const std::string &getServerName() const { return server; }
	void setServerName(const std::string &name) { server = name; }

	void query_other_player_info(ObjId player); // shows him
	void save_check_point(int barrier, const std::string &name); // how far the player came, for those who look at it

	// Functions of the game by FunctionIDS. A new one stays new until the player has seen it.
	bool is_function_open(int function) const { return open.contains(function); }
	bool isNewOpenfunction(int function) const { return fresh.contains(function); }
	void removeNewOpenfunction(int function) { fresh.erase(function); }
	void openFunctions(const std::vector<int16_t> &all) { open = {all.begin(), all.end()}; }
	void openNewFunction(int function);
	void check_pending_open_function(); // in town: of one that opened elsewhere

	bool hasRecharge() const { return recharged; }
	bool isFirstRechargeActActived() const { return firstRechargeOffered; }
	bool isInRegThreeDays() const { return registeredLately; }

	// Buying stamina. The figures come by FINISH_PULL_PS_DATA.
	void request_buy_ps_remain_times();
	void buy_ps(); // BUY_PS_SUCCESS follows, or the player is told why not
	int get_buy_ps_remain_times() const { return buyPsTimes; } // today
	int get_buy_ps_gold() const { return buyPsGold; } // what one costs
	int get_vip_extra_add_ps() const { return buyPsExtra; }

private:
	void enterGame(const SCMD13000 &record);
	void change(const DATA_ATTR_ITEM &item);
	void changeLevel(int to);
	void onFunctions(const SCMD13019 &told);
	void tellStore() const;

	RoleInfo role;
	int buyPsTimes = 0, buyPsGold = 0, buyPsExtra = 0;
	ObjId id;
	std::string account, server;
	std::set<int> open, fresh;
	std::vector<int> parkedFunctions; // that opened far from town
	bool recharged = false, firstRechargeOffered = false, registeredLately = false;
	std::shared_ptr<const SCMD13001> other; // whom he looked at last
	std::function<void()> showOther; // not once he has been called away
};
