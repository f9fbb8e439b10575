/*
 * Keeps one worn-item cell for each tab that shows worn equipment; the other two tabs have no
 * entry, so they read that of TabStrengthen and write that of TabInlay.
 */
#include "features/equip/EquipSelection.h"
#include "features/equip/EquipRules.h"

namespace {
bool isWornEquipmentShown(int tab)
{
	return tab != EquipTab::TabCompose && tab != EquipTab::TabDecompose;
}

int getTabToReadFrom(int tab)
{
	return isWornEquipmentShown(tab) ? tab : int(EquipTab::TabStrengthen);
}

int getTabToWriteTo(int tab)
{
	return isWornEquipmentShown(tab) ? tab : int(EquipTab::TabInlay);
}
}

void EquipSelection::selectDefaults()
{
	using enum EquipTab::Value;
	for(int tab : {TabStrengthen, TabInlay, UpgradeQuality, TabXilian})
		cells[tab] = getDefaultSelectedEquip(tab);
}

void EquipSelection::select(int tab, int cell)
{
	cells[getTabToWriteTo(tab)] = cell;
}

int EquipSelection::getCell(int tab) const
{
	// at() throws for a tab without an entry, which is why selectDefaults() has to run first.
	return cells.at(getTabToReadFrom(tab));
}

int EquipSelection::findImprovableCell(int tab) const
{
	const int selectionTab = getTabToReadFrom(tab), selectedCell = getCell(tab);
	const auto canImprove = [selectionTab](int cell) { return canImproveEquipInTab(selectionTab, cell); };
	// The current cell has priority, so the selection doesn't jump to an earlier one.
	if(canImprove(selectedCell))
		return selectedCell;

	const int improvableCell = findEquipCell(canImprove);
	return improvableCell ? improvableCell : selectedCell;
}
