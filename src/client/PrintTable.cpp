/*
 * Loads a single design table and prints its rows without playing the game. The rows arrive
 * through the observer onRow, which has to be set before the load calls. They are collected in a
 * map first and printed afterwards, which sorts them by file and section.
 */
#include "client/PrintTable.h"
#include "client/Options.h"
#include "config/LoadList.h"
#include "config/Table.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include <cstring>
#include <iostream>

namespace {
// Sorts "9" before "10".
struct ByNumber {
	bool operator()(const std::string &a, const std::string &b) const { return strverscmp(a.c_str(), b.c_str()) < 0; }
};
}

bool printTable(const Options &options)
{
	const auto tableAndId = split(options.table, " ");
	const bool hasId = tableAndId.size() > 1;
	// An option without any word gives no entry and ends like an unknown name.
	const LoadEntry *entry = tableAndId.empty() ? nullptr : findDesignTable(tableAndId[0]);
	if(!entry) {
		std::cerr << "there is no such table; src/config/LoadList.cpp lists the names of all tables\n";
		return false;
	}

	std::map<std::string, std::map<std::string, std::string, ByNumber>> files; // rows by file and section
	Runtime run;
	the<Files>().setSearchPaths({options.package + "/res/"});
	// If a section is reported twice for the same file, the later row replaces the earlier one.
	the<RowObserver>().onRow = [&](auto &path, auto &section, auto &row) { files[path][section] = row; };
	entry->table().load();
	entry->table().loadLazyData();

	bool found = false;
	for(auto &[path, rows] : files)
		for(auto &[section, row] : rows) {
			if(hasId && tableAndId[1] != section)
				continue;
			std::cout << path << " [" << section << "]\n";
			if(hasId)
				std::cout << row;
			found = true;
		}
	if(!found)
		std::cerr << "there is no such row\n";
	return found;
}
