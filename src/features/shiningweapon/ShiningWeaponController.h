#pragma once
#include "net/messages/pt_15.h"
#include "scene/LookChanges.h"
#include <optional>

class Graph;
struct ShiningWeaponRow;

// The glow of weapons: how far the player's has come, and those in the hands of figures.
class ShiningWeaponController {
public:
	static constexpr int GOODS_ID = 91270001; // what an attempt takes

	void start();

	void query_info();
	void weapon_upstar(int times, bool autoBuy, bool useProtection); // 1 or 10 attempts
	void use_weapon(int level); // whose look to wear; 0 takes the glow off

	// `star_lv` is the level times ten and the stars in it. All is 0 until the server told it.
	int get_star_lv() const { return info ? info->star_lv : 0; }
	int star() const { return get_star_lv() % 10; }
	int level() const { return get_star_lv() / 10; }
	int get_cur_weapon() const { return info ? info->cur_weapon : 0; }
	const std::vector<DATA_SHINING_WEAPON_RES> &get_weapon_resource_list() const; // by level
	int get_weapon_resource(int level) const; // 0 for a level without a look
	int get_weapon_res_id_by_career(int glow, int career) const { return glow + career * 10000; }
	int priceOf(int goodsId) const; // in gold, when an attempt buys what is lacking

	// What the screen's attempts do; it remembers that for the run.
	bool is_auto_buy() const { return autoBuy; }
	void change_auto_buy_state() { autoBuy = !autoBuy; }
	bool is_use_protection() const { return useProtection; }
	void change_use_protection_state() { useProtection = !useProtection; }

	bool can_do_upstar() const; // the bag holds material for five attempts
	bool isShiningWeaponCanUpstarOnce() const;

	void load_weapon(Graph &figure, int glow) const; // in place of the one before; 0 for none
	void unload_weapon(Graph &figure) const { load_weapon(figure, 0); }

private:
	void onUpstar(const SCMD15071 &reply);
	const ShiningWeaponRow *nextAttempt() const; // null when nothing is known, and at the top

	std::optional<SCMD15070> info;
	bool autoBuy = false, useProtection = false;
	LookChanges looks;
};
