#include "features/redpacket/GuildRedPacketSendUI.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/pack/PackController.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "net/messages/pt_13.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include <charconv>
#include <cmath>
#include <limits>

namespace {
// Returns the typed number without its fraction. Returns nothing if the text isn't a number, or if the number is too
// large for the message.
std::optional<int> parseNumber(const EditBox &box)
{
	constexpr double LARGEST = std::numeric_limits<int>::max();
	const std::string &typed = box.text();
	double number = 0;
	const auto [end, fault] = std::from_chars(typed.data(), typed.data() + typed.size(), number);
	const bool fits = std::abs(number) <= LARGEST; // false for "nan"
	return fault == std::errc() && end == typed.data() + typed.size() && fits ? std::optional<int>(number)
																			   : std::nullopt;
}
}

void GuildRedPacketSendUI::initUI()
{
	node<EditBox>("editBoxNum").setText("10");
	node<EditBox>("editBoxMoney").setText("100");
	onButton("menuItemSendRedPacket", [this] { sendPacket(); });
	onButton("menuItemShowInfo", [] { GuildRedPacketAboutUI::showDlg(); });
	refreshOnReplies<SCMD13510>(); // the remaining packets change at midnight
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
}

void GuildRedPacketSendUI::refresh()
{
	const auto &packets = the<RedPacketController>();
	const auto write = [this](const char *label, const std::string &words) { node<Label>(label).setText(words); };
	write("ttfTimesInfo", fillPlaceholders("%d/%d", {packets.remainTimes(), packets.getFreePacketsPerDay()}));
	write("ttfRedPacketNum",
		  std::to_string(the<PackController>().get_good_num_by_base_good_id(RedPacketController::GOOD_ID)));
	write("ttfGuildMemberNum", std::to_string(packets.get_guild_member_num()));
	write("ttfGold", format_currency_num(the<RoleController>().get_gold()));
}

void GuildRedPacketSendUI::sendPacket()
{
	const auto num = parseNumber(node<EditBox>("editBoxNum")), money = parseNumber(node<EditBox>("editBoxMoney"));
	if(!num || !money)
		return showFailMsg(text("redpacket.invalid_input"));
	the<RedPacketController>().send_red_packet(*money, *num);
}
