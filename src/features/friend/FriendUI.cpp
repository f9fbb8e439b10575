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
#include "ui/widgets/Palette.h"

namespace {
// VIP_FOR_ALL is the VIP level for sending or taking all gifts at once.
constexpr int ROWS = 5, CARDS = 4, VIP_FOR_ALL = 3;
constexpr double BLINK = 0.5; // seconds to fade out, and to fade in again

FriendController &controller()
{
	return the<FriendController>();
}

std::string getPresenceText(bool online, int days)
{
	return online ? text("friend.online") : days > 0 ? text("friend.not_online_days", days) : text("friend.not_online");
}

// Friends who have written come first, then those who are online, then the higher levels.
bool comesFirst(const FriendCard &a, const FriendCard &b)
{
	const auto rank = [](const FriendCard &it) {
		return std::make_tuple(controller().hasUnreadChat(it.player_id), it.online_flag == 1, it.lv);
	};
	return rank(a) > rank(b);
}
}

std::vector<int> FriendUI::onPullData()
{
	controller().requestFriendList();
	// Request this after the list of friends, because the reply is stored in their records.
	controller().requestSendPSFriendList();
	controller().requestPSInfoList();
	controller().requestNearBy();
	return replyCommandNumbers<SCMD11060, SCMD11063, SCMD11020, SCMD11080>();
}

void FriendUI::initUI()
{
	makeLists();
	initButtons();
	tabs = Tab({.items = nodes<MenuItem>({"btnFriendList", "btnFriendAccep", "btnGetPSList", "btnNearBy"}),
				.labels = nodes<Label>({"ttfFriendList", "ttfFriendAccep", "ttfGetPSList", "ttfNearBy"}),
				.views = nodes({"nodeFriend", "nodeAccep", "nodeGetPS", "nodeNearBy"}),
				.defaultTab = startsWith});
	keepSubscription(the<Event>().Register(ON_FRIEND_LIST_UPDATE, [this] { refreshFriend(); }));
	keepSubscription(the<Event>().Register(ON_GET_PS_LIST_UPDATE, [this] { refreshGetPS(); }));
	keepSubscription(the<Event>().Register(ON_PRIVATE_CHAT_NUM_CHANGE, [this] { showUnreadCount(); }));
}

void FriendUI::makeLists()
{
	constexpr auto DOWN = DIRECTION_VERTICAL;
	friends = &List<FriendCard>::createIn(node("nodeFriendList"), {.repeat_y = ROWS, .direction = DOWN});
	asking = &List<DATA_FRIEND_INFO>::createIn(node("nodeAccepList"), {.repeat_y = CARDS, .direction = DOWN});
	gifts = &List<StaminaGift>::createIn(node("nodePSList"), {.repeat_y = ROWS, .direction = DOWN});
	nearby = &List<DATA_NEARBY_PLAYER_INFO>::createIn(node("nodeNearByList"), {.repeat_y = ROWS, .direction = DOWN});
	friends->renderItemHandler = [this](ListItem &cell, const FriendCard &card) { renderFriend(cell, card); };
	friends->clickItemHandler = [this](const FriendCard &card, ListTap tap) { onFriendItemClick(card, tap.cell); };
	asking->renderItemHandler = [this](ListItem &cell, const DATA_FRIEND_INFO &card) { renderAccep(cell, card); };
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
	onButton("onGetPSAll", [taps = SecondTap()] {
		if(!taps.isSecondTap()) // a second tap would only show that no gifts are left
			controller().getPSAll();
	});
	onButton("onRefuseAll", [this] {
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
	if(FriendUI *screen = getBuiltInstance()) {
		ignoreTapAfterReply(*screen->dialog()); // a late tap would answer the next invitation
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
	auto all = controller().getAllFriend();
	std::stable_sort(all.begin(), all.end(), comesFirst);
	const int online = std::count_if(all.begin(), all.end(), [](auto &card) { return card.online_flag == 1; });
	node<Label>("ttfOnlineAllFriendsNum").setText(fillPlaceholders("%d / %d", {online, all.size()}));
	node<MenuItem>("btnSendPSAll")
		.setEnabled(controller().getCanSendPSNum() > 0 && the<RoleController>().get_vip() >= VIP_FOR_ALL);
	friends->set_data(std::move(all));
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
	const bool online = card.online_flag == 1, wrote = controller().hasUnreadChat(card.player_id);
	Layout &form = cell.load("ui/friend/friendItem",
							 {{"onPrivate", withClickSound([=, this, &cell] { openChat(card, cell); })},
							  {"onSendPStoOne", withClickSound([this, id = card.player_id] {
								   if(!given[id].isSecondTap())
									   controller().sendPStoOne(id);
							   })},
							  {"onCantSendTips", withClickSound([this, id = card.player_id, name = card.name] {
								   if(!given[id].isSecondTap())
									   showFailMsg(text("friend.cantSendPSto", name));
							   })}});
	PlayerCard shown = card;
	if(!card.bFriend)
		shown.name += text("friend.strangers_tip");
	showPlayer(form, shown, online);
	auto &state = form.node<Label>("ttfOnline");
	state.setText(getPresenceText(online, card.offline_days));
	state.setColor(online ? colorOnDarkBackground(Color::GREEN) : PLAYER_AWAY);
	form.node("btnSendPStoOne").setVisible(card.bCanSendPS);
	form.node("btnCantSendTips").setVisible(card.bFriend && !card.bCanSendPS); // strangers can't be given stamina
	form.node("btnToChat").setVisible(!wrote);
	Node &fresh = form.node("btnNewChat");
	fresh.setVisible(wrote);
	fresh.passOpacityToChildren(true);
	if(wrote)
		fresh.run(forever(sequence(fadeOut(BLINK), fadeIn(BLINK))));
}

void FriendUI::onFriendItemClick(const FriendCard &card, ListItem &cell)
{
	if(controller().hasUnreadChat(card.player_id))
		openChat(card, cell);
	else
		showFriendActions(card);
}

void FriendUI::openChat(const FriendCard &card, ListItem &cell)
{
	FriendPrivateChat::showDlg(card);
	controller().getOnePrivateChat(card.player_id);
	friends->refresh_item(cell.get_cell_id());
}

// ---------------------------------------------------------------- invitations, gifts, players nearby

void FriendUI::refreshAccep()
{
	std::vector<DATA_FRIEND_INFO> cards;
	for(auto &[id, card] : controller().getAccepters())
		cards.push_back(card);
	const bool any = !cards.empty();
	node("nodeAccepNum").setVisible(any);
	node("sprNoteAccep").setVisible(any);
	node("ttfTitle").setVisible(any);
	node("ttfNobodyAsks").setVisible(!any);
	node<MenuItem>("btnAcceptAll").setEnabled(any);
	node<Label>("ttfAccepNum").setText(std::to_string(cards.size()));
	asking->set_data(std::move(cards));
}

void FriendUI::renderAccep(ListItem &cell, const DATA_FRIEND_INFO &card)
{
	const auto answer = [this, id = card.player_id](bool accepts) {
		return withClickSound([=, this] {
			if(!answers.isSecondTap())
				controller().responseAddFriend(id, accepts);
		});
	};
	showPlayer(cell.load("ui/friend/friendAccepItem", {{"onAccep", answer(true)}, {"onRefuse", answer(false)}}), card);
}

void FriendUI::refreshGetPS()
{
	const int times = controller().getPSRemainTimes(), stamina = controller().getMaxAddPS();
	node<MenuItem>("btnGetPSAll").setEnabled(times > 0 && the<RoleController>().get_vip() >= VIP_FOR_ALL);
	node<Label>("ttfRemainTimes").setText(std::to_string(times));
	node("nodeCanGetPSNum").setVisible(stamina > 0);
	node<Label>("ttfCanGetPSNum").setText(std::to_string(stamina));
	node("sprNotePS").setVisible(stamina > 0);
	node("ttfNoGifts").setVisible(controller().getPSInfo().empty());
	gifts->set_data(controller().getPSInfo());
}

void FriendUI::renderGetPS(ListItem &cell, const StaminaGift &gift)
{
	Layout &form =
		cell.load("ui/friend/psItem", {{"onGetPS", withClickSound([id = gift.sender_id, time = gift.send_time] {
											controller().getPSOne(id, time);
										})}});
	const bool online = gift.online_flag == 1;
	form.node<Label>("ttfDays").setText(gift.days ? std::to_string(gift.days) + text("friend.ps_days_before")
												  : text("friend.ps_today"));
	form.node<Label>("ttfOnline").setText(getPresenceText(online, gift.offline_days));
	form.node<Label>("ttfName").setText(gift.name);
	form.node<Label>("ttfLv").setText(levelText(gift.lv));
	if(online)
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
	Layout &form = cell.load("ui/friend/nearbyItem",
							 {{"onAdd", withClickSound([name = card.name] { controller().requestAddFriend(name); })}});
	showPlayer(form, card);
	if(const std::string half = getRolePortraitFiles(card.career, card.gender).half; !half.empty())
		form.node<Sprite>("sprHalf").setFrame(half);
	form.node("nodePower").add(getArtNum("common_num_golden_", card.power));
}
