#pragma once

// Local notifications. There are none yet.
class PushController {
public:
	void init() {}
};
