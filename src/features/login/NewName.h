#pragma once
#include <string>

// A random name, made from the word lists in the text table.
std::string createRandomName(int gender);

// Returns the key of a text that tells why this name is not allowed, or null if the name is allowed.
const char *getNameErrorKey(const std::string &name);
