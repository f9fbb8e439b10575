#pragma once
#include <cstdint>
#include <memory>

// A random number generator. `fromOneTo` returns a whole number from 1 to n; all are equally likely.
class RandomSource {
public:
	RandomSource();
	~RandomSource();
	void seed(uint32_t number);
	int fromOneTo(int n) { return n < 1 ? 1 : 1 + static_cast<int>(uint64_t(nextBits()) * n >> 32); }
	double zeroToOne() { return nextBits() / 4294967296.0; } // at least 0, less than 1
	float between(float from, float to) { return from + (to - from) * zeroToOne(); }

private:
	uint32_t nextBits();

	struct Engine; // hides the header <random>, which is slow to compile
	std::unique_ptr<Engine> engine;
};

// GameRandom is for everything that influences the game, ShowRandom for mere visual effects. With separate generators,
// a fight with the same seed always takes the same course, even if it isn't displayed.
class GameRandom : public RandomSource {};
class ShowRandom : public RandomSource {};
