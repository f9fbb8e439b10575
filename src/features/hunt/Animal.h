#pragma once
#include "battle/show/Graph.h"

struct HuntAnimalRow;

enum class AnimalState { NORMAL = 1, ESCAPE, FROZEN, KILLED, KILLED_REMOVED, OUT_OF_SCENE };

// Game that runs across the slope, from one edge to the other. The first four lanes begin at the left, the nearest
// first; the others at the right. Its place and its size are those of its lane.
class Animal : public Graph {
public:
	static constexpr int LANES = 8, CHANNELS = 4;
	Animal(const HuntAnimalRow &row, int lane, AnimalState state);

	const HuntAnimalRow &row;

	AnimalState getState() const { return state; }
	bool isAlive() const { return state < AnimalState::KILLED; }
	bool isGone() const { return state > AnimalState::KILLED; }
	void changeState(AnimalState to); // of one that is alive
	int getChannel() const { return channel; } // 1 is the nearest

	void step(double dt);
	Rect hitBox() const; // in the parent's space
	bool beAttacked(); // whether that killed it

private:
	void showHit();
	void flee();

	const int channel;
	AnimalState state = AnimalState::NORMAL;
	int hits = 0;
	double fades = 1; // seconds of its last one
	Sprite *ice = nullptr;
	Graph *hitEffect = nullptr;
};
