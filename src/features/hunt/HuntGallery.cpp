/*
 * Simulates the animals of a hunt on its own clock, which moves in steps of 1/240 second. A
 * started wave draws lanes and kinds of animals and puts them on a schedule. Later steps turn the
 * entries that are due into Animal nodes, move them and drop those that can be removed. Shots are
 * tested against the animals as the last step left them.
 */
#include "features/hunt/HuntGallery.h"
#include "config/tables/HuntCfg.h"
#include "core/Drops.h"
#include "core/SoundManager.h"
#include "features/hunt/HuntController.h"

namespace {
constexpr double STEP_SECONDS = 1.0 / 240; // length of a simulated step
constexpr double ROUNDING_ERROR = 1e-6;
constexpr double ANIMAL_INTERVAL = 0.2; // seconds between the animals of a wave
constexpr int MOST_ANIMALS = 20;
constexpr float FINGER_SIZE = 40;
}

HuntGallery::HuntGallery(int ground) : animalKinds(the<HuntCfg>().get_animals(ground))
{
	random.seed(the<GameRandom>().fromOneTo(1 << 30));
}

void HuntGallery::startWaves()
{
	areWavesRunning = true;
	nextWaveTime = clock;
}

void HuntGallery::advanceTime(double dt)
{
	unsimulatedSeconds += dt;
	// Time shorter than a step is kept for the next call. The tolerance counts a remainder that
	// rounding left just below a step as a full one, so a frame of 1/60 second gives four steps,
	// not three now and five later.
	while(unsimulatedSeconds > STEP_SECONDS - ROUNDING_ERROR) {
		simulateStep(STEP_SECONDS);
		unsimulatedSeconds -= STEP_SECONDS;
	}
}

void HuntGallery::simulateStep(double dt)
{
	clock += dt;
	if(areWavesRunning && clock >= nextWaveTime)
		startWave();

	const auto isDue = [this](const ScheduledAnimal &scheduled) { return scheduled.time <= clock; };
	for(const ScheduledAnimal &scheduled : scheduledAnimals)
		if(isDue(scheduled))
			addAnimal(scheduled);
	// The clock hasn't changed since the loop, so this erases exactly the animals just added and
	// none comes twice.
	std::erase_if(scheduledAnimals, isDue);

	for(Animal *animal : animals)
		animal->step(dt);
	std::erase_if(animals, [](Animal *animal) {
		if(!animal->canBeRemoved())
			return false;
		animal->remove();
		return true;
	});
}

void HuntGallery::addAnimal(const ScheduledAnimal &scheduled)
{
	// An animal that becomes due during a freeze must start frozen, since update_animals_state
	// reaches only those already in the list.
	const bool isFrozen = the<HuntController>().areAnimalsFrozen();
	auto &animal = addNew<Animal>(*scheduled.row, scheduled.lane, isFrozen ? AnimalState::FROZEN : AnimalState::NORMAL);
	animal.setDepth(Animal::CHANNELS - animal.getChannel() + 1);
	animal.loadAnimate();
	animals.push_back(&animal);
}

void HuntGallery::startWave()
{
	const auto &rules = the<HuntCfg>();
	const int waveCount = rules.get_max_waves();
	// Without waves, the modulo below would divide by zero.
	if(!waveCount)
		return stopWaves();

	const auto [minAnimals, maxAnimals] = rules.get_refresh_animal_num_range(nextWaveNumber);
	nextWaveTime = clock + rules.get_next_wave_interval(nextWaveNumber);
	// Wave numbers run from 1 to waveCount and start over: of 5 waves, 4 is followed by 5, and 5
	// by 1.
	nextWaveNumber = nextWaveNumber % waveCount + 1;

	const int freePlaces = MOST_ANIMALS - int(animals.size());
	// A wave whose minimum doesn't fit is skipped, but its interval still passes. Otherwise the
	// number is drawn with both ends included: for 3 to 5 it is 2 plus a number from 1 to 3.
	if(freePlaces > 0 && freePlaces >= minAnimals)
		scheduleAnimals(minAnimals - 1 + random.fromOneTo(maxAnimals - minAnimals + 1));
}

// Each animal gets a lane of its own.
void HuntGallery::scheduleAnimals(int count)
{
	std::vector<int> weights, freeLanes;
	for(const HuntAnimalRow *kind : animalKinds)
		weights.push_back(kind->weight);
	for(int lane = 1; lane <= Animal::LANES; lane++)
		freeLanes.push_back(lane);

	// The limit keeps freeLanes from running empty before a draw.
	for(int i = 1; i <= std::min(count, Animal::LANES); i++) {
		const auto lane = freeLanes.begin() + random.fromOneTo(freeLanes.size()) - 1;
		const int kind = pickIndexByWeight(weights, random);
		// A negative index selects no kind, so the wave keeps just the animals scheduled so far.
		if(kind < 0)
			return;
		// The first animal is due 0.2 seconds after the wave begins, the third after 0.6.
		scheduledAnimals.push_back({clock + ANIMAL_INTERVAL * i, *lane, animalKinds[kind]});
		freeLanes.erase(lane);
	}
}

// The nearest animal takes the shot, even if it is already dead and fading out.
const HuntAnimalRow *HuntGallery::shootAt(Vec2 position)
{
	const Rect finger{position.x - FINGER_SIZE / 2, position.y - FINGER_SIZE / 2, FINGER_SIZE, FINGER_SIZE};
	Animal *target = nullptr;
	for(Animal *animal : animals) {
		const bool isHit = animal->isResLoaded() && animal->getHitBox().intersects(finger);
		if(isHit && (!target || animal->getChannel() < target->getChannel()))
			target = animal;
	}
	if(!target || !target->isAlive())
		return nullptr;

	the<SoundManager>().playEffect("sound/hunt/hit.wav");
	const bool isKilled = target->beAttacked();
	return isKilled ? &target->row : nullptr;
}

void HuntGallery::update_animals_state(AnimalState state)
{
	for(Animal *animal : animals)
		animal->changeState(state);
}
