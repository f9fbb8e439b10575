#pragma once

// The bank's terms as shown to the player. The server decides the real ones.
int coinsPerExchange(int roleLevel);
int exchangePrice(int exchangeNumberToday); // in gold, for the nth trade of a day; 0 for the free one
