#pragma once
#include "net/messages/pt_13.h"
#include "ui/widgets/PageList.h"

class DialogUI;

// Pages of the welfare screen, which use the nodes of its layout. A refresh doesn't scroll a list as long as the player
// can take a gift on the current page.

// Gifts for online time. A stick of incense burns down as the gifts become due.
class OnlinePage {
public:
	explicit OnlinePage(const DialogUI &screen);
	void refresh();
	bool hasClaimableGift() const;
	bool isListOutdated() const; // the server counts more gifts than its last list contains

private:
	void updateIncenseProgress();
	static float countPassedDots();

	const DialogUI &screen;
	List<DATA_ONLINE_REWARD> &gifts;
};

// Gifts for login days.
class LoginPage {
public:
	explicit LoginPage(const DialogUI &screen);
	void refresh();
	int countClaimableGifts() const;
	void scrollPages(int step) { turnPage(gifts, step); }

private:
	const DialogUI &screen;
	List<DATA_LOGIN_REWARD> &gifts;
};

// Gifts for levels.
class LevelPage {
public:
	explicit LevelPage(const DialogUI &screen);
	void refresh();
	int countClaimableGifts() const;
	Node *findTakeButton(int level) const; // null unless the gift can be taken

private:
	List<DATA_LEVEL_REWARD> &gifts;
};
