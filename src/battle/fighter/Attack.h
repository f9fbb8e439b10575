#pragma once
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include "net/ObjId.h"
#include <map>

// The heights at which somebody who floats is hit.
struct FloatRange {
	double top = 0, bottom = 0;
	bool holds(double height) const { return height >= bottom && height <= top; }
};

// How somebody's hits feel. The effects of a move set it; the next move begins without.
struct HitFeel {
	int sound = 0, shake = 0; // its number; pixels
	std::string hurtSuffix; // of the movement that shows the hurt
};

// Who has just dodged somebody: for a moment its other effects miss them too.
class Dodges {
public:
	void add(ObjId target) { times[target] = now(); }
	bool has(ObjId target) const
	{
		const auto it = times.find(target);
		return it != times.end() && now() - it->second <= MOMENT;
	}

private:
	static constexpr double MOMENT = 0.1; // seconds
	static double now() { return the<GameClock>().timeSinceAppStart(); }
	std::map<ObjId, double> times;
};
