/*
 * Checks the name that the player typed and sends it with the card's id through PackController.
 * The dialog stays open after sending: PackController closes it once the server reports success.
 */
#include "features/pack/ChangeNameUI.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/EditBox.h"
#include "features/chat/BlockWordController.h"
#include "features/pack/PackController.h"
#include "ui/FloatingMsg.h"

void ChangeNameUI::initUI()
{
	onButton("onChangeName", [this] { onChangeName(); });
}

void ChangeNameUI::refresh()
{
	if(card.goods_id == CHANGE_GUILD_NAME_BASE_GOODS_ID)
		node<Label>("ttfTitle").setText(text("change_name.change_guild_name_card"));
}

void ChangeNameUI::onChangeName()
{
	// Trimmed before the checks, so a name of spaces counts as empty and outer spaces don't use up
	// the byte limit.
	const std::string name = trim(node<EditBox>("edtBg").text());
	if(name.empty())
		return showFailMsg(text("change_name.name_empty"));
	if(name.size() > MAX_NAME_BYTES)
		return showFailMsg(text("change_name.name_too_long"));
	if(!the<BlockWordController>().check_name(name))
		return showFailMsg(text("change_name.invalid_name"));
	if(card.goods_id == CHANGE_PLAYER_NAME_BASE_GOODS_ID)
		the<PackController>().change_player_name(card.id, name);
	else
		the<PackController>().change_guild_name(card.id, name);
}
