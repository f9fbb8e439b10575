#pragma once
#include "net/messages/Records.h"
#include <optional>

class EquipUI;
class Graph;
struct Decomposed;

// The workshop's tripod: it takes up to eight things that nobody wears.
class DecomposePanel {
public:
	explicit DecomposePanel(EquipUI &workshop);
	void showMoney();
	void preselect(const DATA_GOODS_BRIEF &goods);

private:
	static constexpr int SLOTS = 8;

	void fill(int button);
	void takeOut(int slot);
	void drawSlots();
	void showCurrencies();
	void decompose();
	void decomposeFragments(const std::vector<ObjId> &ids);
	void send(const std::function<void()> &request);
	void play(const Decomposed &done);
	void carryOff(Graph &effect, const std::function<void()> &cut);

	EquipUI &workshop;
	std::optional<std::vector<DATA_GOODS_BRIEF>> slots; // what lies in the first ones; nothing once it was sent off
	int kind = 0; // GoodType
};
