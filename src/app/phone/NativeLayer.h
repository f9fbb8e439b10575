#pragma once
#include "config/Literal.h"
#include <variant>

enum class TargetPlatform { android, ios, windows, other };

// A static method of the phone's native class. Android takes the arguments in their order, iOS by their names.
struct NativeCall {
	using Argument = std::variant<std::string, int, bool>;

	std::string path; // of the class
	std::string method;
	std::string signature; // Android's; when it is empty, the arguments tell
	std::vector<std::pair<std::string, Argument>> arguments;
};

struct NativeAnswer {
	bool success = false;
	Literal result;
};

// What lies beneath the game: the engine's call layer of a phone. A computer has none, and a build for a store puts its
// own in this one's place before the run begins.
class NativeLayer {
public:
	virtual ~NativeLayer() = default;
	virtual TargetPlatform platform() const;
	virtual bool sells() const { return false; } // a computer that has a store after all; it is called like Android's
	virtual NativeAnswer callStaticMethod(const NativeCall &) { return {}; } // may throw
};
