#pragma once
#include "ui/widgets/List.h"

class DialogUI;
struct RewardItem;

// The week of the welfare screen: a lamp for each day on which the player signs in, and chests for three, five and
// seven of them.
class SignInPage {
public:
	explicit SignInPage(const DialogUI &screen);
	void refresh();

private:
	void showDay(ListItem &cell, uint8_t signedIn);
	void showChest(int days, bool open);

	const DialogUI &screen;
	List<uint8_t> &week;
};
