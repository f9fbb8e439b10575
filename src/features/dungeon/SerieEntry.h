#pragma once
#include "engine/Node.h"

class MenuItem;
struct BarrierSeriesRow;

// A series of barriers on the chapter map: its button with name and stars, and the dots that lead to it.
class SerieEntry {
public:
	// `previous` is the series from which the dots lead here; null for the first one of a chapter. `number` is the
	// position in the chapter, from 1.
	SerieEntry(Node &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *previous, int number);

	MenuItem &getButton() { return *button; }
	void removeRewardGlow(); // the reward of the series was claimed
	void addArrow(); // marks the series that the player should open next

	// For a new entry, which appears after the map has opened.
	void hide();
	double reveal(); // dot by dot; returns the seconds that it takes

private:
	void addPath(const BarrierSeriesRow &previous, int number);
	void addButton();
	void addLabels();
	void addStarCount();

	Node &page;
	const BarrierSeriesRow &serie;
	std::vector<Node *> dots;
	MenuItem *button = nullptr;
	Node *labels = nullptr; // name and stars
	Node *glowingStar = nullptr; // glows while a reward can be claimed
};

// The positions of the dots between two places on the map. Every second path bends to the other side.
std::vector<Vec2> getPathDots(Vec2 from, Vec2 to, int pathNumber);
