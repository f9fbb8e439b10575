#pragma once
#include <string>

// A random name, made from the word lists in the text table.
std::string randomName(int gender);

// The key of the text that tells why a role can't have this name; null when it can.
const char *faultOfName(const std::string &name);
