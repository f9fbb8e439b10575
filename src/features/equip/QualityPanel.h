#pragma once
#include "net/ObjId.h"

struct DATA_GOODS_BRIEF;
struct EquipUpgradeRow;
struct GoodsRow;
class EquipUI;
class Node;

// The workshop's tab for quality upgrades: a worn item, and the item that it becomes.
class QualityPanel {
public:
	explicit QualityPanel(EquipUI &workshop);
	void show(int cell);
	Node *getPlusButtonForGuide() const; // the button beside the first material, or null

private:
	struct ItemNodes;
	static const ItemNodes CURRENT, UPGRADED; // the worn item, and the item that it becomes

	void clear();
	void showEmptyIcons();
	int64_t showEquipAndGetPower(const ItemNodes &nodes, const GoodsRow &goods, int steps); // returns the item's power
	void showMaterials(const EquipUpgradeRow &rule);

	EquipUI &workshop;
	int cell = 0;
	ObjId item; // the item to upgrade; 0 for none
};
