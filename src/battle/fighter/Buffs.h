#pragma once
#include "battle/fighter/Deadline.h"
#include "net/ObjId.h"
#include <map>
#include <vector>

class Obj;
struct SkillBuffRow;

// The timed changes of a fighter's values. However they come and go, he has his own values back in the end; only life
// that he lost stays lost. Whoever gives him fresh values ends them first.
class Buffs {
public:
	explicit Buffs(Obj &on) : on(on) {}

	// The same from the same source begins anew; what others gave stays beside it.
	void take(ObjId source, const SkillBuffRow &buff, const Obj &reference);
	void step(double dt);
	void end(); // all of them

	std::vector<const SkillBuffRow *> active() const;
	bool changed = false; // cleared by whoever has shown them

	struct Field; // a value that buffs change

private:
	struct Buff {
		ObjId source;
		const SkillBuffRow *row;
		const Field *field; // null for a stun
		double total = 0, given = 0;
		Deadline runs;

		bool pours() const; // bit by bit, and then nothing is given back
	};
	void change(const Field *field, double by);
	void over(const Buff &buff);
	void pour(Buff &buff);

	Obj &on;
	std::vector<Buff> list;
	std::map<const Field *, double> below; // how far a value would lie under 0, where it stops
	double passed = 0; // since some last poured
};
