#pragma once

struct Options;

// Carries out `--print`: prints all rows of a design table with the given id or, without an id, the file and the
// section of every row. Returns false if the table or the row doesn't exist.
bool printTable(const Options &options);
