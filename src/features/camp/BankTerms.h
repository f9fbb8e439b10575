#pragma once

// What the bank offers, as the player is told; the server decides what a trade costs and gives.
int coinsOffered(int roleLevel);
int exchangePrice(int trade); // gold for the so many-th trade of a day, 0 for the free one
