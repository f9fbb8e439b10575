#pragma once

struct Options;

// Carries out `--print`: prints all rows of a design table with the given id or, without an id, the file and the
// section of every row. Returns false if there is none.
bool printTable(const Options &options);
