#pragma once
#include "config/Table.h"
#include <array>
#include <optional>

// The states (ObjState) to which a fighter can change from a certain state.
struct StateRow {
	std::string state;
	// One value for each ObjState as the next state. 1: the change is allowed. 2: this state follows automatically when
	// the current one ends.
	std::array<int, 12> change{1, 1, 1, 1, 1, 1,
							   1, 1, 1, 1, 1, 1};

	bool allowsChangeTo(int nextState) const
	{
		return nextState >= 0 && nextState < std::ssize(change) && change[nextState] == 1;
	}
};

class StateMutexCfg : public Table<StateRow, std::string> {
public:
	void load() override;

	static int stringToObjState(const std::string &name); // returns eNone for unknown names
	const StateRow *row(int state) const; // null if the state has no row; then no change is allowed
	std::optional<int> getNextState(int state) const;

private:
	std::array<const StateRow *, 12> byState{};
};
