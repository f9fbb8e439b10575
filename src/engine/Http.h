#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct HttpAnswer {
	int status = 0; // 200 is success. 0: no answer came, or not the whole of it
	int transportCode = 0; // of libcurl, for the log
	std::string body; // unless it was saved
};

// One exchange. Everything but the address may stay away.
struct HttpRequest {
	std::string url; // http or https
	std::string post; // makes it a POST with this body
	int redirects = 0;
	int timeout = 0; // seconds for the whole; 0: as long as bytes keep coming
	int64_t limit = 64 << 20; // bytes of the body; a longer one is given up
	std::string saveTo; // a file for the body, which takes the place of the one there
	std::function<void(int64_t received)> progress;
	std::function<void(const HttpAnswer &)> complete; // once, after `perform` has returned
};

// Runs any number of requests beside the game, in steps between its frames. Callbacks may outlive whoever asked.
class Http : public std::enable_shared_from_this<Http> {
public:
	Http();
	virtual ~Http();
	virtual void perform(HttpRequest request);

private:
	struct Transfer;
	struct Running;
	void poll();
	void finish(void *handle, int code);

	std::unique_ptr<Running> running;
};
