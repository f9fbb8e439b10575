#pragma once
#include "features/pack/SpiritArrivals.h"
#include "net/messages/pt_15.h"
#include "ui/ReturnUI.h"

// The player's bag. PackRules.h tells which items get a notice mark.
class PackController {
public:
	PackController();
	~PackController();

	void start();

	using Goods = std::map<int, DATA_GOODS_BRIEF>; // by cell, from 1; an empty cell has no entry

	void replaceContent(const BagContent &pack);
	Goods &getGoodsList() { return goods; } // the bag itself, not a copy
	int get_cell_num() const { return unlockedCells; }

	// A function that returns an item returns null if the bag doesn't contain it.
	int get_good_num_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_base_good_id(int goodsId) const;
	const DATA_GOODS_BRIEF *get_good_info_by_id(ObjId id) const;

	// In the order of the cells. Items that are missing in the goods table are skipped.
	std::vector<const DATA_GOODS_BRIEF *> getGoodsListByType(int type) const; // `type` is a GoodType
	std::vector<const DATA_GOODS_BRIEF *> getOtherGoodsList() const; // all goods except equipment and stones

	// Requests. The bag itself changes when the server's update arrives.
	void requestPackData();
	void unlockGrid(int additionalCells);
	void packBag(); // tidies the bag
	void composeGoods(int productId);
	void onekeyCompose(int productId); // composes as often as the material allows

	// These take the id of the item in the bag, not the id of its row in the goods table.
	void use_goods(ObjId itemId, int count);
	void change_player_name(ObjId cardId, const std::string &name);
	void change_guild_name(ObjId cardId, const std::string &name);

	// Gifts that open after a recharge.
	void requestPreferentialGiftBagInfo(int goodsId);
	void getPreferentialGiftBagReward(int goodsId);
	const RechargeGiftBag &getPreferentialGiftBagInfo() const { return preferentialGift; }
	const std::vector<int> &getReceivablePreferentialGiftBagBaseIds() const { return receivableGifts; }

	// Pass an item that was chosen in the bag to the open tab of the workshop.
	void prepare_for_compose(const DATA_GOODS_BRIEF *item);
	void prepare_for_upgrade_quality(const DATA_GOODS_BRIEF *item);

	// `onClosed` is called when the character's screen closes. It can reopen the screen from which the player came.
	void setReturnUI(std::function<void()> onClosed) { returnUI.showAfterClosing("CharacterUI", std::move(onClosed)); }

private:
	void subscribeToBag();
	void subscribeToComposeAndUse();
	void subscribeToRenames();
	void subscribeToPreferentialGifts();
	void onItemsChanged(const StoredItemsChanged &change);
	void onBagItemsChanged(const std::vector<DATA_GOODS_BRIEF> &items);
	void onItemUsed(const ItemUsed &reply);

	Goods goods;
	int unlockedCells = 0;
	SpiritArrivals spirits;
	RechargeGiftBag preferentialGift;
	std::vector<int> receivableGifts;
	ReturnUI returnUI;
};
