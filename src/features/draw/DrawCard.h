#pragma once
#include "engine/Layout.h"
#include "features/draw/DrawController.h"

constexpr int FULL_PRICE = 100; // percent

class Label;
class MenuItem;

int countTenDrawTickets(); // number of owned tickets; each pays for ten draws from the coin pool
std::string discountText(int pricePercent); // 90 gives "9折"

// The card of a lottery pool. It shows the pool's chest. When the player wants to draw, the draw buttons slide up from
// below.
class DrawCard {
public:
	DrawCard(Node &parent, DrawKind pool); // `pool`: the kind of a single draw from the pool

	bool isSingleDrawFree() const;
	Node *findNode(const std::string &name) const { return card->find(name); }
	void refresh(); // updates the prices and the marks of free draws
	void enableDraws(); // enables both draw buttons
	void setDrawEnabled(DrawKind kind, bool isEnabled); // does nothing for draws from other pools

private:
	struct NodeNames;
	static const NodeNames &getNodeNames(DrawKind pool);

	MenuItem &getDrawButton(DrawKind kind) const;
	void slideButtons(bool isUp);
	void requestDraw(DrawKind kind);
	void refreshBreezePool();
	void refreshGoldenPool();
	void showTimeToFreeDraw(const char *label, bool isFree, std::function<void()> onFree = {});
	void showEventPointsAndFreeDraws();

	const DrawKind pool;
	const NodeNames &names;
	std::shared_ptr<Layout> card;
	bool areButtonsUp = false;
};
