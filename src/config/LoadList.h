#pragma once
#include <string_view>

class DesignTable;

// An entry of LOAD_LIST, which contains the design tables in the order in which they load.
struct LoadEntry {
	const char *name;
	DesignTable &(*table)(); // null for the list of blocked words, which the BlockWordController loads later
};
inline constexpr int LOAD_LIST_SIZE = 65;
extern const LoadEntry LOAD_LIST[LOAD_LIST_SIZE];
const LoadEntry *findDesignTable(std::string_view name); // also finds tables that aren't in LOAD_LIST
