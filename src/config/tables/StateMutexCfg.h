#pragma once
#include "config/Table.h"
#include <array>
#include <optional>

// The states of a fighter (ObjState) that may follow a certain state.
struct StateRow {
	std::string state;
	std::array<int, 12> change{1, 1, 1, 1, 1, 1,
							   1, 1, 1, 1, 1, 1}; // 1 allowed; 2 follows when the state ends by itself

	bool allows(int next) const { return next >= 0 && next < std::ssize(change) && change[next] == 1; }
};

class StateMutexCfg : public Table<StateRow, std::string> {
public:
	void load() override;

	static int stringToObjState(const std::string &name); // eNone for any other name
	const StateRow *row(int state) const; // null if the state has no row, which forbids every change
	std::optional<int> getNextState(int state) const;

private:
	std::array<const StateRow *, 12> byState{};
};
