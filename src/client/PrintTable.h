#pragma once

struct Options;

// Carries out the option `--print` for a design table. If the option contains an id, this prints the rows with this id.
// Otherwise it lists the file and the section of every row. Returns false if the table or the row doesn't exist.
bool printTable(const Options &options);
