#pragma once
#include <cstdint>

// The resources that this process uses.
int64_t memoryInUse(); // current memory in kilobytes
double processorTime(); // used so far, in seconds
