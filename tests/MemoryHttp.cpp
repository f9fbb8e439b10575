#include "MemoryHttp.h"
#include <fstream>
#include <utility>

void MemoryHttp::perform(HttpRequest request)
{
	requests.push_back(request);
	the<Theatre>().callInNextTick([this, request = std::move(request)] {
		HttpAnswer given = respond ? respond(request) : HttpAnswer{};
		if(request.progress && !given.body.empty())
			request.progress(static_cast<int64_t>(given.body.size()));
		if(!request.saveTo.empty()) // not flushed to disk: as with real transfers, the caller does that
			std::ofstream(request.saveTo, std::ios::binary) << std::exchange(given.body, {});
		if(request.complete)
			request.complete(given);
	});
}
