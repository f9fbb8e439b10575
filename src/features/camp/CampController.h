#pragma once
#include "net/PendingRequests.h"

// The barracks. So far only its bank, which is open to everybody from the first minute.
class CampController {
public:
	void start();

	void query_exchange_info();
	void exchange(); // not while another trade is under way: the next one has another price
	int get_exchange_times() const { return exchange_times; } // coins bought today

private:
	PendingRequests<> trades;
	int exchange_times = 0;
};
