#pragma once
#include "net/messages/pt_15.h"
#include "scene/LookChanges.h"
#include <optional>

class Graph;
struct ShiningWeaponRow;

// The glow of weapons: the player's progress with it, and the glow effects on all characters' weapons.
class ShiningWeaponController {
public:
	static constexpr int GOODS_ID = 91270001; // the sand that an attempt to gain a star uses up
	static constexpr int STARS_PER_LEVEL = 10;

	void start();

	void query_info();
	void weapon_upstar(int times, bool buysMissingItems, bool protectsStars); // 1 or 10 attempts
	void use_weapon(int level); // wears the glow of this level; 0 takes it off

	// All of these are 0 until the server has sent them.
	int get_star_lv() const { return info ? info->star_lv : 0; } // counts the stars of all levels
	int star() const { return get_star_lv() % STARS_PER_LEVEL; }
	int level() const { return get_star_lv() / STARS_PER_LEVEL; }
	int get_cur_weapon() const { return info ? info->cur_weapon : 0; }
	const std::vector<DATA_SHINING_WEAPON_RES> &get_weapon_resource_list() const; // sorted by level
	int get_weapon_resource(int level) const; // 0 for a level without a glow effect
	int get_weapon_res_id_by_career(int glow, int career) const { return glow + career * 10000; }
	int getGoodsPrice(int goodsId) const; // in gold, charged if an attempt buys missing items

	// Options for the attempts, kept until the game is closed.
	bool is_auto_buy() const { return autoBuy; }
	void change_auto_buy_state() { autoBuy = !autoBuy; }
	bool is_use_protection() const { return useProtection; }
	void change_use_protection_state() { useProtection = !useProtection; }

	bool can_do_upstar() const; // whether the bag holds material for five attempts
	bool isShiningWeaponCanUpstarOnce() const;

	void load_weapon(Graph &figure, int glow) const; // replaces the previous effect; 0 removes it
	void unload_weapon(Graph &figure) const { load_weapon(figure, 0); }

private:
	void onStarUpgradeResult(const WeaponGlowUpgraded &reply);
	// Null at the highest level, and until the server has sent the glow's state.
	const ShiningWeaponRow *getNextStarRow() const;

	std::optional<WeaponGlowState> info;
	bool autoBuy = false, useProtection = false;
	LookChanges looks;
};
