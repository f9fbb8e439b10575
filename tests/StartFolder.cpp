#include "Weather.h"
#include <cstdlib>
#include <unistd.h>

// The tests run from the project's folder, wherever they are started, and at the same hour in every time zone.
static const bool prepared = chdir(START_FOLDER) == 0 && setenv("TZ", weather().zone, 1) == 0;
