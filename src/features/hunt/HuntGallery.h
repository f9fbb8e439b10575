#pragma once
#include "core/Random.h"
#include "features/hunt/Animal.h"

// The animals of a hunting ground, which come in waves, and the shots at them. It advances in small fixed steps, so the
// frame rate doesn't change the result of a shot.
class HuntGallery : public Node {
public:
	explicit HuntGallery(int ground);

	void startWaves(); // the next wave comes at once
	void stopWaves() { waves = false; } // animals that are already running continue
	void advance(double dt);

	// Shoots at a point. Returns the animal that was killed, or null.
	const HuntAnimalRow *shoot(Vec2 at);
	void update_animals_state(AnimalState state);
	const std::vector<Animal *> &getAnimals() const { return animals; }

private:
	struct Birth {
		double at;
		int lane;
		const HuntAnimalRow *row;
	};
	void step(double dt);
	void wave();
	void spawn(int count);

	const std::vector<const HuntAnimalRow *> kinds;
	RandomSource random;
	std::vector<Birth> births;
	std::vector<Animal *> animals;
	bool waves = false;
	int nextWave = 1;
	double clock = 0, waveAt = 0, owed = 0; // in seconds; `owed` is the time that hasn't been simulated yet
};
