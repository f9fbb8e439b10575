#pragma once

// Tells the player that something is missing, and offers ways to get it if there are any. The kind is a LackOfResType,
// a GoodType or a goods id.
//
//	if(coins < price)
//		return showLackOfResAlert(LackOfResType::eCoin);
void showLackOfResAlert(int kind);

// Only lists the ways to get the missing thing, without the special alerts for gold, level and stamina. For equipment
// fragments, `goodsId` is the missing fragment.
void showLackOfResCfgAlert(int kind, int goodsId = 0);

// Offers the first available source of stamina: an item in the bag, gifts from friends, buying it with gold, or other
// ways. With `mentionsLack`, the question begins by saying that stamina is lacking.
void showLackOfPsAlert(bool mentionsLack = true);
