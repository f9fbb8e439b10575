#pragma once
#include "features/mail/MailRules.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The mailbox: the list of mails on the left, the opened mail on the right.
class MailUI : public Screen<MailUI> {
public:
	static constexpr const char *NAME = "MailUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void updateMail(ObjId id); // call after the mail has arrived or its attachments were taken
	void removeOneMail(ObjId id); // call after the mail was deleted

private:
	void renderMail(ListItem &cell, ObjId id);
	void selectMail(ObjId id);
	void showMail(const OpenedMail &mail);
	void showMailText(const std::string &text);
	void hideMail();
	void fillMailList();
	int findRow(ObjId id) const; // row in the list, from 1; 0 if not listed
	void deleteShownMail();

	List<ObjId> *mails = nullptr;
	List<RewardItem> *attachments = nullptr;
	// The mail selected in the list, and the mail shown on the right; 0 for none. They differ while the selected mail
	// is loading.
	ObjId selectedMail, shownMail;
	bool hasDeletedAll = false; // the player has deleted all mails, and the new list hasn't arrived yet
};
