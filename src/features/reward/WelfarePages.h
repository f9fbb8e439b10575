#pragma once
#include "net/messages/pt_13.h"
#include "ui/widgets/PageList.h"

class DialogUI;

// Pages of the welfare screen, by the names of its layout. Each shows what is known now when it is refreshed, and
// leaves its list where the player has it, as long as something to take is in sight there.

// For time online. A stick of incense burns down from gift to gift.
class OnlinePage {
public:
	explicit OnlinePage(const DialogUI &screen);
	void refresh();
	bool waits() const;
	bool isBehind() const; // the server has counted a gift that its list didn't have yet

private:
	void burn();

	const DialogUI &screen;
	List<DATA_ONLINE_REWARD> &gifts;
};

// For the days on which he came.
class LoginPage {
public:
	explicit LoginPage(const DialogUI &screen);
	void refresh();
	int waiting() const;
	void turn(int by) { turnPage(gifts, by); }

private:
	const DialogUI &screen;
	List<DATA_LOGIN_REWARD> &gifts;
};

// For his levels.
class LevelPage {
public:
	explicit LevelPage(const DialogUI &screen);
	void refresh();
	int waiting() const;
	Node *buttonOf(int level) const; // null unless it can be taken

private:
	List<DATA_LEVEL_REWARD> &gifts;
};
