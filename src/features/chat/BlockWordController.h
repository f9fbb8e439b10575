#pragma once
#include <string>

// The words that names and chat may not hold. None is known yet, so every name will do.
class BlockWordController {
public:
	void start() {} // once, when the tables are loaded
	bool check_name(const std::string & /*name*/) const { return true; }
};
