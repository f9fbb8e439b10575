#pragma once

struct Options;

// Prints what `--print` asks for: the rows with an id in any file of a table, or where and what all its rows are.
// False when there is none.
bool printTable(const Options &options);
