#pragma once
#include "battle/show/Graph.h"

struct HuntAnimalRow;

enum class AnimalState { NORMAL = 1, ESCAPE, FROZEN, KILLED, KILLED_REMOVED, OUT_OF_SCENE };

// An animal that runs from one edge of the screen to the other. Lanes 1 to 4 start at the left edge, the others at the
// right, each time with the nearest lane first. The lane determines the animal's height on the screen and its size.
class Animal : public Graph {
public:
	static constexpr int LANES = 8, CHANNELS = 4;
	Animal(const HuntAnimalRow &row, int lane, AnimalState state);

	const HuntAnimalRow &row;

	AnimalState getState() const { return state; }
	bool isAlive() const { return state < AnimalState::KILLED; }
	bool isGone() const { return state > AnimalState::KILLED; }
	void changeState(AnimalState to); // only has an effect while the animal is alive
	int getChannel() const { return channel; } // 1 is the nearest

	void step(double dt);
	Rect hitBox() const; // in the parent's space
	bool beAttacked(); // true if this hit killed it

private:
	void showHit();
	void flee();

	const int channel;
	AnimalState state = AnimalState::NORMAL;
	int hits = 0;
	double fades = 1; // seconds until it has faded out after its death
	Sprite *ice = nullptr;
	Graph *hitEffect = nullptr;
};
