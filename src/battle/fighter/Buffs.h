#pragma once
#include "battle/fighter/Deadline.h"
#include "net/ObjId.h"
#include <map>
#include <vector>

class Obj;
struct SkillBuffRow;

// Temporary changes of a fighter's values. When a buff ends, its change is reverted, except for gradual changes such as
// poison. Call `endAll` before assigning new base values.
class Buffs {
public:
	explicit Buffs(Obj &owner) : fighter(owner) {}

	// The same buff from the same source restarts. Buffs from different sources add up.
	void add(ObjId source, const SkillBuffRow &buff, const Obj &referenceFighter);
	void step(double dt);
	void endAll();

	std::vector<const SkillBuffRow *> activeBuffs() const;
	bool isDisplayOutdated = false; // cleared by the code that displays the buffs

	struct Field; // a value that buffs change

private:
	struct Buff {
		ObjId source;
		const SkillBuffRow *row;
		const Field *field; // null for a stun
		double total = 0, appliedTotal = 0;
		Deadline deadline;

		bool isGradual() const; // applied gradually, and not reverted at the end
	};
	void changeAttribute(const Field *field, double amount);
	void revertBuff(const Buff &buff);
	void applyGradualBuffs();
	void applyGradualBuff(Buff &buff);
	void removeExpiredBuffs();
	void onKilledByBuff();

	Obj &fighter;
	std::vector<Buff> list;
	// Values stop at 0. This is how far below 0 they would be otherwise, so that reverting a buff gives the right
	// result.
	std::map<const Field *, double> shortfalls;
	double passed = 0; // seconds since gradual buffs were last applied
};
