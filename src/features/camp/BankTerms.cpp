#include "features/camp/BankTerms.h"
#include <climits>

namespace {
// `value` applies up to the limit `last`, which is a level or the number of a trade.
struct Band {
	int last, value;
};
constexpr Band COINS_PER_LEVEL[] = {{39, 2400}, {49, 3000}, {59, 3800}, {69, 4500},
									{79, 4700}, {89, 4900}, {99, 5100}, {INT_MAX, 5300}};
constexpr Band PRICES[] = {{1, 0}, {2, 20}, {3, 30}, {4, 40}, {25, 50}, {100, 100}, {INT_MAX, 200}};

template <int N> int getValue(const Band (&bands)[N], int number)
{
	const Band *band = bands;
	while(number > band->last)
		band++;
	return band->value;
}
}

int coinsPerExchange(int roleLevel)
{
	return roleLevel * getValue(COINS_PER_LEVEL, roleLevel);
}

int exchangePrice(int exchangeNumberToday)
{
	return getValue(PRICES, exchangeNumberToday);
}
