#pragma once
#include "engine/Theatre.h"
#include "net/GameSocket.h"
#include <algorithm>
#include <deque>
#include <optional>

// What was asked, for replies that don't say it: they come in the order of their requests, and never for those of a
// line that was cut.
template <class What> class PendingRequests {
public:
	void sent(What what)
	{
		asked.push_back({std::move(what), the<GameSocket>().lineNumber(), the<Theatre>().time() + PATIENCE});
	}
	// For what a second tap must not repeat, though one on something else may follow at once: false while just this may
	// still be answered.
	bool sentOnce(What what)
	{
		const bool awaited = std::any_of(asked.begin(), asked.end(), [&](auto &it) {
			return it.what == what && it.line == the<GameSocket>().lineNumber() && the<Theatre>().time() < it.patience;
		});
		if(!awaited)
			sent(std::move(what));
		return !awaited;
	}

	// What the reply at hand answers; nothing when nothing was asked.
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
	bool any() const { return !asked.empty() && asked.back().line == the<GameSocket>().lineNumber(); } // still to come

private:
	static constexpr double PATIENCE = 5; // seconds
	struct Asked {
		What what;
		int line;
		double patience;
	};
	std::deque<Asked> asked;
};
