/*
 * Reads a name from the edit box and passes it to FriendController as an invitation. An empty name
 * only shows a message.
 */
#include "features/friend/FriendAddUI.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/friend/FriendController.h"
#include "ui/FloatingMsg.h"

void FriendAddUI::initUI()
{
	onButton("onConfirm", [this] {
		const std::string &name = node<EditBox>("edtName").text();
		if(name.empty())
			showFailMsg(text("chat.empty_name"));
		else
			the<FriendController>().requestAddFriend(name);
	});
	onButton("onCancel", [this] { hideDlg(); });
}
