#include "engine/Errors.h"
#include <cstdio>

void Errors::caught(const std::string &message)
{
	if(report)
		report(message);
	else
		std::fprintf(stderr, "uncaught error: %s\n", message.c_str());
}
