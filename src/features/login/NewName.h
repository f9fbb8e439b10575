#pragma once
#include <string>

// A name by chance, from the word lists of the text table.
std::string randomName(int gender);

// The key of the text that tells why a role can't have this name; null when it can.
const char *faultOfName(const std::string &name);
