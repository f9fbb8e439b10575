#pragma once
#include "net/messages/pt_15.h"
#include "net/messages/pt_16.h"
#include <map>

// What the mounts could wear, by cell.
struct MountBag {
	int mount_cell_num = 0;
	std::map<int, DATA_GOODS_BRIEF> goods;
};

// The player's mounts. He has none yet.
class MountController {
public:
	void query_info() {}									 // answered by 16000
	std::vector<int> unlocked_mounts() const { return {}; } // in the server's order
	const SCMD16000 &getMountInfo() const { return mount; }
	MountBag &getMountEquipGoodsInfo() { return bag; } // the live one; storage updates change it too

private:
	SCMD16000 mount;
	MountBag bag;
};
