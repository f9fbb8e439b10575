#pragma once
#include "features/pack/SpiritArrivals.h"
#include "net/messages/pt_15.h"
#include "ui/ReturnUI.h"

// The player's bag. What in it is worth a mark: PackRules.h.
class PackController {
public:
	PackController();
	~PackController();

	void start();

	using Goods = std::map<int, DATA_GOODS_BRIEF>; // by cell, from 1; an empty cell has no entry

	void store(const SCMD15000 &pack); // in place of all before
	Goods &getGoodsList() { return goods; } // the live bag
	int get_cell_num() const { return cells; } // unlocked

	// By base goods id; an item is null when the bag has none.
	int get_good_num_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_id(ObjId id) const;

	// In the order of the cells. An item that the goods table lacks is in none.
	std::vector<const DATA_GOODS_BRIEF *> getGoodsListByType(int type) const; // GoodType
	std::vector<const DATA_GOODS_BRIEF *> getOtherGoodsList() const; // neither equipment nor stones

	// The bag changes when the server says so.
	void requestPackData();
	void unlockGrid(int more);
	void packBag(); // tidies it
	void composeGoods(int goodsId); // what is to be made
	void onekeyCompose(int goodsId); // as many as the material allows

	// These name an item by its own id.
	void use_goods(ObjId id, int num);
	void change_player_name(ObjId card, const std::string &name);
	void change_guild_name(ObjId card, const std::string &name);

	// Gifts that open after a recharge.
	void requestPreferentialGiftBagInfo(int gift);
	void getPreferentialGiftBagReward(int gift);
	const SCMD15060 &getPreferentialGiftBagInfo() const { return preferentialGift; }
	const std::vector<int> &getReceivablePreferentialGiftBagBaseIds() const { return receivableGifts; }

	// Chosen in the bag, for the tab of the workshop that stands.
	void prepare_for_compose(const DATA_GOODS_BRIEF *item);
	void prepare_for_upgrade_quality(const DATA_GOODS_BRIEF *item);

	// Shows this once the character's screen closes: for screens that send the player there.
	void setReturnUI(std::function<void()> show) { returnUI.after("CharacterUI", std::move(show)); }

private:
	void hearOfBag();
	void hearOfGoods();
	void hearOfNames();
	void hearOfPreferentialGifts();
	void onStorage(const SCMD15003 &told);
	void onBagItems(const std::vector<DATA_GOODS_BRIEF> &items);
	void onUsed(const SCMD15007 &reply);

	Goods goods;
	int cells = 0;
	SpiritArrivals spirits;
	SCMD15060 preferentialGift;
	std::vector<int> receivableGifts;
	ReturnUI returnUI;
};
