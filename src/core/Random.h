#pragma once
#include <cstdint>
#include <random>

// Whole numbers from 1 to n, each as likely.
class RandomSource
{
public:
	void seed(uint32_t with) { engine.seed(with); }
	int upTo(int n) { return n < 1 ? 1 : 1 + static_cast<int>(uint64_t(engine()) * n >> 32); }
	double share() { return engine() / 4294967296.0; } // from 0 up to, but not, 1

private:
	std::mt19937 engine;
};

// What the game decides draws from one generator and what only shows from another, so that a fight runs the same
// whether anybody looks or not.
class GameRandom : public RandomSource
{
};
class ShowRandom : public RandomSource
{
};
