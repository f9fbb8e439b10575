/*
 * Takes the place of getaddrinfo in the test program, answers one made-up host name with the local
 * machine as nameServer demands, and passes other lookups on.
 */
#include "NameServer.h"
#include <chrono>
#include <dlfcn.h>
#include <netdb.h>
#include <string>
#include <thread>

// Overrides the function of the C library.
extern "C" int getaddrinfo(const char *name, const char *service, const addrinfo *wanted, addrinfo **found)
{
	// RTLD_NEXT skips this definition; a plain call would recurse.
	const auto originalFunction = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
	if(!name || name != std::string("far.example") || (wanted && wanted->ai_flags & AI_NUMERICHOST))
		return originalFunction(name, service, wanted, found);
	for(int i = 0; i < 1000 && nameServer.isSilent; i++)
		std::this_thread::sleep_for(std::chrono::milliseconds(10));

	// Read once, as another thread may change it during the lookup.
	const int wrongPort = nameServer.wrongPort;
	if(wrongPort == 0)
		return originalFunction("127.0.0.1", service, wanted, found);
	const int error = originalFunction("127.0.0.1", std::to_string(wrongPort).c_str(), wanted, found);
	if(error)
		return error;
	return originalFunction("127.0.0.1", service, wanted, &(*found)->ai_next);
}
