#pragma once
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include "net/ObjId.h"
#include <map>

// The heights at which a floating fighter can be hit.
struct FloatRange {
	double top = 0, bottom = 0;
	bool contains(double height) const { return height >= bottom && height <= top; }
};

// Sound, screen shake and hurt animation of a fighter's hits. Set by the effects of a move, reset by the next move.
struct HitFeel {
	int sound = 0, shake = 0; // number of the sound; size of the shake in pixels
	std::string hurtSuffix; // suffix of the target's hurt animation
};

// Targets that have just dodged a fighter's attack. For a moment, the other effects of the attack miss them, too.
class Dodges {
public:
	void recordDodge(ObjId target) { times[target] = now(); }
	bool hasJustDodged(ObjId target) const
	{
		const auto it = times.find(target);
		return it != times.end() && now() - it->second <= MOMENT;
	}

private:
	static constexpr double MOMENT = 0.1; // seconds after the dodge
	static double now() { return the<GameClock>().timeSinceAppStart(); }
	std::map<ObjId, double> times;
};
