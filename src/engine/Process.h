#pragma once
#include <cstdint>

int64_t usedMemoryInKilobytes(); // physical memory that this process uses
double usedProcessorSeconds();
