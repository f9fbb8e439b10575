#include "Weather.h"
#include <cstdlib>
#include <unistd.h>

// All tests run in the project's folder and in the time zone of their `Weather`, wherever they are started.
static const bool prepared = chdir(START_FOLDER) == 0 && setenv("TZ", weather().timeZone, 1) == 0;
