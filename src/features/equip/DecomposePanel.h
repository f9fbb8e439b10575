#pragma once
#include "features/equip/DecomposeCurrencies.h"
#include "net/messages/Records.h"

class EquipUI;
class Graph;
struct Decomposed;

// The workshop's tab for decomposing: takes up to eight items that aren't worn, all of the same kind.
class DecomposePanel {
public:
	explicit DecomposePanel(EquipUI &workshop);
	void refresh() { currencies.showAmounts(); }
	void preselect(const DATA_GOODS_BRIEF &goods);

private:
	static constexpr int SLOTS = 8;

	void selectKind(int newKind);
	void fillSlots();
	void selectItems(const std::vector<DATA_GOODS_BRIEF> &newItems);
	void clearSlot(int slot);
	void drawSlots();

	void decompose();
	void sendItems(int kindOfItems, const std::vector<ObjId> &ids);
	void playAnimation(const Decomposed &result);
	void moveIconsToEffect(Graph &effect);

	EquipUI &workshop;
	DecomposeCurrencies currencies;
	int kind = 0; // of the items, a GoodType
	std::vector<DATA_GOODS_BRIEF> items; // one for each slot, from the first
	// Whether the items were sent to the server. They stay in their slots until the animation after the reply, which
	// starts even if no item could be decomposed.
	bool areItemsSent = false;
};
