/*
 * Draws 32 bits per call from a Mersenne Twister, which starts with the same default seed in every
 * source until `seed` is called.
 */
#include "core/Random.h"
#include <random>

struct RandomSource::Engine {
	std::mt19937 generator;
};

RandomSource::RandomSource() : engine(std::make_unique<Engine>()) {}
// Must stand after the definition of Engine, since `unique_ptr` needs the complete type to delete
// it.
RandomSource::~RandomSource() = default;

void RandomSource::seed(uint32_t number)
{
	engine->generator.seed(number);
}

uint32_t RandomSource::nextBits()
{
	return engine->generator();
}
