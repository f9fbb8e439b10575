/*
 * Collects a title and a text for the guild's mail and sends them. When editing ends, the typed
 * text moves from the box to `content` and is shown in the label, while the title is read from its
 * box on sending.
 */
#include "features/guild/UnionMailUI.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/guild/GuildController.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Palette.h"

void UnionMailUI::initUI()
{
	// This hint is only in the label. `content` stays empty, so the hint can't be sent as the
	// text.
	node<Label>("ttfContent").setText(text("union.input_tip2"));
	node<Label>("ttfContent").setColor(colorOnLightBackground(Color::GRAY));
	node<EditBox>("edtContent").onEvent = [this](EditBox::Event event) {
		if(event == EditBox::Event::ended)
			updateContent();
	};
	onButton("onSend", [this] { sendMail(); });
}

// Replaces the mail's text with what was typed. An empty line changes nothing.
void UnionMailUI::updateContent()
{
	auto &box = node<EditBox>("edtContent");
	if(box.text().empty())
		return;
	// Must be stored before the box is cleared.
	content = box.text();
	box.setText("");
	node<Label>("ttfContent").setText(content);
	node<Label>("ttfContent").setColor(colorOnLightBackground(Color::WHITE));
}

void UnionMailUI::sendMail()
{
	const std::string &title = node<EditBox>("edtTitle").text();
	if(title.empty() || content.empty())
		return showFailMsg(text("union.mail_empty_tip"));
	the<GuildController>().send_union_mail(title, content);
	closeDlg();
}
