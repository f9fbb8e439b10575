#pragma once
#include "core/Random.h"
#include "features/hunt/Animal.h"

// The animals of a hunting ground, which come in waves, and the shots at them. It advances in small fixed steps, so the
// frame rate doesn't change the result of a shot.
class HuntGallery : public Node {
public:
	explicit HuntGallery(int ground);

	void startWaves(); // the next wave comes at once
	void stopWaves() { areWavesRunning = false; } // animals that are already running continue
	void advanceTime(double dt);

	// Shoots at a point. Returns the animal that was killed, or null.
	const HuntAnimalRow *shootAt(Vec2 position);
	void update_animals_state(AnimalState state);
	const std::vector<Animal *> &getAnimals() const { return animals; }

private:
	struct ScheduledAnimal {
		double time;
		int lane;
		const HuntAnimalRow *row;
	};
	void simulateStep(double dt);
	void addAnimal(const ScheduledAnimal &scheduled);
	void startWave();
	void scheduleAnimals(int count);

	const std::vector<const HuntAnimalRow *> animalKinds;
	RandomSource random;
	std::vector<ScheduledAnimal> scheduledAnimals;
	std::vector<Animal *> animals;
	bool areWavesRunning = false;
	int nextWaveNumber = 1;
	double clock = 0, nextWaveTime = 0, unsimulatedSeconds = 0; // all in seconds
};
