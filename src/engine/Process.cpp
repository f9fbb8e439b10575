/*
 * Reads the process's resident memory from Linux's /proc and its processor time from the C
 * library.
 */
#include "engine/Process.h"
#include <ctime>
#include <fstream>
#include <unistd.h>

int64_t usedMemoryInKilobytes()
{
	int64_t all = 0, resident = 0; // in pages
	std::ifstream("/proc/self/statm") >> all >> resident;
	return resident * (sysconf(_SC_PAGESIZE) / 1024);
}

double usedProcessorSeconds()
{
	return double(std::clock()) / CLOCKS_PER_SEC;
}
