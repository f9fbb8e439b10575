#pragma once
#include "engine/Layout.h"
#include <array>

class Graph;
struct FormInfo;

// The eight statues of a formation in a ring, with the next one to break in front. Each broken statue carries a lamp
// with the attribute that it has raised.
class StatueRing {
public:
	StatueRing(Layout &page, int form);

	void arrange(const FormInfo *info); // shows the formation's state without animation

	// Animations that call `done` at their end. Statues are counted from 1.
	void strike(int statue, std::function<void()> done);
	void fall(int statue, std::function<void()> done);
	void turn(std::function<void()> done); // brings the next statue to the front

	void addLight(int statue, int level, int step);
	void removeLights();
	void rise();

private:
	static constexpr int STATUES = 8;
	struct Place {
		Vec2 at;
		float scale = 1;
	};
	struct Statue {
		Node *anchor = nullptr;
		Graph *figure = nullptr;
		int place = 0;
	};
	Statue &statue(int number) { return statues[number - 1]; }
	void put(Statue &statue, int place);
	void perform(int statue, const char *movement, std::function<void()> done);

	const int form;
	std::array<Place, STATUES> places;
	std::array<Statue, STATUES> statues;
};
