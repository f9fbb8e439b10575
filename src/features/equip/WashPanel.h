#pragma once
#include "features/equip/EquipEvents.h"
#include "ui/widgets/List.h"

class EquipUI;

// The workshop's bowl: the four lines of a worn piece are drawn anew, to be kept or thrown away.
class WashPanel {
public:
	explicit WashPanel(EquipUI &workshop);
	void show(int cell);
	void showMoney();

	bool pending() const; // a result waits for the player's word
	static bool busy(); // a wash is under way, or what it brought is being kept
	void askToDiscard();
	void askBeforeClosing();

private:
	struct Line {
		int attribute = 0;
		int shown = 0; // the piece's own, strengthened
		int now = 0, most = 0;
		std::optional<int> change;
	};

	struct Offer {
		DATA_GOODS_BRIEF after;
		std::vector<int> changes;
		int times;
	};

	const DATA_GOODS_BRIEF *item() const; // null for none
	bool undecided() const; // something would be lost
	void showLines(const DATA_GOODS_BRIEF &of);
	void renderLine(ListItem &row, const Line &line);
	void showTitles();
	void payWith(int kind);
	void press(int button);
	void wash(int count);
	void onWashed(const Washed *result);
	void onDecided(); // it was kept, or thrown away
	void discard();

	EquipUI &workshop;
	List<Line> &lines;
	int cell = 0;
	int payment = 1; // wash stones, coins, gold
	int asked = 1; // how many times, last
	std::optional<Offer> offer;
};
