#pragma once
#include "engine/Http.h"
#include "engine/Theatre.h"
#include <vector>

// Answers requests from memory, on the next tick. To install it: run.provide<Http>(std::make_shared<MemoryHttp>()).
class MemoryHttp : public Http {
public:
	std::function<HttpAnswer(const HttpRequest &request)> respond; // while unset, every request fails with status 0
	std::vector<HttpRequest> requests;

	void perform(HttpRequest request) override;
};
