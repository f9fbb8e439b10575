#pragma once

// Tells the player what is lacking and, where the game has ways to get it, offers them. The kind is a LackOfResType, a
// GoodType or a goods id.
//
//	if(coins < price)
//		return showLackOfResAlert(LackOfResType::eCoin);
void showLackOfResAlert(int kind);

// The ways to get it, without a word about gold, level or stamina. Fragments are looked for by the goods id.
void showLackOfResCfgAlert(int kind, int goodsId = 0);

// Stamina comes from the bag, from friends, for gold, or from its ways, whichever there is first. The question begins
// with the lack unless told not to.
void showLackOfPsAlert(bool tellsLack = true);
