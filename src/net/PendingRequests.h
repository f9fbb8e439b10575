#pragma once
#include "net/GameSocket.h"
#include <deque>
#include <optional>

// What was asked, for replies that don't say it: they come in the order of their requests, and never for those of a
// line that was cut.
template <class What> class PendingRequests {
public:
	void sent(What what) { asked.push_back({std::move(what), the<GameSocket>().lineNumber()}); }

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
	struct Asked {
		What what;
		int line;
	};
	std::deque<Asked> asked;
};
