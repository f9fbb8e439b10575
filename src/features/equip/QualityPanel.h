#pragma once
#include "net/ObjId.h"

struct DATA_GOODS_BRIEF;
struct EquipUpgradeRow;
struct GoodsRow;
class EquipUI;
class Node;

// The workshop's two pedestals: what a worn piece is, and what it becomes.
class QualityPanel {
public:
	explicit QualityPanel(EquipUI &workshop);
	void show(int cell);
	Node *guidePlus() const; // beside the first material; null for none

private:
	void clear();
	void showNothing();
	int64_t showPiece(const std::string &side, const GoodsRow &goods, int steps); // its power
	void showMaterials(const EquipUpgradeRow &rule);

	EquipUI &workshop;
	int cell = 0;
	ObjId item; // 0 where there is none to raise
};
