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
	void sent(What what)
	{
		asked.push_back({std::move(what), the<GameSocket>().lineNumber(), the<Theatre>().time()});
	}
	// For requests that a second tap must not repeat, though requests for something else may follow at once. Returns
	// false while the reply to the same request is pending, and for a moment even after it, since a quick reply may
	// arrive before the second tap.
	bool sentOnce(What what)
	{
		const auto isSame = [&](const Asked &it, double seconds) { // and sent less than `seconds` ago
			return it.what == what && it.line == the<GameSocket>().lineNumber() &&
				   the<Theatre>().time() < it.time + seconds;
		};
		if(std::any_of(asked.begin(), asked.end(), [&](auto &it) { return isSame(it, PATIENCE); }) ||
		   (latest && isSame(*latest, QUICK)))
			return false;
		sent(std::move(what));
		latest = asked.back();
		return true;
	}

	// Removes and returns the request that the current reply answers. Empty if nothing was requested.
	std::optional<What> answered()
	{
		while(!asked.empty() && asked.front().line != the<GameSocket>().lineNumber())
			asked.pop_front();
		if(asked.empty())
			return {};
		What what = std::move(asked.front().what);
		asked.pop_front();
		return what;
	}
	// The latest request, or null if no reply is pending.
	const What *last() const { return any() ? &asked.back().what : nullptr; }
	// Whether a reply is pending.
	bool any() const { return !asked.empty() && asked.back().line == the<GameSocket>().lineNumber(); }

private:
	static constexpr double PATIENCE = 5, QUICK = 0.4; // seconds; QUICK is the longest time between two quick taps
	struct Asked {
		What what;
		int line;
		double time;
	};
	std::deque<Asked> asked;
	std::optional<Asked> latest; // the last request of `sentOnce`, answered or not
};
