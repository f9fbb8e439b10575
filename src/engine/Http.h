#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct HttpAnswer {
	int status = 0; // HTTP status; 0 if the response is missing or incomplete
	int transportCode = 0; // libcurl's result code, for the log
	std::string body; // empty if it was saved to a file
};

// A request. Only `url` is required.
struct HttpRequest {
	std::string url; // http or https
	std::string post; // the body of a POST; if it is empty, the request is a GET
	int maxRedirects = 0;
	int timeoutSeconds = 0; // seconds for the whole transfer; 0 for no limit as long as data arrives
	int64_t maxBytes = 64 << 20; // maximum size of the body in bytes; a larger transfer is aborted
	// File for the body. An existing file is lost as soon as the request starts, and an incomplete one is deleted, so
	// save to a temporary place. Check the status before using the file: it may contain the page of an error 404.
	std::string saveTo;
	std::function<void(int64_t received)> progress;
	std::function<void(const HttpAnswer &)> complete; // called once, always after `perform` has returned
};

// Runs any number of requests in the background; they are processed once a frame. The callbacks are called even if the
// object that sent the request no longer exists, so wrap them in whileAlive.
class Http : public std::enable_shared_from_this<Http> {
public:
	Http();
	virtual ~Http();
	virtual void perform(HttpRequest request);

private:
	struct Transfer;
	struct Running;
	void processTransfers();
	void finishTransfer(void *handle, int code);

	std::unique_ptr<Running> running;
};
