#include "features/hunt/HuntGallery.h"
#include "config/tables/HuntCfg.h"
#include "core/Drops.h"
#include "core/SoundManager.h"
#include "features/hunt/HuntController.h"

namespace {
// In seconds. STEP: length of a simulated step. SLACK: tolerance for rounding errors.
constexpr double STEP = 1.0 / 240, SLACK = 1e-6;
constexpr double BETWEEN = 0.2; // seconds between the animals of a wave
constexpr int MOST = 20;
constexpr float FINGER = 40;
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
	for(unsimulatedSeconds += dt; unsimulatedSeconds > STEP - SLACK; unsimulatedSeconds -= STEP)
		simulateStep(STEP);
}

void HuntGallery::simulateStep(double dt)
{
	clock += dt;
	if(areWavesRunning && clock >= nextWaveTime)
		startWave();
	std::erase_if(scheduledAnimals, [this](const ScheduledAnimal &birth) {
		if(birth.time > clock)
			return false;
		const bool frozen = the<HuntController>().areAnimalsFrozen();
		auto &animal = addNew<Animal>(*birth.row, birth.lane, frozen ? AnimalState::FROZEN : AnimalState::NORMAL);
		animal.setDepth(Animal::CHANNELS - animal.getChannel() + 1);
		animal.loadAnimate();
		animals.push_back(&animal);
		return true;
	});
	std::erase_if(animals, [dt](Animal *animal) {
		animal->step(dt);
		if(!animal->canBeRemoved())
			return false;
		animal->remove();
		return true;
	});
}

void HuntGallery::startWave()
{
	const auto &rules = the<HuntCfg>();
	const int last = rules.get_max_waves();
	if(!last)
		return stopWaves();
	const auto [fewest, most] = rules.get_refresh_animal_num_range(nextWaveNumber);
	nextWaveTime = clock + rules.get_next_wave_interval(nextWaveNumber);
	nextWaveNumber = nextWaveNumber % last + 1;
	const int room = MOST - int(animals.size());
	if(room > 0 && room >= fewest)
		scheduleAnimals(fewest - 1 + random.fromOneTo(most - fewest + 1));
}

// Each animal gets a lane of its own.
void HuntGallery::scheduleAnimals(int count)
{
	std::vector<int> weights, lanes;
	for(const HuntAnimalRow *kind : animalKinds)
		weights.push_back(kind->weight);
	for(int lane = 1; lane <= Animal::LANES; lane++)
		lanes.push_back(lane);
	for(int i = 1; i <= std::min(count, Animal::LANES); i++) {
		const auto lane = lanes.begin() + random.fromOneTo(lanes.size()) - 1;
		const int kind = pickIndexByWeight(weights, random);
		if(kind < 0)
			return;
		scheduledAnimals.push_back({clock + BETWEEN * i, *lane, animalKinds[kind]});
		lanes.erase(lane);
	}
}

// The nearest animal takes the shot, even if it is already dead and fading out.
const HuntAnimalRow *HuntGallery::shootAt(Vec2 position)
{
	const Rect finger{position.x - FINGER / 2, position.y - FINGER / 2, FINGER, FINGER};
	Animal *target = nullptr;
	for(Animal *animal : animals)
		if(animal->isResLoaded() && animal->getHitBox().intersects(finger) &&
		   (!target || animal->getChannel() < target->getChannel()))
			target = animal;
	if(!target || !target->isAlive())
		return nullptr;
	the<SoundManager>().playEffect("sound/hunt/hit.wav");
	return target->beAttacked() ? &target->row : nullptr;
}

void HuntGallery::update_animals_state(AnimalState state)
{
	for(Animal *animal : animals)
		animal->changeState(state);
}
