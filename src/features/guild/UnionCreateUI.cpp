/*
 * Checks the entered name step by step and only asks for the guild's creation if all checks pass.
 */
#include "features/guild/UnionCreateUI.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/EditBox.h"
#include "features/chat/BlockWordController.h"
#include "features/guild/GuildController.h"
#include "ui/FloatingMsg.h"

void UnionCreateUI::initUI()
{
	onButton("onCreate", [this] { createGuild(); });
	onButton("onCancel", [] { closeDlg(); });
}

void UnionCreateUI::createGuild()
{
	constexpr size_t MAX_BYTES = 18; // six Chinese characters
	// Trimmed first, so a name of mere spaces counts as empty.
	const std::string name = trim(node<EditBox>("edtName").text());
	if(name.empty())
		return showFailMsg(text("guild.create_err_name_empty"));
	// Counts bytes, not characters: 18 Latin letters also fit.
	if(name.size() > MAX_BYTES)
		return showFailMsg(text("create_role.role_name_too_long"));
	if(!the<BlockWordController>().check_name(name))
		return showFailMsg(text("guild.create_err_invalid_name"));
	the<GuildController>().create_guild(name);
}
