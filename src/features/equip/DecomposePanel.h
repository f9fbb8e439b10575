#pragma once
#include "net/messages/Records.h"

class EquipUI;
class Graph;
struct Decomposed;

// The workshop's tab for decomposing: takes up to eight items that aren't worn.
class DecomposePanel {
public:
	explicit DecomposePanel(EquipUI &workshop);
	void showCurrencyAmounts();
	void preselect(const DATA_GOODS_BRIEF &goods);

private:
	static constexpr int SLOTS = 8;

	void fillSlotsWithKind(int kindButton);
	void clearSlot(int slot);
	void drawSlots();
	void showKind(int newKind);
	void decompose();
	void decomposeEquipment(const std::vector<ObjId> &ids);
	void decomposeFragments(const std::vector<ObjId> &ids);
	void sendAndClearSlots(const std::function<void()> &sendRequest);
	void playAnimation(const Decomposed &result);
	int moveIconsToEffect(Graph &effect);

	EquipUI &workshop;
	std::vector<DATA_GOODS_BRIEF> slots; // the chosen items; empty after they were sent to the server
	bool showsSentItems = false; // The slots still show the icons of items that were sent to the server.
	int kind = 0; // type of the chosen items, a GoodType
};
