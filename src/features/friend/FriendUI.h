#pragma once
#include "features/friend/FriendController.h"
#include "ui/Screen.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

// The player's friends, invitations, gifts of stamina, and the players nearby.
class FriendUI : public Screen<FriendUI> {
public:
	static constexpr const char *NAME = "FriendUI";
	enum TabNumber { TAB_FRIEND_LIST = 1, TAB_FRIEND_ACCEP, TAB_GET_PS_LIST, TAB_NEARBY };
	static void onConfirmAccep(); // an invitation was accepted or refused
	static void onAutoRejectChanged(); // the server has answered the change of auto-reject

	explicit FriendUI(const ScreenArg &arg = {}) : firstTab(arg.number.value_or(TAB_FRIEND_LIST)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void makeLists();
	void initButtons();
	void refreshFriend();
	void refreshAccep();
	void refreshGetPS();
	void refreshNearBy();
	void showUnreadCount();
	void showAutoReject(bool enabled);
	void renderFriend(ListItem &cell, const FriendCard &card);
	void renderAccep(ListItem &cell, const DATA_FRIEND_INFO &card);
	void renderGetPS(ListItem &cell, const StaminaGift &gift);
	void renderNearBy(ListItem &cell, const DATA_NEARBY_PLAYER_INFO &card);
	void onFriendItemClick(const FriendCard &card, ListItem &cell);
	void openChat(const FriendCard &card, ListItem &cell);

	const int firstTab;
	Tab tabs;
	List<FriendCard> *friends = nullptr;
	List<DATA_FRIEND_INFO> *invitations = nullptr;
	List<StaminaGift> *gifts = nullptr;
	List<DATA_NEARBY_PLAYER_INFO> *nearby = nullptr;
	bool isAutoRejectShown = false; // the state of the auto-reject box, also before the server has answered
	DoubleTapFilter answerTaps; // a second tap would answer the next invitation
	std::map<ObjId, DoubleTapFilter> giftTaps; // by friend; a second tap would only show that nothing can be given
};
