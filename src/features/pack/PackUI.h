#pragma once
#include "features/pack/PackController.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

class ScrollBar;
struct GoodsRow;

// The choice above the grid. Whichever is made holds for all grids.
namespace PackFilter {
enum Value : int {
	eFilterAll = 1,
	eFilterEquip,
	eFilterStone,
	eFilterOther,
	eFilterMountGoods,
	eFilterCustom // what the host lists
};
}

// What the host of a grid has its own way. The rest is as in the character's screen, which shows the bag.
struct PackOptions {
	int columns = 4;
	float height = 440; // of what is seen at once; a row is 88 high
	int cells = 300; // as many as can ever be unlocked
	// What a tap on an item does. Nothing else than a click sounds when it is left out.
	std::function<void(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell)> tapItem = {};
	std::function<int()> getUnlockCellNum = {};
	std::function<void(int more)> unlockCell = {};
	std::function<void()> packBag = {};
};

// The grid of a bag, with filters above it, for any screen that gives it a place for its lower left corner:
//
//	pack = &node("nodePack").make<PackUI>(PackOptions{.tapItem = showItemTips});
//	...
//	void destroy(bool) override { pack->destroy(); }
class PackUI : public Node {
public:
	explicit PackUI(PackOptions options);

	void onFilterClick(int filter); // as a tap, but without a sound
	void setAlternativeFilter(int shown, int hidden); // in one place
	void setFilterVisible(bool to);
	void hideTidying(); // its button
	void setCustomFilter(std::function<std::vector<DATA_GOODS_BRIEF>()> list);
	void setViewSize(float height); // the top stays where it is
	void alignTop();

	void refreshPack();
	void destroy(); // tidies the bag: when the host's screen ends

private:
	using Row = std::optional<DATA_GOODS_BRIEF>;

	void initFilters();
	void initCells();
	void refreshSoon();
	void refreshPackCell(const DATA_GOODS_BRIEF &item);
	void refreshMarks();
	std::vector<Row> get_goods_list() const;
	void renderCell(ListItem &cell, const Row &good);
	void onClickCell(ListItem &cell, const Row &good);
	void onUnlockCellClick(int index);
	float beyondView() const; // how far the content can be scrolled

	PackOptions options;
	std::shared_ptr<Layout> form;
	Tab filters;
	List<Row> *cells = nullptr;
	ScrollBar *scrollBar = nullptr;
	bool stale = false;
	Subscription cellChange, bagChange, wornChange;
};

// What is known of an item of the bag, and what can be done with it, beside its cell.
void showItemTips(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell);
