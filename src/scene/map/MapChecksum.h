#pragma once
#include <string>

// Reports in the log if the file of a map has been modified. The game uses the map anyway.
void verifyCheckSum(int mapId, const std::string &path);
