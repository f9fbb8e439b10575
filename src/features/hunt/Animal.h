#pragma once
#include "battle/show/Graph.h"

struct HuntAnimalRow;

// The order matters: animals are alive before KILLED, and can be removed after it.
enum class AnimalState { NORMAL = 1, ESCAPE, FROZEN, KILLED, KILLED_REMOVED, OUT_OF_SCENE };

// An animal that runs from one edge of the screen to the other. Lanes 1 to 4 start at the left edge, 5 to 8 at the
// right edge. In both groups the first lane is the nearest. The number within the group is the channel. It determines
// the animal's size and height on the screen.
class Animal : public Graph {
public:
	static constexpr int LANES = 8, CHANNELS = 4;
	Animal(const HuntAnimalRow &row, int lane, AnimalState state);

	const HuntAnimalRow &row;

	AnimalState getState() const { return state; }
	bool isAlive() const { return state < AnimalState::KILLED; }
	bool canBeRemoved() const { return state > AnimalState::KILLED; }
	void changeState(AnimalState newState); // only has an effect while the animal is alive
	int getChannel() const { return channel; } // 1 is the nearest

	void step(double dt);
	Rect getHitBox() const; // in the parent's coordinates
	bool beAttacked(); // true if this hit killed it

private:
	double getSpeed() const;
	void playHitEffect();
	void startFleeing();

	const int channel;
	AnimalState state = AnimalState::NORMAL;
	int hits = 0;
	double fadeSeconds = 1; // seconds until the dead animal has faded out
	Sprite *ice = nullptr;
	Graph *hitEffect = nullptr;
};
