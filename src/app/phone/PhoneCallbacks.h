#pragma once
#include <string>
#include <vector>

// What the phone's native side calls by name when something has happened there. False when there is no such name.
bool callFromPhone(const std::string &name, const std::vector<std::string> &arguments = {});

// The same for iOS, which has one entry for all: a kind and its arguments.
void platform_sdk_iosCallback(const std::string &kind, std::vector<std::string> arguments = {});
