#pragma once
#include "config/Literal.h"
#include <variant>

enum class TargetPlatform { android, ios, windows, other };

// A call of a static method in the phone's native code. Android takes the arguments by position, iOS by name.
struct NativeCall {
	using Argument = std::variant<std::string, int, bool>;

	std::string path; // path of the native class
	std::string method;
	std::string signature; // for Android only; if empty, the types of the arguments decide
	std::vector<std::pair<std::string, Argument>> arguments;
};

struct NativeAnswer {
	bool success = false;
	Literal result;
};

// Calls the native code of a phone. This base class is for computers, which have none. A build for a store replaces it
// before the game starts.
class NativeLayer {
public:
	virtual ~NativeLayer() = default;
	virtual TargetPlatform platform() const;
	// Whether this computer has a store. The game calls this store in the same way as the store of an Android phone.
	virtual bool hasStore() const { return false; }
	virtual NativeAnswer callStaticMethod(const NativeCall & /*call*/) { return {}; } // may throw
};
