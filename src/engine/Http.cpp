#include "engine/Http.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Theatre.h"
#include <curl/curl.h>
#include <utility>

namespace {
struct CloseFile {
	void operator()(std::FILE *file) const { std::fclose(file); }
};

// The hosts for which no proxy is used: those named by the environment, and this machine, which a proxy can't reach.
std::string hostsWithoutProxy()
{
	const std::string thisMachine = "localhost,127.0.0.1,::1";
	for(const char *variable : {"no_proxy", "NO_PROXY"}) {
		const std::string hosts = std::getenv(variable) ? std::getenv(variable) : "";
		if(hosts == "*") // all
			return hosts;
		if(!hosts.empty())
			return thisMachine + "," + hosts;
	}
	return thisMachine;
}
}

struct Http::Transfer {
	HttpRequest request;
	HttpAnswer answer;
	std::unique_ptr<std::FILE, CloseFile> file;
	std::unique_ptr<curl_slist, void (*)(curl_slist *)> noCacheHeader{
		curl_slist_append(nullptr, "Cache-Control: no-cache"), curl_slist_free_all};
	std::unique_ptr<CURL, void (*)(CURL *)> handle{curl_easy_init(), curl_easy_cleanup};
	int64_t receivedBytes = 0, reportedBytes = 0;

	void setOptions();

	// Returns false if the body is too long or can't be saved. libcurl then aborts the transfer with a write error.
	bool receive(const char *bytes, size_t size)
	{
		receivedBytes += static_cast<int64_t>(size);
		if(receivedBytes > request.maxBytes)
			return false;
		if(!request.saveTo.empty())
			return file && std::fwrite(bytes, 1, size, file.get()) == size;
		answer.body.append(bytes, size);
		return true;
	}
	// Returns false if the file is incomplete.
	bool closeFile()
	{
		if(request.saveTo.empty())
			return true;
		return file && std::fclose(file.release()) == 0;
	}
};

void Http::Transfer::setOptions()
{
	constexpr long MAX_SILENCE = 15; // the transfer is aborted after this many seconds without data
	const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };
	set(CURLOPT_URL, request.url.c_str());
	set(CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
	set(CURLOPT_PROTOCOLS_STR, "http,https");
	set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
	set(CURLOPT_FOLLOWLOCATION, long(request.maxRedirects > 0));
	set(CURLOPT_MAXREDIRS, long(request.maxRedirects));
	set(CURLOPT_TIMEOUT, long(request.timeoutSeconds));
	set(CURLOPT_CONNECTTIMEOUT, MAX_SILENCE);
	set(CURLOPT_LOW_SPEED_LIMIT, 1L);
	set(CURLOPT_LOW_SPEED_TIME, MAX_SILENCE);
	set(CURLOPT_NOSIGNAL, 1L);
	set(CURLOPT_QUICK_EXIT, 1L); // when a request is aborted, don't wait for an unreachable name server
	// Ask proxies for fresh content, for example for the current list of files. Files to save may come from a cache.
	if(request.saveTo.empty())
		set(CURLOPT_HTTPHEADER, noCacheHeader.get());
	const bool isPost = !request.post.empty();
	if(isPost) {
		set(CURLOPT_POSTFIELDSIZE, long(request.post.size()));
		set(CURLOPT_POSTFIELDS, request.post.c_str());
	}

	const auto onReceived = +[](char *bytes, size_t, size_t size, void *transfer) -> size_t {
		return static_cast<Transfer *>(transfer)->receive(bytes, size) ? size : 0;
	};
	set(CURLOPT_WRITEDATA, this);
	set(CURLOPT_WRITEFUNCTION, onReceived);
}

struct Http::Running {
	std::unique_ptr<CURLM, CURLMcode (*)(CURLM *)> multi{curl_multi_init(), curl_multi_cleanup};
	std::unordered_map<void *, std::shared_ptr<Transfer>> transfers;
	bool isRegisteredForTicks = false;

	~Running()
	{
		for(auto &[handle, transfer] : transfers)
			curl_multi_remove_handle(multi.get(), handle);
	}
};

Http::Http()
{
	curl_global_init(CURL_GLOBAL_DEFAULT);
	running = std::make_unique<Running>();
#if LIBCURL_VERSION_NUM >= 0x081400 // since libcurl 8.20, CURLOPT_QUICK_EXIT needs this option, too
	curl_multi_setopt(running->multi.get(), CURLMOPT_QUICK_EXIT, 1L);
#endif
}

Http::~Http()
{
	running.reset();
	curl_global_cleanup();
}

void Http::perform(HttpRequest request)
{
	const auto transfer = std::make_shared<Transfer>();
	transfer->request = std::move(request);
	const std::string &file = transfer->request.saveTo;
	if(!file.empty())
		transfer->file.reset(std::fopen(file.c_str(), "wb")); // empties an existing file, as saveTo says in Http.h
	transfer->setOptions();

	CURL *handle = transfer->handle.get();
	running->transfers[handle] = transfer;
	curl_multi_add_handle(running->multi.get(), handle);
	if(!running->isRegisteredForTicks) {
		running->isRegisteredForTicks = true;
		the<Theatre>().callEveryTick(weak_from_this(), [this] { processTransfers(); });
	}
}

void Http::processTransfers()
{
	if(running->transfers.empty())
		return;
	int runningCount = 0; // not used, but libcurl requires it
	curl_multi_perform(running->multi.get(), &runningCount);

	// The callbacks may begin other transfers, so collect the transfers before calling any of them.
	std::vector<std::shared_ptr<Transfer>> progressedTransfers;
	for(auto &[handle, transfer] : running->transfers)
		if(transfer->receivedBytes != transfer->reportedBytes)
			progressedTransfers.push_back(transfer);
	for(auto &transfer : progressedTransfers) {
		transfer->reportedBytes = transfer->receivedBytes;
		if(transfer->request.progress)
			callSafely([&] { transfer->request.progress(transfer->receivedBytes); });
	}

	int remainingMessages = 0;
	while(const CURLMsg *message = curl_multi_info_read(running->multi.get(), &remainingMessages))
		if(message->msg == CURLMSG_DONE)
			finishTransfer(message->easy_handle, message->data.result);
}

void Http::finishTransfer(void *handle, int code)
{
	const auto transfer = running->transfers.at(handle);
	curl_multi_remove_handle(running->multi.get(), handle);
	running->transfers.erase(handle);

	long status = 0;
	curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
	if(!transfer->closeFile())
		code = CURLE_WRITE_ERROR;
	if(code != CURLE_OK && !transfer->request.saveTo.empty())
		removeFile(transfer->request.saveTo); // the disk may be full because of this incomplete file

	transfer->answer.status = code == CURLE_OK ? static_cast<int>(status) : 0;
	transfer->answer.transportCode = code;
	if(transfer->request.complete)
		callSafely([&] { transfer->request.complete(transfer->answer); });
}
