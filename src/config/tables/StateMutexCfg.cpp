/*
 * Loads which fighter state may follow which, and answers lookups by state number. Rows are keyed
 * by name in the file; load() converts the names to numbers and fills byState with pointers into
 * the table, so it must be refreshed after each read.
 */
#include "config/tables/StateMutexCfg.h"
#include <algorithm>

namespace {
// The index is the ObjState.
constexpr std::array keyNames{"none",  "idle",	   "walk", "attack",  "skill",	 "hitted",
							  "float", "collapse", "lay",  "recover", "collect", "jump"};
}

template <class Fields> void fields(Fields &key, StateRow &row)
{
	key.rowId(row.state);
	for(size_t state = 0; state < keyNames.size(); state++)
		key(keyNames[state], row.change[state]);
}

void StateMutexCfg::load()
{
	readMainFile("ini/state_mutex.ini");
	// Keeps states without a row at null, also after a reload.
	byState.fill(nullptr);
	for(auto &[name, row] : all())
		byState[stringToObjState(name)] = &row;
}

int StateMutexCfg::stringToObjState(const std::string &name)
{
	const auto found = std::find(keyNames.begin(), keyNames.end(), name);
	return found == keyNames.end() ? 0 : static_cast<int>(found - keyNames.begin());
}

const StateRow *StateMutexCfg::row(int state) const
{
	return state >= 0 && state < std::ssize(byState) ? byState[state] : nullptr;
}

std::optional<int> StateMutexCfg::getNextState(int state) const
{
	constexpr int FOLLOWS = 2;
	const StateRow *stateRow = row(state);
	if(!stateRow)
		return {};
	const auto &change = stateRow->change;
	// The first 2 wins: with the values 1, 1, 2 the result is state 2.
	const auto next = std::find(change.begin(), change.end(), FOLLOWS);
	if(next == change.end())
		return {};
	return next - change.begin();
}
