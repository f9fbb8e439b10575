#pragma once

class Player;

void countRecharge(Player &player, int yuan); // for all events that go by money; the gold itself is the shop's matter
void tellSmallGifts(Player &player); // which of those for one yuan and for ten there are
