#pragma once
#include "engine/Theatre.h"
#include <memory>

// Of two quick taps the second isn't meant for what has come under the finger since the first: the next mail, a dearer
// offer, a button that takes back what the first has done.
//
//	onButton("onBuy", [this, taps = SecondTap()] {
//		if(!taps.comes())
//			buy();
//	});
class SecondTap {
public:
	static constexpr double QUICK = 0.4; // seconds

	bool comes() const // to be asked at each tap
	{
		const double now = the<Theatre>().time();
		if(now - *first < QUICK)
			return true;
		*first = now;
		return false;
	}

private:
	std::shared_ptr<double> first = std::make_shared<double>(-1); // a handler is copied before it is called
};
