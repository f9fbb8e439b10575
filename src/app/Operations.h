#pragma once
#include <string>

// URLs on the operations server. Empty if the settings name no such server.
std::string deviceActivationUrl(const std::string &deviceId, const std::string &pushId);
std::string diagnosticUrl();
