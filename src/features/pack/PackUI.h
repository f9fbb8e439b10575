#pragma once
#include "features/pack/PackController.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

class ScrollBar;
struct GoodsRow;

// The filters above the grid. All grids share the selected filter.
namespace PackFilter {
enum Value : int {
	eFilterAll = 1,
	eFilterEquip,
	eFilterStone,
	eFilterOther,
	eFilterMountGoods,
	eFilterCustom // the items from setCustomFilter
};
}

// The options of a grid, set by the screen that contains it. By default, the grid shows the player's bag as on the
// character's screen.
struct PackOptions {
	int columns = 4;
	float height = 440; // visible height; a row is 88 high
	int cells = 300; // all cells, including those that are still locked
	// Called when an item is tapped. Without it, a tap only plays a sound.
	std::function<void(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell)> tapItem = {};
	std::function<int()> getUnlockCellNum = {};
	std::function<void(int additionalCells)> unlockCell = {};
	std::function<void()> packBag = {};
};

// The grid of a bag, with filters above it. Its position is its lower left corner.
//
//	pack = &node("nodePack").addNew<PackUI>(PackOptions{.tapItem = showItemTips});
//	...
//	void destroy(bool) override { pack->destroy(); }
class PackUI : public Node {
public:
	explicit PackUI(PackOptions options);

	void onFilterClick(int filter); // like a tap on the filter, but without a sound
	// For two filters that share a place: shows one and hides the other.
	void setAlternativeFilter(int shownFilter, int hiddenFilter);
	void setFilterVisible(bool visible);
	void hideTidyButton();
	void setCustomFilter(std::function<std::vector<DATA_GOODS_BRIEF>()> listItems);
	void setViewSize(float height); // the upper edge stays where it is
	void alignTop();

	void refreshPack();
	// Must be called when the screen that contains the grid closes. Also tidies the bag.
	void destroy();

private:
	using Row = std::optional<DATA_GOODS_BRIEF>;

	void initFilters();
	void initCells();
	void refreshInNextFrame();
	void refreshPackCell(const DATA_GOODS_BRIEF &item);
	void refreshItemMarks();
	std::vector<Row> get_goods_list() const;
	void renderCell(ListItem &cell, const Row &good);
	void onClickCell(ListItem &cell, const Row &good);
	void onUnlockCellClick(int position); // from 1
	float getScrollRange() const;

	PackOptions options;
	std::shared_ptr<Layout> layout;
	Tab filters;
	List<Row> *cells = nullptr;
	ScrollBar *scrollBar = nullptr;
	bool isRefreshPending = false;
	Subscription cellChange, bagChange, wornChange;
};

// Shows an item's tip beside its cell: a description, and what can be done with the item.
void showItemTips(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell);
