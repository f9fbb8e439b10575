/*
 * Fills a scrolling page about one material: the weapon levels that require it, then the barriers
 * where it is found. showDetail sums up the heights first, because the content's height is where
 * the first part starts. The add methods then work downwards: they take the upper edge of their
 * part as `top` and return its lower edge, which is the `top` of the next part. Heights count
 * upwards, so `top` shrinks on the way.
 */
#include "features/sacredweapon/SacredWeaponDetail.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/ScrollView.h"
#include "features/dungeon/BarrierPath.h"
#include "features/equip/MaterialSources.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"

namespace {
constexpr int CELLS_IN_ROW = 2;
constexpr float HEADING_HEIGHT = 44, WEAPON_ROW_HEIGHT = 108, BARRIER_ROW_HEIGHT = 112;

int countRows(size_t cells)
{
	// Rounds up, so that a last row with a single cell counts in full: 3 cells give (3 + 1) / 2 =
	// 2 rows, and 0 cells give none.
	return (cells + CELLS_IN_ROW - 1) / CELLS_IN_ROW;
}

struct MaterialUse {
	int weapon, level; // this level of the weapon requires the material
};
std::vector<MaterialUse> findWeaponsUsing(int material)
{
	std::vector<MaterialUse> uses;
	for(auto &[key, row] : the<SacredWeaponCfg>().get_all_base_level()) {
		if(std::ranges::find(row.material, material) != row.material.end())
			uses.push_back({row.weapon_id, row.level});
	}
	return uses;
}

std::vector<MaterialSource> findBarriers(int material)
{
	auto sources = getMaterialSources(material);
	std::erase_if(sources, [](auto &source) { return !source.barrier; });
	return sources;
}
}

void SacredWeaponDetail::initUI()
{
	view = &node("nodeContent").addNew<ScrollView>(node("nodeContent").size());
	showDetail();
}

void SacredWeaponDetail::showDetail()
{
	// These counts must match what addWeapons and addSourceBarriers place, or the content gets the
	// wrong height. With 3 weapon levels and 1 barrier it is 2 * 44 + 2 * 108 + 112 = 416 high, or
	// as high as the view if that is more.
	const float weaponsHeight = WEAPON_ROW_HEIGHT * countRows(findWeaponsUsing(material).size());
	const float barriersHeight = BARRIER_ROW_HEIGHT * countRows(findBarriers(material).size());
	const Size size = view->viewSize();
	float top = std::max(size.height, 2 * HEADING_HEIGHT + weaponsHeight + barriersHeight);
	view->setContentSize({size.width, top});

	top = addHeading("sacred_weapon.inlay_tip", top);
	top = addWeapons(top);
	top = addHeading("sacred_weapon.get_way", top);
	addSourceBarriers(top);
	view->setOffset(view->minOffset());
}

float SacredWeaponDetail::addHeading(const char *key, float top)
{
	const auto heading = Layout::load("ui/sacredWeapon/separator", {}, {view->viewSize().width, HEADING_HEIGHT});
	heading->node<Label>("ttfTitle").setText(text(key));
	heading->root()->setPosition(0, top - HEADING_HEIGHT);
	view->container().add(heading->root());
	return top - HEADING_HEIGHT;
}

// Adds a cell for each level of a weapon that requires the material.
float SacredWeaponDetail::addWeapons(float top)
{
	const auto uses = findWeaponsUsing(material);
	const float width = view->viewSize().width / CELLS_IN_ROW;
	for(size_t i = 0; i < uses.size(); i++) {
		// A weapon that isn't in the table leaves its place empty: `i` goes on, and the returned
		// height still counts it.
		const SacredWeaponRow *weapon = the<SacredWeaponCfg>().get(uses[i].weapon);
		if(!weapon)
			continue;

		const auto cell =
			Layout::load("ui/sacredWeapon/sacred_can_inlay_item", {}, {width - 10, WEAPON_ROW_HEIGHT - 8});
		showWeaponIcon(cell->node("nodeIcon"), *weapon, 80);
		const std::string level = uses[i].level > 0 ? "+" + std::to_string(uses[i].level) : "";
		cell->node<Label>("ttfName").setText(weapon->name + level);
		const size_t column = i % CELLS_IN_ROW, row = i / CELLS_IN_ROW;
		cell->root()->setPosition(column * width, top - (row + 1) * WEAPON_ROW_HEIGHT);
		view->container().add(cell->root());
	}
	return top - WEAPON_ROW_HEIGHT * countRows(uses.size());
}

float SacredWeaponDetail::addSourceBarriers(float top)
{
	const auto barriers = findBarriers(material);
	const int rows = countRows(barriers.size());
	if(!rows)
		return top;

	const float height = BARRIER_ROW_HEIGHT * rows;
	// The grid is exactly as high as its rows and doesn't scroll by itself, as the page around it
	// does.
	auto &grid = view->container().addNew<List<MaterialSource>>(ListOptions{.width = view->viewSize().width,
																			.height = height,
																			.repeat_x = CELLS_IN_ROW,
																			.repeat_y = rows,
																			.direction = DIRECTION_VERTICAL,
																			.enable_scroll = false});
	grid.setPosition(0, top - height);
	setUpSourceList(grid, material, {.openBarrier = findPathToBarrier});
	grid.set_data(barriers);
	return top - height;
}
