#include <unistd.h>

// The tests run from the project's folder, wherever they are started.
static const bool moved = chdir(START_FOLDER) == 0;
