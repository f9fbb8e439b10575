#pragma once

// The pool of figures that are built and wait to be shown.
class ArmCache {
public:
	void removeAllTemp(bool) {}
};
