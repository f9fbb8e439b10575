#pragma once

// What the button says that leads to the grid of functions. The grid has rules of its own for its icons.
struct FunctionNotice {
	bool marked = false; // something can be done there
	bool live = false; // an event goes on
};
FunctionNotice functionNotice();
