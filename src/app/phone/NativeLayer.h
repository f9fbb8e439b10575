#pragma once
#include "config/Literal.h"
#include <variant>

enum class TargetPlatform { android, ios, windows, other };

// A call of a static method in the phone's native code. Android takes the arguments by position, iOS by name.
struct NativeCall {
	using Argument = std::variant<std::string, int, bool>;
	using NamedArguments = std::vector<std::pair<std::string, Argument>>;

	std::string path; // path of the native class
	std::string method;
	std::string signature; // for Android only; if empty, the types of the arguments decide
	NamedArguments arguments; // the names are empty on Android
};

struct NativeAnswer {
	bool success = false;
	Literal result; // if the call failed, the error

	// The result, or a default if the call failed or returned something else.
	bool flag() const { return success && result.flag(); }
	std::string text() const { return success ? result.text() : ""; }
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

bool isAndroid();
bool isIos();
bool isPhone(); // either of them

// The following functions call a method of the phone's native code. On other platforms than those in its name, a
// function does nothing and returns a failure. An exception in the native code is logged, and is a failure, too.

// `signature` is the signature of the Java method. If it is empty, the types of the arguments decide.
NativeAnswer callOnAndroid(const char *method, const std::vector<NativeCall::Argument> &arguments = {},
						   const char *signature = "");
NativeAnswer callOnIos(const char *method, const NativeCall::NamedArguments &arguments = {});

// For a method that both platforms have. Android ignores the names of the arguments, and iOS the signature.
NativeAnswer callOnPhone(const char *method, const NativeCall::NamedArguments &arguments = {},
						 const char *signature = "");

// For payments: also calls the store of a computer, if it has one.
NativeAnswer callStore(const char *method, const NativeCall::NamedArguments &arguments = {},
					   const char *signature = "");
