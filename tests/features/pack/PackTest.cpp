/*
 * Fills the client's pack by hand, with a goods table of two rows and no server, and checks the
 * lookups by object, by base goods and by type.
 */
#include "TestFiles.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "features/pack/PackController.h"

TEST(Pack, FindsGoodsByIdAndType)
{
	Runtime run;
	TestFiles files;
	files.write("ini/base_goods.ini", "[81310101]\ntype=81\n[85100001]\ntype=85\n");
	the<GoodsCfg>().load();
	auto &pack = the<PackController>();
	pack.getGoodsList()[9] = {ObjId(9), 81310101, 9, 1};
	const auto cells = [](const std::vector<const DATA_GOODS_BRIEF *> &items) {
		std::vector<int> list;
		for(auto *item : items)
			list.push_back(item->cell);
		return list;
	};

	// The goods come out of cell order, yet cell 1 must be found before cell 3, so the pack has to
	// order them. Goods 1 has no row in the table and must appear in neither list by type.
	pack.replaceContent({.cell_num = 30,
						 .goods = {{ObjId(3), 85100001, 3, 20000},
								   {ObjId(1), 85100001, 1, 20000},
								   {ObjId(2), 81310101, 2, 1},
								   {ObjId(4), 1, 4, 1}}});
	EXPECT_EQ(pack.get_cell_num(), 30);
	EXPECT_EQ(pack.get_good_num_by_base_good_id(85100001), 40000);
	EXPECT_EQ(pack.get_good_num_by_base_good_id(81310101), 1); // what the bag held before is gone
	EXPECT_EQ(pack.get_good_info_by_base_good_id(85100001)->cell, 1);
	EXPECT_EQ(pack.get_good_info_by_id(ObjId(3))->cell, 3);
	EXPECT_FALSE(pack.get_good_info_by_id(ObjId(9)));
	EXPECT_EQ(cells(pack.getGoodsListByType(GoodType::eEquip)), std::vector{2});
	EXPECT_EQ(cells(pack.getOtherGoodsList()), (std::vector{1, 3}));
}
