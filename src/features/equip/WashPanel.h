#pragma once
#include "features/equip/EquipEvents.h"
#include "ui/widgets/List.h"

class EquipUI;

// The workshop's tab for washing. A wash changes the four attributes in the list at random; then the player keeps or
// discards the result.
class WashPanel {
public:
	explicit WashPanel(EquipUI &workshop);
	void show(int cell);

	bool hasPendingResult() const; // true if a result waits for the player's decision
	static bool isWaitingForReply(); // true while the server hasn't replied to a wash, or to keeping its result
	void askToDiscard();
	void askBeforeClosing();

private:
	struct Line {
		int attribute = 0;
		int strengthenedValue = 0; // value of the attribute with strengthening, but without washes
		int washedValue = 0, maxValue = 0; // what the washes have added, and the most that they can add
		std::optional<int> change; // by the last wash, if the player hasn't kept or discarded its result yet
	};

	struct WashResult {
		DATA_GOODS_BRIEF after; // the item as it would be
		std::vector<int> changes; // one for each attribute
		int washCount;
	};

	const DATA_GOODS_BRIEF *getItem() const; // the selected item, or null
	bool hasOrAwaitsResult() const; // true if the player would lose a result by leaving
	void showMoney();
	void showAttributes(const DATA_GOODS_BRIEF &equip);
	void renderAttribute(ListItem &row, const Line &line);
	void showButtonTitles();
	void selectPayment(int newPayment);
	void onButtonPressed(int button);
	void requestWashes(int count);
	void onWashed(const Washed *result);
	void onResultKeptOrDiscarded();
	void discardResult();

	EquipUI &workshop;
	List<Line> &lines;
	int cell = 0;
	int payment = 1; // number of a way to pay: 1 wash stones, 2 coins, 3 gold
	int requestedCount = 1; // number of washes in the last request
	std::optional<WashResult> pendingResult;
};
