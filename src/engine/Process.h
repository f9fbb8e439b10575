#pragma once
#include <cstdint>

// The resources that this process uses.
int64_t memoryInUse(); // current memory in kilobytes
double processorTime(); // time that the processor has spent on this process, in seconds
