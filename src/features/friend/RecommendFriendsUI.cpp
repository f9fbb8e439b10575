#include "features/friend/RecommendFriendsUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Sprite.h"
#include "features/friend/FriendController.h"
#include "features/friend/PlayerRow.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"

namespace {
constexpr int SUGGESTED = 6;
constexpr float EXTRA = 20;

const char *getTickPicture(bool on)
{
	return on ? "commonnew_duoxuananniu_Selected.png" : "commonnew_duoxuananniu_Normal.png";
}
}

void RecommendFriendsUI::initUI()
{
	players = &List<Recommended>::createIn(
		node("nodeListBG"), {.repeat_y = SUGGESTED, .direction = DIRECTION_VERTICAL, .extra_height = EXTRA});
	players->renderItemHandler = [](ListItem &cell, const Recommended &player) {
		Layout &form = cell.load("ui/recommend_friends_item");
		showPlayer(form, player, player.is_invited);
		form.node<Sprite>("sprTick").setFrame(getTickPicture(player.is_invited));
		for(const char *light : {"nodeCord", "sprLit"})
			form.node(light).setVisible(player.is_invited);
	};
	players->clickItemHandler = [this](const Recommended &, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		const int row = tap.cell.get_cell_id();
		bool &invited = players->get_data()[row - 1].is_invited;
		invited = !invited;
		players->refresh_item(row);
	};
	std::vector<Recommended> shown;
	for(auto &player : the<FriendController>().getRecommendInfo())
		shown.push_back({player});
	players->set_data(std::move(shown));
	setAllSelected(true);
	onButton("menuItemSelectAll", [this] { setAllSelected(!all); });
	onButton("onAddFriends", [this] { onAddFriends(); });
	the<Event>().Trigger(ON_RECOMMEND_FRIENDS, 0);
}

void RecommendFriendsUI::setAllSelected(bool isSelected)
{
	all = isSelected;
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
	if(names.empty())
		return showFailMsg(text("friend.remind_select_invitees"));
	the<FriendController>().requestAddFriendList(names);
	hideDlg();
}
