#pragma once
#include "engine/Layout.h"
#include "features/attackform/AttackFormController.h"
#include <array>

class Graph;

// The eight statues of a formation in a ring, with the next one to break in front. Each broken statue carries a lamp
// with the attribute that it has raised.
class StatueRing {
public:
	StatueRing(Layout &page, int form);

	void showState(const FormInfo *info); // shows the formation's state without animation

	// Animations that call `onDone` at their end. Statues are counted from 1.
	void playStrike(int statue, std::function<void()> onDone);
	void playFall(int statue, std::function<void()> onDone);
	void turnToNextStatue(std::function<void()> onDone); // brings the next statue to the front

	void addLight(int statue, int level); // also shows what breaking this statue has raised on this level
	void removeLights();
	void raiseStatues();

private:
	static constexpr int STATUES = AttackFormController::STEPS;
	struct Place {
		Vec2 position;
		float scale = 1;
	};
	struct Statue {
		Node *anchor = nullptr;
		Graph *figure = nullptr;
		int placeIndex = 0; // in `places`; 0 is the front
	};
	Statue &statue(int number) { return statues[number - 1]; } // numbers count from 1
	void placeStatue(Statue &statue, int placeIndex);
	void playAnimation(int statue, const char *movement, std::function<void()> onDone);

	const int form;
	std::array<Place, STATUES> places;
	std::array<Statue, STATUES> statues;
};
