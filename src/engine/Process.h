#pragma once
#include <cstdint>

// The resources that this process uses.
int64_t memoryInKilobytes();
double processorSeconds(); // time that the processor has spent on this process, in seconds
