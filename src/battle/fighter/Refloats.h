#pragma once
#include <map>

// How often a floating fighter may be thrown up again: by one skill, and by all skills together. 0 means no limit.
class Refloats {
public:
	int limit = 0; // for all skills together

	bool mayRefloat(int skill, int skillLimit) const;
	void countRefloat(int skill, int skillLimit);
	void onLanded(); // resets counts that reached their limit; the others carry over to the next float

private:
	struct Count {
		int times = 0, limit = 0;
		void add(int currentLimit); // counts nothing if there is no limit
		bool hasReachedLimit() const { return times >= limit; }
	};
	Count total;
	std::map<int, Count> bySkill;
};
