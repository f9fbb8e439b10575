#pragma once
#include "engine/Runtime.h"
#include <exception>
#include <string>

// Receives the exceptions of callbacks. An exception ends only the callback that threw it.
class Errors {
public:
	std::function<void(const std::string &message)> onError; // if unset, errors go to the console
	void reportError(const std::string &message);
};

// The stack trace of the exception that is being handled, one call per line. Empty if there is none.
std::string exceptionStackTrace();

template <class F> void callSafely(F &&callback)
{
	try {
		callback();
	} catch(const std::exception &error) {
		the<Errors>().reportError(error.what());
	}
}
