#include "MemoryHttp.h"
#include <fstream>
#include <utility>

void MemoryHttp::perform(HttpRequest request)
{
	requests.push_back(request);
	the<Theatre>().callInNextTick([this, request = std::move(request)] {
		HttpAnswer answer = respond ? respond(request) : HttpAnswer{};
		if(request.progress && !answer.body.empty())
			request.progress(static_cast<int64_t>(answer.body.size()));
		if(!request.saveTo.empty()) { // not flushed to disk: as with real transfers, the caller does that
			std::ofstream(request.saveTo, std::ios::binary) << answer.body;
			answer.body.clear();
		}
		if(request.complete)
			request.complete(answer);
	});
}
