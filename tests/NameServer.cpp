#include "NameServer.h"
#include <chrono>
#include <dlfcn.h>
#include <netdb.h>
#include <string>
#include <thread>

// Overrides the function of the C library.
extern "C" int getaddrinfo(const char *name, const char *service, const addrinfo *wanted, addrinfo **found)
{
	const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
	if(!name || name != std::string("far.example") || (wanted && wanted->ai_flags & AI_NUMERICHOST))
		return system(name, service, wanted, found);
	for(int i = 0; i < 1000 && nameServer.isSilent; i++)
		std::this_thread::sleep_for(std::chrono::milliseconds(10));
	const int before = nameServer.wrongPort;
	if(!before)
		return system("127.0.0.1", service, wanted, found);
	const int error = system("127.0.0.1", std::to_string(before).c_str(), wanted, found);
	return error ? error : system("127.0.0.1", service, wanted, &(*found)->ai_next);
}
