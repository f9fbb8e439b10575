#include "features/mail/MailUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/ScrollView.h"
#include "features/mail/MailController.h"
#include "net/GameSocket.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int MAILS_PER_PAGE = 4;

int getPageOfRow(int row) // both count from 1
{
	return (row + MAILS_PER_PAGE - 1) / MAILS_PER_PAGE;
}
}

std::vector<int> MailUI::onPullData()
{
	the<MailController>().requireMailList();
	return replyCommandNumbers<MailList>();
}

void MailUI::initUI()
{
	auto &controller = the<MailController>();
	// Ignore a quick second tap. The button is only disabled when the updated list of mails arrives.
	onButton("onGetAll", [&controller, taps = DoubleTapFilter()] {
		if(taps.acceptTap())
			controller.recvAllMailAttachment();
	});

	onButton("onDelAll", [&controller] { controller.delAllMail(); });
	onButton("onGetCur", [&controller, this] {
		if(shownMail)
			controller.recvOneMailAttachment(shownMail);
	});
	onButton("onDelCur", [this, taps = DoubleTapFilter()] {
		if(taps.acceptTap())
			deleteShownMail();
	});

	mails = &List<ObjId>::createIn(node("nodeList"), {.repeat_y = MAILS_PER_PAGE, .direction = DIRECTION_VERTICAL});
	mails->renderItemHandler = [this](ListItem &cell, ObjId id) { renderMail(cell, id); };
	mails->clickItemHandler = [this](ObjId id, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectMail(id);
	};

	// The extra width shows a part of the fifth attachment.
	attachments = &List<RewardItem>::createIn(node("nodeAttachment"), {.repeat_x = 4, .extra_width = 33});
	attachments->renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };

	keepSubscription(the<GameSocket>().subscribeTo<MailboxCleanedUp>(
		[this](const MailboxCleanedUp &reply) { hasDeletedAll = reply.ret == 0; }));
}

void MailUI::refresh()
{
	const auto &allMails = the<MailController>().getMailInfo();
	const int unreadCount = the<MailController>().getUnreadMailNum();
	const bool hasAttachments =
		std::any_of(allMails.begin(), allMails.end(), [](auto &mail) { return mail.unread_attachment_num > 0; });
	node<Label>("ttfCount").setText(fillPlaceholders("%d/%d", {unreadCount, allMails.size()}));
	node<MenuItem>("btnGetAll").setEnabled(hasAttachments);
	node<MenuItem>("btnDelAll").setEnabled(!allMails.empty());

	// The server keeps the mails whose attachments the player hasn't claimed.
	if(hasDeletedAll && hasAttachments)
		showFailMsg(text("mail.del_unread_att_fail"));
	hasDeletedAll = false;

	// While the chosen mail is still loading, keep the selection: the mail opens when it arrives.
	if(selectedMail == shownMail || !the<MailController>().findMail(selectedMail))
		selectedMail = {};
	hideMail();
	fillMailList();
}

// Refills the list and scrolls to the chosen mail, whose row may have changed. If no mail is chosen, the row is 0,
// which selects nothing.
void MailUI::fillMailList()
{
	std::vector<ObjId> ids;
	for(auto &mail : the<MailController>().getMailInfo())
		ids.push_back(mail.id);
	mails->set_data(std::move(ids));

	const int row = findRow(selectedMail);
	mails->set_page(getPageOfRow(row));
	mails->set_selected_item(row);
}

int MailUI::findRow(ObjId id) const
{
	const auto ids = mails->get_data();
	const auto it = std::find(ids.begin(), ids.end(), id);
	return it == ids.end() ? 0 : it - ids.begin() + 1;
}

void MailUI::renderMail(ListItem &cell, ObjId id)
{
	const DATA_EMAIL_ITEM *mail = the<MailController>().findMail(id);
	if(!mail)
		return;

	Layout &form = cell.load("ui/mail/mailItem");
	form.node<Label>("ttfTitle").setText(mail->title);
	form.node<Label>("ttfSender").setText(getSenderText(mail->sender_name));
	form.node<Label>("ttfDays").setText(text("mail.days", getDaysLeft(*mail)));
	form.node("imgUnread").setVisible(isUnread(*mail));
	form.node("imgRead").setVisible(!isUnread(*mail));
	form.node("imgAttachment").setVisible(mail->unread_attachment_num > 0);
}

void MailUI::selectMail(ObjId id)
{
	selectedMail = id;
	if(const OpenedMail *mail = the<MailController>().getMailByID(id))
		showMail(*mail);
	else
		the<MailController>().readOneMail(id);
}

void MailUI::updateMail(ObjId id)
{
	const OpenedMail *mail = the<MailController>().getMailByID(id);
	const bool isStillChosen = id == selectedMail || id == shownMail;
	if(mail && isStillChosen)
		showMail(*mail);
	mails->refresh_item(findRow(id));
}

void MailUI::showMail(const OpenedMail &mail)
{
	node("nodeGifts").setVisible(!mail.attachment.empty());
	const bool isOtherMail = mail.id != shownMail;
	shownMail = mail.id;
	if(isOtherMail) { // start at its top
		showMailText(mail.content);
		attachments->set_page(1);
	}

	node("nodeCur").setVisible(true);
	node("nodeAll").setVisible(false);
	node<Label>("ttfTitle").setText(mail.title);
	node<Label>("ttfSender").setText(getSenderText(mail.sender_name));
	attachments->set_data(RewardItems(mail.attachment));
	node<MenuItem>("btnGetCur").setEnabled(hasUntakenAttachments(mail));
	node<MenuItem>("btnDelCur").setEnabled(true);
	node("imgTaken").setVisible(areAttachmentsTaken(mail));
}

// Shows the scrollable text. If the mail has no attachments, the text also fills their space.
void MailUI::showMailText(const std::string &text)
{
	auto &view = node<ScrollView>("scrollContent");
	const Node &gifts = node("nodeGifts");
	const float giftsHeight = gifts.visible() ? gifts.size().height : 0;
	const Size fullSize = node("nodeText").size();
	view.setViewSize({fullSize.width, fullSize.height - giftsHeight});
	showTextFromTop(view, node<Label>("ttfContent"), text);
}

// Shows a hint instead of a mail.
void MailUI::hideMail()
{
	shownMail = {};
	node("nodeCur").setVisible(false);
	node("nodeAll").setVisible(true);
}

void MailUI::deleteShownMail()
{
	const OpenedMail *mail = the<MailController>().getMailByID(shownMail);
	if(!mail)
		return;
	if(hasUntakenAttachments(*mail))
		return showFailMsg(text("mail.del_unread_att_fail"));
	the<MailController>().delOneMail(shownMail);
}

// Opens the mail above the deleted mail, unless the player has already selected another mail.
void MailUI::removeOneMail(ObjId id)
{
	ignoreImpatientTap(*dialog()); // the next mail appears under the finger
	const int rowAbove = std::max(1, findRow(id) - 1);

	if(id == shownMail)
		hideMail();
	fillMailList();

	if(id != selectedMail)
		return;
	mails->set_page(getPageOfRow(rowAbove));
	mails->click_item(rowAbove);
}
