#pragma once
#include "core/Event.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_16.h"
#include <map>

// The bag of mount equipment, by cell.
struct MountBag {
	int mount_cell_num = 0; // unlocked cells; 0 until the server has sent the bag
	std::map<int, DATA_GOODS_BRIEF> goods;
};

// The player's mounts, as last received from the server. MountRules.h tells which improvements are possible.
class MountController {
public:
	void start();

	const MountState &getMountInfo() const { return mount; }
	const std::vector<int> &unlocked_mounts() const { return mount.unlocked_mounts; } // in the server's order
	bool ownsMount(int mountId) const; // also a mount that is only lent
	bool isRiding() const { return mount.mount_state == 1; }
	bool isRidingMount(int mountId) const { return isRiding() && mount.cur_mount == mountId; }
	MountBag &getMountEquipGoodsInfo() { return bag; } // not const, because storage updates change the bag

	void query_info();
	void train(bool allSteps);
	void train_mount_with_gold(int times); // 1, 10 or 50
	void upgrade();
	void strengthen(int luckyGoodsId, bool autoBuy);
	void change_mount(int mountId);
	void unload_mount(); // takes effect at once; the server doesn't reply
	void draw_goods(int type);
	void buy_mount_goods(int goodsId, int num);

	void requestMountEquipGoodsInfo();
	void unlockGrid(int additionalCells);
	void packBag(); // tidies the bag
	void decomposeMountEquip(ObjId id);
	void decomposeMountEquipBatch(const std::vector<ObjId> &ids);
	void strengthenMountEquip(int part);

private:
	void subscribeToMounts();
	void subscribeToMountEquip();
	void onMountInfo(const MountState &reply);
	void onTrained(const MountTrained &reply);
	void onUpgraded(const MountUpgraded &reply);
	void onMounted(const MountRidden &reply);
	void onMountEquipStrengthened(const MountEquipmentStrengthened &reply);

	MountState mount;
	MountBag bag;
	PendingRequests<int> pendingPurchases; // ids of goods, because the replies don't contain them
	// For each pending request for the mounts' data, the value of `dismountCount` when it was sent. If the hero has
	// dismounted since then, the reply is outdated.
	PendingRequests<int> pendingQueries;
	int dismountCount = 0;
	Subscription useItemSubscription;
};
