#define BOOST_STACKTRACE_USE_BACKTRACE
#define BOOST_STACKTRACE_BACKTRACE_FORCE_STATIC // reads the debug information only once
#include "engine/Errors.h"
#include <boost/stacktrace.hpp>
#include <cstdio>
#include <dlfcn.h>

namespace {
thread_local void *latestThrow[30]; // the call stack of the latest `throw`
}

// Replaces the function of the standard library that throws exceptions, in order to save the call stack. When an
// exception is caught, its call stack is already gone.
extern "C" [[noreturn]] void __cxa_throw(void *exception, void *type, void (*destroy)(void *))
{
	boost::stacktrace::safe_dump_to(1, latestThrow, sizeof latestThrow);
	reinterpret_cast<decltype(&__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"))(exception, type, destroy);
	std::abort();
}

std::string exceptionStackTrace()
{
	if(!std::current_exception())
		return {};
	return to_string(boost::stacktrace::stacktrace::from_dump(latestThrow, sizeof latestThrow));
}

void Errors::reportError(const std::string &message)
{
	if(onError)
		onError(message);
	else
		std::fprintf(stderr, "uncaught error: %s\n", message.c_str());
}
