#pragma once
#include "engine/Layout.h"
#include "features/draw/DrawController.h"

constexpr int FULL_PRICE = 100; // percent

class Label;
class MenuItem;

int ticketsForTen(); // of the pool for coins
std::string discountText(int percent); // of the full price: 90 are "9折"

// A pool of the lottery: a window with its chest. What can be drawn stands below and is pulled up.
class DrawCard {
public:
	DrawCard(Node &place, DrawKind pool); // the kind of its single draw

	bool isFree() const; // the next single draw
	Node *find(const std::string &name) const { return card->find(name); }
	void refresh(); // whether it is free, and what it costs
	void enable(); // both draws again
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
