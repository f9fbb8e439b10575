/*
 * Shows recommended players with a tick on each row and sends friend requests to the ticked ones.
 * The `is_invited` flags in the list's data are the only record of the choice: taps and
 * setAllSelected change them and redraw, and onAddFriends reads them.
 */
#include "features/friend/RecommendFriendsUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Sprite.h"
#include "features/friend/FriendController.h"
#include "features/friend/PlayerRow.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"

namespace {
const char *getTickPicture(bool isSelected)
{
	return isSelected ? "commonnew_duoxuananniu_Selected.png" : "commonnew_duoxuananniu_Normal.png";
}
}

void RecommendFriendsUI::initUI()
{
	constexpr int ROWS = 6;
	constexpr float EXTRA_HEIGHT = 20;
	players = &List<Recommended>::createIn(
		node("nodeListBG"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .extra_height = EXTRA_HEIGHT});
	// The tick also serves as showPlayer's `isActive`, so players who aren't selected appear in
	// dark colours.
	players->renderItemHandler = [](ListItem &cell, const Recommended &player) {
		Layout &form = cell.load("ui/recommend_friends_item");
		showPlayer(form, player, player.is_invited);
		form.node<Sprite>("sprTick").setFrame(getTickPicture(player.is_invited));
		for(const char *light : {"nodeCord", "sprLit"})
			form.node(light).setVisible(player.is_invited);
	};
	players->clickItemHandler = [this](const Recommended &, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		const int position = tap.cell.get_cell_id();
		// Cell ids start at 1 but the data at 0, so cell 3 is entry 2. The handler's own argument
		// is const, hence the way through get_data.
		Recommended &player = players->get_data()[position - 1];
		player.is_invited = !player.is_invited;
		players->refresh_item(position);
	};

	std::vector<Recommended> recommendedPlayers;
	for(auto &player : the<FriendController>().getRecommendInfo())
		recommendedPlayers.push_back({player});
	players->set_data(std::move(recommendedPlayers));
	// Must follow set_data, since it walks through the list's entries.
	setAllSelected(true);

	onButton("menuItemSelectAll", [this] { setAllSelected(!areAllSelected); });
	onButton("onAddFriends", [this] { onAddFriends(); });
	the<Event>().Trigger(ON_RECOMMEND_FRIENDS, 0);
}

void RecommendFriendsUI::setAllSelected(bool isSelected)
{
	// Remembers the last use of this function; taps on single rows don't change it.
	areAllSelected = isSelected;
	node<Sprite>("sprSelectAll").setFrame(getTickPicture(isSelected));
	for(auto &player : players->get_data())
		player.is_invited = isSelected;
	players->refresh();
}

void RecommendFriendsUI::onAddFriends()
{
	std::vector<std::string> names;
	for(auto &player : players->get_data())
		if(player.is_invited)
			names.push_back(player.name);
	// With nobody selected, the dialog stays open for another try.
	if(names.empty())
		return showFailMsg(text("friend.remind_select_invitees"));
	the<FriendController>().requestAddFriendList(names);
	hideDlg();
}
