#pragma once

class Player;

// Counts a recharge for all events that reward it; the caller credits the gold.
void countRechargeForEvents(Player &player, int yuan);
void sendSmallGiftOffers(Player &player); // sends which of the gifts for 1 yuan and for 10 yuan are on offer
