#pragma once
#include "core/Random.h"
#include "features/hunt/Animal.h"

// The slope of a hunting ground: animals cross it in waves, and shots fall on it. However many frames there are in a
// second, the same shots bring the same.
class HuntGallery : public Node {
public:
	explicit HuntGallery(int ground);

	void startWaves(); // the next one comes at once
	void stopWaves() { waves = false; } // whoever is there runs on
	void advance(double dt);

	// The animal that a shot strikes dead; null for none.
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
	double clock = 0, waveAt = 0, owed = 0; // seconds; the last not yet played
};
