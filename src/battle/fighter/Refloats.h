#pragma once
#include <map>

// How often a floating fighter may be thrown up again: by one skill, and by all skills together. 0 means no limit.
class Refloats {
public:
	int limit = 0; // for all skills together

	bool allows(int skill, int skillLimit) const { return below(0, limit) && below(skill, skillLimit); }
	void count(int skill, int skillLimit);
	void landed(); // resets counts that reached their limit; the others carry over to the next float

private:
	struct Count {
		int times = 0, limit = 0;
	};
	bool below(int key, int limit) const;
	std::map<int, Count> counts; // by skill, 0 for the total
};
