#pragma once
#include "net/messages/pt_13.h"
#include "net/messages/pt_23.h"
#include <map>

// The arena's ladder. So far only its points, and the shop that takes them.
class ArenaController {
public:
	void start();

	void query_info();
	void request_arena_shop();
	void buy_arena_mall_good(int shopId, int units);
	const SCMD23000 &getArenaInfo() const { return info; }
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getArenaMall() const { return mall; } // by id

private:
	SCMD23000 info;
	std::map<int, DATA_SHOP_GOODS_ITEM> mall;
};
