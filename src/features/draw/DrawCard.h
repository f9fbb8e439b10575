#pragma once
#include "engine/Layout.h"
#include "features/draw/DrawController.h"

constexpr int FULL_PRICE = 100; // percent

class Label;
class MenuItem;

int ticketsForTen(); // tickets for ten draws from the coin pool
std::string discountText(int percent); // percent of the full price: 90 gives "9折"

// The card of a lottery pool. It shows the pool's chest; the draw buttons below it slide up on demand.
class DrawCard {
public:
	DrawCard(Node &place, DrawKind pool); // pool: the kind of its single draw

	bool isFree() const; // whether the next single draw is free
	Node *find(const std::string &name) const { return card->find(name); }
	void refresh(); // updates the prices, and whether a draw is free
	void enable(); // enables both draw buttons
	void enable(DrawKind kind, bool on);

private:
	struct Names;
	static const Names &namesOf(DrawKind pool);

	MenuItem &button(DrawKind kind) const;
	void slide(bool toUp);
	void draw(DrawKind kind);
	void refreshBreeze();
	void refreshGolden();
	void showTime(const char *label, bool free, std::function<void()> ended = {});
	void showOffers();

	const DrawKind pool;
	const Names &names;
	std::shared_ptr<Layout> card;
	bool up = false;
};
