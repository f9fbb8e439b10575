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
		asked.push_back({std::move(what), the<GameSocket>().lineNumber(), the<Theatre>().time()});
	}
	// For what a second tap must not repeat, though one on something else may follow at once: false while just this may
	// still be answered, and for a moment in any case, since the answer may be there before the second tap.
	bool sentOnce(What what)
	{
		const auto isSame = [&](const Asked &it, double seconds) { // and no older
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
	const What *last() const { return any() ? &asked.back().what : nullptr; } // null when no reply is still to come
	bool any() const { return !asked.empty() && asked.back().line == the<GameSocket>().lineNumber(); } // still to come

private:
	static constexpr double PATIENCE = 5, QUICK = 0.4; // seconds; the latter for two taps
	struct Asked {
		What what;
		int line;
		double time;
	};
	std::deque<Asked> asked;
	std::optional<Asked> latest; // by `sentOnce`
};
