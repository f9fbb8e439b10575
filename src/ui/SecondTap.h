#pragma once
#include "engine/Theatre.h"
#include <memory>

// Recognises the second of two quick taps. The first tap may have put something else under the finger that the player
// didn't mean to tap: the next mail, a more expensive offer, or a button that reverses the first tap.
//
//	onButton("onBuy", [this, taps = SecondTap()] {
//		if(!taps.isSecondTap())
//			buy();
//	});
class SecondTap {
public:
	static constexpr double QUICK = 0.4; // seconds

	bool isSecondTap() const // must be called for each tap
	{
		const double now = the<Theatre>().engineTime();
		if(now - *first < QUICK)
			return true;
		*first = now;
		return false;
	}

private:
	// Shared between copies of this object, since a handler is copied before it is called.
	std::shared_ptr<double> first = std::make_shared<double>(-1);
};
