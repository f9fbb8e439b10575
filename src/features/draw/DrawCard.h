#pragma once
#include "engine/Layout.h"
#include "features/draw/DrawController.h"

constexpr int FULL_PRICE = 100; // percent

class Label;
class MenuItem;

int ticketsForTen(); // number of owned tickets; each pays for ten draws from the coin pool
std::string discountText(int percent); // 90 gives "9折"

// The card of a lottery pool. It shows the pool's chest. When the player wants to draw, the draw buttons slide up from
// below.
class DrawCard {
public:
	DrawCard(Node &place, DrawKind pool); // pool: the kind of the pool's single draw

	bool isFree() const;
	Node *find(const std::string &name) const { return card->find(name); }
	void refresh(); // updates the prices and the marks of free draws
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
