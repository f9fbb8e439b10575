#pragma once
#include "engine/Theatre.h"
#include "net/GameSocket.h"
#include <algorithm>
#include <deque>
#include <optional>

// Remembers what was requested, for replies that don't contain this information. Replies arrive in the order of the
// requests. Requests on a closed connection never get a reply.
template <class What> class PendingRequests {
public:
	void addRequest(What request)
	{
		requests.push_back({std::move(request), the<GameSocket>().connectionNumber(), the<Theatre>().time()});
	}
	// For requests that a second tap must not repeat, though requests for something else may follow at once. Returns
	// false while the reply to the same request is pending, and for a moment even after it, since a quick reply may
	// arrive before the second tap.
	bool addUnlessRepeated(What request)
	{
		const auto isSame = [&](const Request &it, double seconds) {
			// Whether this was the same request, sent on the current connection less than `seconds` ago.
			return it.request == request && it.connectionNumber == the<GameSocket>().connectionNumber() &&
				   the<Theatre>().time() < it.time + seconds;
		};
		if(std::any_of(requests.begin(), requests.end(), [&](auto &it) { return isSame(it, REPLY_TIMEOUT); }) ||
		   (latest && isSame(*latest, DOUBLE_TAP_SECONDS)))
			return false;
		addRequest(std::move(request));
		latest = requests.back();
		return true;
	}

	// Removes and returns the request that the current reply answers. Empty if nothing was requested.
	std::optional<What> takeAnsweredRequest()
	{
		while(!requests.empty() && requests.front().connectionNumber != the<GameSocket>().connectionNumber())
			requests.pop_front();
		if(requests.empty())
			return {};
		What what = std::move(requests.front().request);
		requests.pop_front();
		return what;
	}
	// The latest request, or null if no reply is pending.
	const What *latestRequest() const { return isReplyPending() ? &requests.back().request : nullptr; }
	bool isReplyPending() const
	{
		return !requests.empty() && requests.back().connectionNumber == the<GameSocket>().connectionNumber();
	}

private:
	static constexpr double REPLY_TIMEOUT = 5, DOUBLE_TAP_SECONDS = 0.4; // both in seconds
	struct Request {
		What request;
		int connectionNumber;
		double time;
	};
	std::deque<Request> requests;
	std::optional<Request> latest; // the last request of `addUnlessRepeated`, answered or not
};
