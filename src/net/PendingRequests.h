#pragma once
#include "engine/Theatre.h"
#include "net/GameSocket.h"
#include <deque>
#include <optional>
#include <variant>

// What was asked, for replies that don't say it: they come in the order of their requests, and never for those of a
// line that was cut.
template <class What = std::monostate> class PendingRequests {
public:
	void sent(What what = {})
	{
		asked.push_back({std::move(what), the<GameSocket>().lineNumber(), the<Theatre>().time() + PATIENCE});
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
	// The same, for whoever lets nobody ask twice: a reply that never comes must not hold him up for ever.
	bool busy() const { return any() && the<Theatre>().time() < asked.back().patience; }
	// False when it must not be sent, since one like it is under way: a second tap.
	bool sentOnce(What what = {})
	{
		if(busy())
			return false;
		asked.clear(); // the reply to an older one got lost
		sent(std::move(what));
		return true;
	}

private:
	static constexpr double PATIENCE = 5; // seconds

	struct Asked {
		What what;
		int line;
		double patience;
	};
	std::deque<Asked> asked;
};
