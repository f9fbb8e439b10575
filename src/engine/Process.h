#pragma once
#include <cstdint>

int64_t memoryInKilobytes(); // physical memory that this process uses
double processorSeconds(); // time that the processor has spent on this process, in seconds
