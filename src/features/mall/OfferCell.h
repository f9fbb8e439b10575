#pragma once
#include "features/mall/Shops.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

// The shelves of a shop, on a place of its layout. A tap on goods asks how many.
List<Offer> &makeShelves(Node &place, Shop::Event event = {});

// A pack is told by the number on its icon, from three on.
std::shared_ptr<Icon> iconOf(const Offer &offer);
void tellOnTap(Node &icon, const Offer &offer); // what it is
// Beside a price: a picture, or a word for points that have none.
void showCurrency(Layout &form, int currency);
void showCurrencyPicture(Sprite &picture, int currency); // they are drawn in different sizes
