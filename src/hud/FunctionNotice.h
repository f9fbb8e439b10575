#pragma once

// The marks on the button that opens the grid of functions. The icons in the grid have their own rules.
struct FunctionNotice {
	bool marked = false; // something can be done there
	bool live = false; // an event is on now
};
FunctionNotice functionNotice();
