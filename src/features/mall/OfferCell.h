#pragma once
#include "features/mall/Shops.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

// Creates a shop's list of goods in a node of its layout. A tap on goods asks how many to buy.
List<Offer> &createOfferList(Node &parent, Shop::Event event = {});

// For a pack of three pieces or more, the icon shows their number.
std::shared_ptr<Icon> createOfferIcon(const Offer &offer);
void showTipOnTap(Node &icon, const Offer &offer);
// Shows the currency beside a price: as a picture, or as a word for points that have no picture.
void showCurrency(Layout &form, int currency);
void showCurrencyPicture(Sprite &picture, int currency); // scales the picture, since the files differ in size
