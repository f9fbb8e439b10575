#pragma once
#include "engine/Http.h"
#include "engine/Theatre.h"
#include <vector>

// Answers requests from memory, on the next tick: run.keep<Http>(std::make_shared<MemoryHttp>()).
class MemoryHttp : public Http {
public:
	std::function<HttpAnswer(const HttpRequest &request)> answer; // status 0 when unset
	std::vector<HttpRequest> asked;

	void perform(HttpRequest request) override;
};
