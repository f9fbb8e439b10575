#pragma once
#include <cstdint>
#include <memory>

// Whole numbers from 1 to n, each as likely.
class RandomSource {
public:
	RandomSource();
	~RandomSource();
	void seed(uint32_t with);
	int upTo(int n) { return n < 1 ? 1 : 1 + static_cast<int>(uint64_t(next()) * n >> 32); }
	double share() { return next() / 4294967296.0; } // from 0 up to, but not, 1
	float between(float from, float to) { return from + (to - from) * share(); }

private:
	uint32_t next();

	struct Engine; // of the standard library, whose header is a heavy one
	std::unique_ptr<Engine> engine;
};

// What the game decides draws from one generator and what only shows from another, so that a fight runs the same
// whether anybody looks or not.
class GameRandom : public RandomSource {};
class ShowRandom : public RandomSource {};
