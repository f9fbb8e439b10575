#pragma once
#include <string>

// Addresses on the operations server, whose host is a setting of the build; empty without one.
std::string deviceActivationUrl(const std::string &deviceId, const std::string &pushId);
std::string diagnosticUrl();
