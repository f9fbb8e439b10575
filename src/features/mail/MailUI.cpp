#include "features/mail/MailUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/mail/MailController.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"

std::vector<int> MailUI::onPullData()
{
	the<MailController>().requireMailList();
	return awaits<SCMD13302>();
}

void MailUI::initUI()
{
	auto &controller = the<MailController>();
	on("onGetAll", [&] { controller.recvAllMailAttachment(); });
	on("onDelAll", [&] { controller.delAllMail(); });
	on("onGetCur", [&, this] {
		if(shown)
			controller.recvOneMailAttachment(shown);
	});
	on("onDelCur", [this] { deleteShown(); });
	mails = &List<ObjId>::in(node("nodeList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL});
	mails->renderItemHandler = [this](ListItem &cell, ObjId id) { renderMail(cell, id); };
	mails->clickItemHandler = [this](ObjId id, ListTap) { select(id); };
	attachments = &List<RewardItem>::in(node("nodeAttachment"), {.repeat_x = 4});
	attachments->renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	node("nodeCur").setVisible(false);
	refreshMails();
}

void MailUI::refreshMails()
{
	const auto &all = the<MailController>().getMailInfo();
	node<Label>("ttfCount").setText(fill("%d/%d", {the<MailController>().getUnreadMailNum(), all.size()}));
	node<MenuItem>("btnGetAll").setEnabled(
		std::any_of(all.begin(), all.end(), [](auto &mail) { return mail.unread_attachment_num > 0; }));
	node<MenuItem>("btnDelAll").setEnabled(!all.empty());
	clearMail();
	fillList();
}

void MailUI::fillList()
{
	std::vector<ObjId> ids;
	for(auto &mail : the<MailController>().getMailInfo())
		ids.push_back(mail.id);
	mails->set_data(std::move(ids));
}

void MailUI::renderMail(ListItem &cell, ObjId id)
{
	const DATA_EMAIL_ITEM *mail = the<MailController>().find(id);
	if(!mail)
		return;
	Layout &form = cell.load("ui/mail/mailItem");
	form.node<Label>("ttfTitle").setText(mail->title);
	form.node<Label>("ttfSender").setText(senderOf(mail->sender_name));
	form.node<Label>("ttfDays").setText(text("mail.days", daysLeft(*mail)));
	form.node("imgUnread").setVisible(mail->status == 0);
	form.node("imgRead").setVisible(mail->status != 0);
	form.node("imgAttachment").setVisible(mail->unread_attachment_num > 0);
}

void MailUI::select(ObjId id)
{
	selected = id;
	if(const Mail *mail = the<MailController>().getMailByID(id))
		showMail(*mail);
	else
		the<MailController>().readOneMail(id);
}

void MailUI::updateMail(ObjId id)
{
	if(!built())
		return;
	const Mail *mail = the<MailController>().getMailByID(id);
	if(mail && id == selected) // a slow reply must not put back what the player has left
		showMail(*mail);
	mails->refresh();
}

void MailUI::showMail(const Mail &mail)
{
	shown = mail.id;
	node("nodeCur").setVisible(true);
	node("nodeAll").setVisible(false);
	node<Label>("ttfTitle").setText(mail.title);
	node<Label>("ttfSender").setText(senderOf(mail.sender_name));
	node<Label>("ttfContent").setText(mail.content);
	attachments->set_data(RewardItems(mail.attachment));
	node<MenuItem>("btnGetCur").setEnabled(hasUntaken(mail));
	node<MenuItem>("btnDelCur").setEnabled(true);
	node("imgTaken").setVisible(isTaken(mail));
}

void MailUI::clearMail()
{
	shown = selected = {};
	for(const char *label : {"ttfTitle", "ttfSender", "ttfContent"})
		node<Label>(label).setText("");
	attachments->set_data({});
	node<MenuItem>("btnGetCur").setEnabled(false);
	node<MenuItem>("btnDelCur").setEnabled(false);
	node("imgTaken").setVisible(false);
}

void MailUI::deleteShown()
{
	const Mail *mail = the<MailController>().getMailByID(shown);
	if(!mail)
		return;
	if(hasUntaken(*mail))
		return showFailMsg(text("mail.del_unread_att_fail"));
	the<MailController>().delOneMail(shown);
}

void MailUI::removeOneMail(ObjId id)
{
	if(!built())
		return;
	const auto ids = mails->get_data();
	const int place = std::find(ids.begin(), ids.end(), id) - ids.begin(); // the one before it, counted from 1
	const bool wasSelected = id == selected;
	if(wasSelected)
		clearMail();
	mails->set_data({});
	fillList();
	if(wasSelected && mails->get_total_cell() > 0)
		mails->click_item(std::max(1, place));
}
