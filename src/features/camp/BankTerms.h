#pragma once

// The bank's terms as shown to the player. The server decides the real ones.
int coinsOffered(int roleLevel);
int exchangePrice(int trade); // in gold, for the nth trade of a day; 0 for the free one
