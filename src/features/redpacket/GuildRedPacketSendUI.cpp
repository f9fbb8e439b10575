/*
 * Reads the gold and the number of shares from two edit boxes and passes them to
 * RedPacketController, whose handler closes the screen once the server accepts. refresh shows what
 * the player has to send with: free packets, packets in his bag and gold. It runs again when a
 * packet list arrives or an attribute of the role changes.
 */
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
	constexpr double MAX_NUMBER = std::numeric_limits<int>::max();
	const std::string &typedText = box.text();
	const char *textEnd = typedText.data() + typedText.size();
	double number = 0;
	const auto [parsedEnd, error] = std::from_chars(typedText.data(), textEnd, number);

	// from_chars stops at the first character it can't use, so "12abc" parses as 12 and only the
	// end check rejects it. Empty text yields an error.
	const bool isNumber = error == std::errc() && parsedEnd == textEnd;
	const bool fitsIntoMessage = std::abs(number) <= MAX_NUMBER; // false for "nan"
	// The range has to be checked before the conversion, as converting a double that doesn't fit
	// into int is undefined.
	if(!isNumber || !fitsIntoMessage)
		return {};
	// Cuts towards zero: "99.9" becomes 99.
	return int(number);
}
}

void GuildRedPacketSendUI::initUI()
{
	// Set here and not in refresh, which would overwrite what the player has typed.
	node<EditBox>("editBoxNum").setText("10");
	node<EditBox>("editBoxMoney").setText("100");
	onButton("menuItemSendRedPacket", [this] { sendPacket(); });
	onButton("menuItemShowInfo", [] { GuildRedPacketAboutUI::showDlg(); });
	refreshOnReplies<RedPacketList>(); // the remaining packets change at midnight
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
}

void GuildRedPacketSendUI::refresh()
{
	const auto &packets = the<RedPacketController>();
	const int packetsInBag = the<PackController>().get_good_num_by_base_good_id(RedPacketController::GOOD_ID);
	node<Label>("ttfTimesInfo")
		.setText(fillPlaceholders("%d/%d", {packets.remainTimes(), packets.getFreePacketsPerDay()}));
	node<Label>("ttfRedPacketNum").setText(std::to_string(packetsInBag));
	node<Label>("ttfGuildMemberNum").setText(std::to_string(packets.get_guild_member_num()));
	node<Label>("ttfGold").setText(format_currency_num(the<RoleController>().get_gold()));
}

void GuildRedPacketSendUI::sendPacket()
{
	const auto shareCount = parseNumber(node<EditBox>("editBoxNum"));
	const auto money = parseNumber(node<EditBox>("editBoxMoney"));
	// Tests whether there is a number at all. A typed 0 passes.
	if(!shareCount || !money)
		return showFailMsg(text("redpacket.invalid_input"));
	// The gold goes first. Both are int, so the compiler wouldn't notice a swap.
	the<RedPacketController>().send_red_packet(*money, *shareCount);
}
