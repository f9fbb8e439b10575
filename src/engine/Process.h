#pragma once
#include <cstdint>

// What this process has used so far.
int64_t memoryInUse(); // kilobytes of main memory
double processorTime(); // seconds
