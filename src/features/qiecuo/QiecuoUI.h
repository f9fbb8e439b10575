#pragma once
#include "features/duel/DuelResult.h"
#include "net/ObjId.h"

// Shown while the player waits for the answer to his invitation to a friendly duel.
class QiecuoUI : public Screen<QiecuoUI> {
public:
	static constexpr const char *NAME = "QiecuoUI";
	explicit QiecuoUI(std::string invited) : invitedName(std::move(invited)) {}
	void initUI() override;
	bool blocksInterruptions() const override { return true; } // until the answer has come

private:
	const std::string invitedName;
};

// Asks the player whether he accepts another player's invitation.
class QiecuoInviteeUI : public Screen<QiecuoInviteeUI> {
public:
	static constexpr const char *NAME = "QiecuoInviteeUI";
	QiecuoInviteeUI(std::string inviter, ObjId id) : inviterName(std::move(inviter)), inviterId(id) {}
	void initUI() override;
	bool blocksInterruptions() const override { return true; } // the other player waits for the answer

private:
	const std::string inviterName;
	const ObjId inviterId;
};

// Closes the dialogs of invitations, and removes an invitation that hasn't been shown yet. Returns whether a dialog was
// open.
bool cancelInvitations();

// The result of a friendly duel. It only tells who has won.
class QiecuoResultUI : public Screen<QiecuoResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "QiecuoResultUI";
	using Screen::Screen;
	void initUI() override;
};
