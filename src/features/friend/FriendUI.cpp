/*
 * Shows four tabs fed by `FriendController`: friends, invitations, gifts and players nearby.
 * `onPullData` requests the data, `initUI` builds the lists and handlers, and the refresh methods
 * copy the controller's state into the lists, which draw their rows through the render methods.
 * Taps go back to the controller as requests; its events and the two static methods then bring the
 * results to the screen. Filters for double taps guard buttons whose meaning can change under the
 * finger.
 */
#include "features/friend/FriendUI.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/friend/FriendAddUI.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/friend/PlayerRow.h"
#include "features/friend/PlayerTips.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {

FriendController &controller()
{
	return the<FriendController>();
}

// Only VIP players can send or take all gifts at once.
bool canHandleAllGifts()
{
	// The level itself is enough: 3 passes, 2 doesn't.
	constexpr int REQUIRED_VIP_LEVEL = 3;
	return the<RoleController>().get_vip() >= REQUIRED_VIP_LEVEL;
}

std::string getPresenceText(bool isOnline, int offlineDays)
{
	if(isOnline)
		return text("friend.online");
	// With 0 days the plain offline text is used, so a player who left today isn't shown as away
	// for "0 days".
	if(offlineDays > 0)
		return text("friend.not_online_days", offlineDays);
	return text("friend.not_online");
}

// Friends who have written come first, then those who are online, then the higher levels.
bool comesFirst(const FriendCard &a, const FriendCard &b)
{
	// The tuple is compared from left to right, so a later field matters only when the earlier
	// ones are equal. An offline level 5 friend with an unread chat precedes an online level 90
	// friend without one.
	const auto getSortKey = [](const FriendCard &card) {
		return std::make_tuple(controller().hasUnreadChat(card.player_id), card.online_flag == 1, card.lv);
	};
	// Greater comes first, as true and high levels belong at the top. Equal keys give false, which
	// sorting requires.
	return getSortKey(a) > getSortKey(b);
}
}

std::vector<int> FriendUI::onPullData()
{
	controller().requestFriendList();
	// Request this after the list of friends, because the reply is stored in their records.
	controller().requestSendPSFriendList();
	// This too needs the friends first: `onGiftList` drops gifts from senders it can't find among
	// them.
	controller().requestPSInfoList();
	controller().requestNearBy();
	return replyCommandNumbers<StaminaGiftReceivers, StaminaGiftList, FriendList, NearbyPlayers>();
}

void FriendUI::initUI()
{
	// The lists must exist before the event handlers below are registered, because those fill them
	// through plain pointers.
	makeLists();
	initButtons();
	// Items, labels and views must keep the same order as `TabNumber`, which starts at 1: a
	// `firstTab` of 2 opens the invitations.
	tabs = Tab({.items = nodes<MenuItem>({"btnFriendList", "btnFriendAccep", "btnGetPSList", "btnNearBy"}),
				.labels = nodes<Label>({"ttfFriendList", "ttfFriendAccep", "ttfGetPSList", "ttfNearBy"}),
				.views = nodes({"nodeFriend", "nodeAccep", "nodeGetPS", "nodeNearBy"}),
				.defaultTab = firstTab});

	keepSubscription(the<Event>().Register(ON_FRIEND_LIST_UPDATE, [this] { refreshFriend(); }));
	keepSubscription(the<Event>().Register(ON_GET_PS_LIST_UPDATE, [this] { refreshGetPS(); }));
	// Updates the counter alone; the rows aren't sorted or drawn again for this event.
	keepSubscription(the<Event>().Register(ON_PRIVATE_CHAT_NUM_CHANGE, [this] { showUnreadCount(); }));
}

void FriendUI::makeLists()
{
	constexpr int ROWS = 5, INVITATION_ROWS = 4;
	constexpr auto DOWN = DIRECTION_VERTICAL;
	friends = &List<FriendCard>::createIn(node("nodeFriendList"), {.repeat_y = ROWS, .direction = DOWN});
	invitations =
		&List<DATA_FRIEND_INFO>::createIn(node("nodeAccepList"), {.repeat_y = INVITATION_ROWS, .direction = DOWN});
	gifts = &List<StaminaGift>::createIn(node("nodePSList"), {.repeat_y = ROWS, .direction = DOWN});
	nearby = &List<DATA_NEARBY_PLAYER_INFO>::createIn(node("nodeNearByList"), {.repeat_y = ROWS, .direction = DOWN});

	friends->renderItemHandler = [this](ListItem &cell, const FriendCard &card) { renderFriend(cell, card); };
	friends->clickItemHandler = [this](const FriendCard &card, ListTap tap) { onFriendItemClick(card, tap.cell); };
	invitations->renderItemHandler = [this](ListItem &cell, const DATA_FRIEND_INFO &card) { renderAccep(cell, card); };
	gifts->renderItemHandler = [this](ListItem &cell, const StaminaGift &gift) { renderGetPS(cell, gift); };
	nearby->renderItemHandler = [this](ListItem &cell, const DATA_NEARBY_PLAYER_INFO &card) {
		renderNearBy(cell, card);
	};
}

void FriendUI::initButtons()
{
	onButton("onAddFriend", [] { FriendAddUI::showDlg(); });
	onButton("onAcceptAll", [] { controller().acceptAll(); });
	onButton("onSendPSAll", [] { controller().sendPSAll(); });
	onButton("onGetPSAll", [taps = DoubleTapFilter()] {
		if(taps.acceptTap()) // a second tap would only show that no gifts are left
			controller().getPSAll();
	});
	onButton("onRefuseAll", [this] {
		// The box changes at once and the request carries its new state. `onAutoRejectChanged`
		// later sets it to what the controller holds, so after a refusal it goes back.
		showAutoReject(!isAutoRejectShown);
		controller().autoReject(isAutoRejectShown);
	});
	showAutoReject(controller().getAutoReject());
}

void FriendUI::refresh()
{
	refreshFriend();
	refreshAccep();
	refreshGetPS();
	refreshNearBy();
}

void FriendUI::onConfirmAccep()
{
	// The answer may arrive when the screen is closed, and then there is nothing to redraw.
	if(FriendUI *screen = getBuiltInstance()) {
		ignoreImpatientTap(*screen->dialog()); // a late tap would answer the next invitation
		screen->refreshAccep();
	}
}

void FriendUI::onAutoRejectChanged()
{
	if(FriendUI *screen = getBuiltInstance())
		screen->showAutoReject(controller().getAutoReject());
}

void FriendUI::showAutoReject(bool enabled)
{
	isAutoRejectShown = enabled;
	node<Sprite>("sprRefuseState")
		.setFrame(isAutoRejectShown ? "common_duoxuananniu_Selected.png" : "common_duoxuananniu_Normal.png");
}

// ---------------------------------------------------------------- friends

void FriendUI::refreshFriend()
{
	auto cards = controller().getAllFriend();
	// A stable sort keeps friends with equal keys in the controller's order, so their rows don't
	// swap places between refreshes.
	std::stable_sort(cards.begin(), cards.end(), comesFirst);

	const int onlineFriends =
		std::count_if(cards.begin(), cards.end(), [](auto &card) { return card.online_flag == 1; });
	node<Label>("ttfOnlineAllFriendsNum").setText(fillPlaceholders("%d / %d", {onlineFriends, cards.size()}));
	node("ttfSendAllNeedsVip").setVisible(!canHandleAllGifts());
	// Needs both a friend who can be given stamina and the VIP level. The label above explains the
	// second condition alone.
	node<MenuItem>("btnSendPSAll").setEnabled(controller().getCanSendPSNum() > 0 && canHandleAllGifts());
	// The cards are moved away here, so anything computed from them has to come before.
	friends->set_data(std::move(cards));
	showUnreadCount();
}

void FriendUI::showUnreadCount()
{
	const int unread = controller().getUnreadPrivateNums();
	node("nodePrivateChatNum").setVisible(unread > 0);
	node<Label>("ttfPrivateChatNum").setText(std::to_string(unread));
}

void FriendUI::renderFriend(ListItem &cell, const FriendCard &card)
{
	// Both gift buttons of a friend share one filter. After a successful gift, the explaining
	// button replaces the sending one, and a late second tap would otherwise land on it and show
	// an error.
	const auto sendGift = [this, id = card.player_id] {
		if(giftTaps[id].acceptTap())
			controller().sendPStoOne(id);
	};
	const auto explainNoGift = [this, id = card.player_id, name = card.name] {
		if(giftTaps[id].acceptTap())
			showFailMsg(text("friend.cantSendPSto", name));
	};
	// The handlers hold copies of the card, as the list's data can be replaced while the row is
	// visible. The cell is held by reference, because `openChat` needs its current id.
	Layout &form =
		cell.load("ui/friend/friendItem", {{"onPrivate", withClickSound([=, this, &cell] { openChat(card, cell); })},
										   {"onSendPStoOne", withClickSound(sendGift)},
										   {"onCantSendTips", withClickSound(explainNoGift)}});

	const bool isOnline = card.online_flag == 1;
	// The suffix for strangers goes into a copy. `openChat` receives the unchanged card, whose
	// name the chat window uses to send an invitation.
	PlayerCard shownCard = card;
	if(!card.bFriend)
		shownCard.name += text("friend.strangers_tip");
	showPlayer(form, shownCard, isOnline);
	auto &presence = form.node<Label>("ttfOnline");
	presence.setText(getPresenceText(isOnline, card.offline_days));
	presence.setColor(isOnline ? colorOnDarkBackground(Color::GREEN) : PLAYER_AWAY);

	// A friend has one of the two buttons, depending on the flag; a stranger without the flag has
	// neither.
	form.node("btnSendPStoOne").setVisible(card.bCanSendPS);
	form.node("btnCantSendTips").setVisible(card.bFriend && !card.bCanSendPS); // strangers can't be given stamina

	// The button for unread messages blinks.
	constexpr double FADE_SECONDS = 0.5;
	const bool hasUnreadChat = controller().hasUnreadChat(card.player_id);
	form.node("btnToChat").setVisible(!hasUnreadChat);
	Node &newChatButton = form.node("btnNewChat");
	newChatButton.setVisible(hasUnreadChat);
	// Lets the contents of the button fade together with it.
	newChatButton.passOpacityToChildren(true);
	// One cycle takes a second: half to fade out, half to fade in.
	if(hasUnreadChat)
		newChatButton.run(forever(sequence(fadeOut(FADE_SECONDS), fadeIn(FADE_SECONDS))));
}

void FriendUI::onFriendItemClick(const FriendCard &card, ListItem &cell)
{
	// A tap on the row leads to the unread messages first; the other actions are offered once the
	// chat has been read.
	if(controller().hasUnreadChat(card.player_id))
		openChat(card, cell);
	else
		showFriendActions(card);
}

void FriendUI::openChat(const FriendCard &card, ListItem &cell)
{
	FriendPrivateChat::showDlg(card);
	// Must come before the row is refreshed, because `renderFriend` asks again whether the chat is
	// unread. Refreshing this row alone stops the blinking and leaves the order of the list as it
	// is.
	controller().getOnePrivateChat(card.player_id);
	friends->refresh_item(cell.get_cell_id());
}

// ---------------------------------------------------------------- invitations, gifts, players nearby

void FriendUI::refreshAccep()
{
	// The map is copied into a vector for the list, so the invitations appear in the order of
	// player ids, not of arrival.
	std::vector<DATA_FRIEND_INFO> cards;
	for(auto &[id, card] : controller().getAccepters())
		cards.push_back(card);

	const bool hasInvitations = !cards.empty();
	node("nodeAccepNum").setVisible(hasInvitations);
	node("sprNoteAccep").setVisible(hasInvitations);
	node("ttfTitle").setVisible(hasInvitations);
	node("ttfNobodyAsks").setVisible(!hasInvitations);
	node<MenuItem>("btnAcceptAll").setEnabled(hasInvitations);
	node<Label>("ttfAccepNum").setText(std::to_string(cards.size()));
	invitations->set_data(std::move(cards));
}

void FriendUI::renderAccep(ListItem &cell, const DATA_FRIEND_INFO &card)
{
	// Makes the handler for either button. All rows share `answerTaps`, because after an answer
	// the next invitation moves up to the same place.
	const auto answer = [this, id = card.player_id](bool accepts) {
		return withClickSound([=, this] {
			if(answerTaps.acceptTap())
				controller().responseAddFriend(id, accepts);
		});
	};
	showPlayer(cell.load("ui/friend/friendAccepItem", {{"onAccep", answer(true)}, {"onRefuse", answer(false)}}), card);
}

void FriendUI::refreshGetPS()
{
	const int timesLeft = controller().getPSRemainTimes();
	node("ttfGetAllNeedsVip").setVisible(!canHandleAllGifts());
	// Depends on the remaining times, not on the number of gifts shown; without gifts the label
	// below says so.
	node<MenuItem>("btnGetPSAll").setEnabled(timesLeft > 0 && canHandleAllGifts());
	node<Label>("ttfRemainTimes").setText(std::to_string(timesLeft));

	const int stamina = controller().getMaxAddPS();
	node("nodeCanGetPSNum").setVisible(stamina > 0);
	node<Label>("ttfCanGetPSNum").setText(std::to_string(stamina));
	node("sprNotePS").setVisible(stamina > 0);

	node("ttfNoGifts").setVisible(controller().getPSInfo().empty());
	gifts->set_data(controller().getPSInfo());
}

void FriendUI::renderGetPS(ListItem &cell, const StaminaGift &gift)
{
	// Sender and time tell the controller which gift is meant. No filter is needed here, since
	// `getPSOne` doesn't send a repeated request again.
	const auto takeGift = [id = gift.sender_id, time = gift.send_time] { controller().getPSOne(id, time); };
	Layout &form = cell.load("ui/friend/psItem", {{"onGetPS", withClickSound(takeGift)}});

	const bool isOnline = gift.online_flag == 1;
	const bool isFromToday = gift.days == 0;
	// A gift with `days` 0 is from today; with 2, the number 2 is put before the text for days
	// ago.
	form.node<Label>("ttfDays").setText(isFromToday ? text("friend.ps_today")
													: std::to_string(gift.days) + text("friend.ps_days_before"));
	form.node<Label>("ttfOnline").setText(getPresenceText(isOnline, gift.offline_days));
	form.node<Label>("ttfName").setText(gift.name);
	form.node<Label>("ttfLv").setText(levelText(gift.lv));

	// For an online sender just the presence is coloured, while an offline sender has the texts of
	// the whole row dimmed.
	if(isOnline)
		form.node("ttfOnline").setColor(colorOnLightBackground(Color::GREEN));
	else
		for(const char *name : {"ttfDays", "ttfOnline", "ttfName", "ttfLv"})
			form.node(name).setColor(PLAYER_AWAY);
}

void FriendUI::refreshNearBy()
{
	node("ttfNobodyNear").setVisible(controller().getNearByList().empty());
	nearby->set_data(controller().getNearByList());
}

void FriendUI::renderNearBy(ListItem &cell, const DATA_NEARBY_PLAYER_INFO &card)
{
	// The name is copied for the handler, because invitations are sent by name and not by id.
	Layout &form = cell.load("ui/friend/nearbyItem",
							 {{"onAdd", withClickSound([name = card.name] { controller().requestAddFriend(name); })}});
	showPlayer(form, card);
	const std::string halfPortrait = getRolePortraitFiles(card.career, card.gender).half;
	// Without a portrait for this career and gender, the sprite keeps the frame from the layout.
	if(!halfPortrait.empty())
		form.node<Sprite>("sprHalf").setFrame(halfPortrait);
	form.node("nodePower").add(getArtNum("common_num_golden_", card.power));
}
