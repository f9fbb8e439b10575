#pragma once
#include "ui/widgets/List.h"

class DialogUI;
struct RewardItem;

// The sign-in page of the welfare screen: a lamp for each day of the week, and chests for signing in on three, five and
// seven days.
class SignInPage {
public:
	explicit SignInPage(const DialogUI &screen);
	void refresh();

private:
	void showDay(ListItem &cell, uint8_t isSignedIn);
	void showSignInButton(bool isSignedIn);
	void showChest(int days, bool isOpen);

	const DialogUI &screen;
	List<uint8_t> &week;
};
