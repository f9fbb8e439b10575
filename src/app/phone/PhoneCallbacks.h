#pragma once
#include <string>
#include <vector>

// The phone's native code calls this to report an event by name. Returns false if the name is unknown.
bool handlePhoneEvent(const std::string &name, const std::vector<std::string> &arguments = {});

// The same for iOS, which reports all events through this one function.
void platform_sdk_iosCallback(const std::string &kind, std::vector<std::string> arguments = {});
