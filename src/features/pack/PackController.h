#pragma once
#include "net/messages/pt_15.h"
#include <map>

// The player's bag.
class PackController {
public:
	void start();

	using Goods = std::map<int, DATA_GOODS_BRIEF>; // by cell, from 1; an empty cell has no entry

	void store(const SCMD15000 &pack);		   // in place of all before
	Goods &getGoodsList() { return goods; }	   // the live bag
	int get_cell_num() const { return cells; } // unlocked

	// By base goods id; an item is null when the bag has none.
	int get_good_num_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_id(ObjId id) const;

	// In the order of the cells. An item that the goods table lacks is in none.
	std::vector<const DATA_GOODS_BRIEF *> getGoodsListByType(int type) const; // GoodType
	std::vector<const DATA_GOODS_BRIEF *> getOtherGoodsList() const;		  // neither equipment nor stones

	// These name an item by its own id. The bag changes when the server says so.
	void use_goods(ObjId id, int num);
	void change_player_name(ObjId card, const std::string &name);
	void change_guild_name(ObjId card, const std::string &name);

private:
	Goods goods;
	int cells = 0;
};
