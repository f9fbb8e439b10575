#pragma once
#include "engine/Runtime.h"
#include <exception>
#include <string>

// Where the failures of callbacks go. An error ends only the callback in which it was raised.
class Errors {
public:
	std::function<void(const std::string &message)> report; // the console when unset
	void caught(const std::string &message);
};

// The calls that led to the exception that is being handled, one a line; empty when there is none.
std::string callTrace();

template <class F> void trapped(F &&callback)
{
	try {
		callback();
	} catch(const std::exception &error) {
		the<Errors>().caught(error.what());
	}
}
