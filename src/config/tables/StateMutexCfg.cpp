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
	byState.fill(nullptr);
	for(auto &[name, row] : all())
		byState[stringToObjState(name)] = &row;
}

int StateMutexCfg::stringToObjState(const std::string &name)
{
	const auto it = std::find(keyNames.begin(), keyNames.end(), name);
	return it == keyNames.end() ? 0 : static_cast<int>(it - keyNames.begin());
}

const StateRow *StateMutexCfg::row(int state) const
{
	return state >= 0 && state < std::ssize(byState) ? byState[state] : nullptr;
}

std::optional<int> StateMutexCfg::getNextState(int state) const
{
	const StateRow *from = row(state);
	if(!from)
		return {};
	const auto next = std::find(from->change.begin(), from->change.end(), 2);
	return next == from->change.end() ? std::nullopt : std::optional<int>(next - from->change.begin());
}
