#pragma once

// The trials. Nothing is known of them yet.
class TrialBarrierController {
public:
	void query_info() {} // answered by 12570
};
