#pragma once
#include "net/ObjId.h"
#include "net/messages/pt_13.h"
#include <map>
#include <string>

// The player's guild. Nothing is known of it yet but what comes with his role, and its shop.
class GuildController {
public:
	void start();

	void request_union_shop();
	void buy_union_mall_good(int shopId, int units);
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getUnionMall() const { return union_mall; } // by id

	int getCurTechPerByType(int /*UnionTechAddType*/) const { return 0; } // percent that its technology adds

	struct Data {
		ObjId guild_id;
		std::string guild_name;
		int guild_pos = 0; // GUILD_POSITION
		int current_donate = 0; // contribution that the player can spend
	} guild_data;
	const Data &getPlayerUnionInfo() const { return guild_data; }

private:
	std::map<int, DATA_SHOP_GOODS_ITEM> union_mall;
};
