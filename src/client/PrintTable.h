#pragma once

struct Options;

// Prints the row that `--print` asks for, or the ids of the table's rows. False when there is none.
bool printTable(const Options &options);
