#pragma once
#include "features/duel/DuelResult.h"
#include "net/ObjId.h"

// The player waits for the answer of whom he has invited to a friendly duel.
class QiecuoUI : public Screen<QiecuoUI> {
public:
	static constexpr const char *NAME = "QiecuoUI";
	explicit QiecuoUI(std::string invited) : invited(std::move(invited)) {}
	void initUI() override;
	bool holdsPlayer() const override { return true; } // until he hears the answer

private:
	const std::string invited;
};

// He was invited himself.
class QiecuoInviteeUI : public Screen<QiecuoInviteeUI> {
public:
	static constexpr const char *NAME = "QiecuoInviteeUI";
	QiecuoInviteeUI(std::string inviter, ObjId id) : inviter(std::move(inviter)), id(id) {}
	void initUI() override;
	bool holdsPlayer() const override { return true; } // the other waits for his answer

private:
	const std::string inviter;
	const ObjId id;
};

bool closeInvitation(); // either; false when none was open

// Among friends it only counts who has won, and that there is wine.
class QiecuoResultUI : public Screen<QiecuoResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "QiecuoResultUI";
	using Screen::Screen;
	void initUI() override;
};
