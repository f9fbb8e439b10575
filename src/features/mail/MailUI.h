#pragma once
#include "features/mail/MailRules.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The mailbox: the list of mails on the left, the one that is read on the right.
class MailUI : public Screen<MailUI> {
public:
	static constexpr const char *NAME = "MailUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void updateMail(ObjId id); // it came, or its attachments were taken
	void removeOneMail(ObjId id); // it was deleted

private:
	void renderMail(ListItem &cell, ObjId id);
	void select(ObjId id);
	void showMail(const Mail &mail);
	void showText(const std::string &text);
	void clearMail();
	void fillList();
	int rowOf(ObjId id) const; // in the list, from 1; 0 for none
	void deleteShown();

	List<ObjId> *mails = nullptr;
	List<RewardItem> *attachments = nullptr;
	ObjId selected, shown; // the one chosen, and the one on the right: not the same while the server sends it. None: 0
};
