#pragma once
#include "battle/fighter/Deadline.h"
#include "net/ObjId.h"
#include <map>
#include <vector>

class Obj;
struct SkillBuffRow;

// Temporary changes of a fighter's values. When a buff ends, its change is reverted, except for gradual changes such as
// poison. Call `end` before assigning new base values.
class Buffs {
public:
	explicit Buffs(Obj &on) : on(on) {}

	// The same buff from the same source restarts. Buffs from different sources add up.
	void take(ObjId source, const SkillBuffRow &buff, const Obj &reference);
	void step(double dt);
	void end();

	std::vector<const SkillBuffRow *> active() const;
	bool changed = false; // cleared by the code that displays the buffs

	struct Field; // a value that buffs change

private:
	struct Buff {
		ObjId source;
		const SkillBuffRow *row;
		const Field *field; // null for a stun
		double total = 0, given = 0;
		Deadline runs;

		bool pours() const; // applied gradually, and not reverted at the end
	};
	void change(const Field *field, double by);
	void over(const Buff &buff);
	void pour(Buff &buff);

	Obj &on;
	std::vector<Buff> list;
	// Values stop at 0. This is how far below 0 they would be otherwise, so that reverting a buff gives the right
	// result.
	std::map<const Field *, double> below;
	double passed = 0; // seconds since gradual buffs were last applied
};
