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
		requests.push_back({std::move(request), the<GameSocket>().connectionNumber(), the<Theatre>().engineTime()});
	}
	// Like addRequest, but ignores a second tap: returns false if the same request is still pending, or was added just
	// before and already has its reply. Different requests can be pending at the same time.
	bool addUnlessRepeated(What request)
	{
		const auto isSame = [&](const Request &other, double seconds) {
			return other.request == request && other.connectionNumber == the<GameSocket>().connectionNumber() &&
				   the<Theatre>().engineTime() < other.time + seconds;
		};
		const bool isPending =
			std::any_of(requests.begin(), requests.end(), [&](auto &other) { return isSame(other, REPLY_TIMEOUT); });
		const bool isSecondTap = latest && isSame(*latest, DOUBLE_TAP_SECONDS);
		if(isPending || isSecondTap)
			return false;

		addRequest(std::move(request));
		latest = requests.back();
		return true;
	}

	// Call when a reply arrives. Removes and returns the request that it answers; empty if nothing was requested.
	std::optional<What> takeAnsweredRequest()
	{
		while(!requests.empty() && requests.front().connectionNumber != the<GameSocket>().connectionNumber())
			requests.pop_front();
		if(requests.empty())
			return {};
		What answeredRequest = std::move(requests.front().request);
		requests.pop_front();
		return answeredRequest;
	}
	const What *latestRequest() const { return isReplyPending() ? &requests.back().request : nullptr; }
	bool isReplyPending() const
	{
		return !requests.empty() && requests.back().connectionNumber == the<GameSocket>().connectionNumber();
	}

private:
	// Seconds for which the same request is refused: REPLY_TIMEOUT without a reply, DOUBLE_TAP_SECONDS with a reply.
	static constexpr double REPLY_TIMEOUT = 5, DOUBLE_TAP_SECONDS = 0.4;
	struct Request {
		What request;
		int connectionNumber;
		double time;
	};
	std::deque<Request> requests;
	std::optional<Request> latest; // the last request of `addUnlessRepeated`, answered or not
};
