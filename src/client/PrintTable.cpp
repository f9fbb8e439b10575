#include "client/PrintTable.h"
#include "client/Options.h"
#include "config/LoadList.h"
#include "config/Table.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include <iostream>

bool printTable(const Options &options)
{
	const auto words = split(options.table, " ");
	const auto entry = std::find_if(std::begin(LOAD_LIST), std::end(LOAD_LIST),
									[&](auto &it) { return !words.empty() && words[0] == it.name && it.table; });
	if(entry == std::end(LOAD_LIST)) {
		std::cerr << "there is no such table\n";
		return false;
	}
	Runtime run;
	the<Files>().setSearchPaths({options.package + "/res/"});
	DesignTable &table = entry->table();
	table.load();
	if(words.size() > 1) {
		const std::string row = table.print(words[1]);
		if(row.empty())
			std::cerr << "there is no such row\n";
		std::cout << row;
		return !row.empty();
	}
	for(auto &id : table.ids())
		std::cout << id << "\n";
	return true;
}
