/*
 * Builds a veil over the whole stage with a centred panel of three buttons, whose handlers pass
 * the player on to the server or to `FriendController`. The veil owns the touch handling and the
 * panel is its child, so removing the veil closes both.
 */
#include "features/friend/FriendPopup.h"
#include "app/GameMgr.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/friend/FriendController.h"
#include "net/messages/pt_13.h"
#include "ui/AlertManager.h"
#include "ui/widgets/Button.h"

namespace {
constexpr Size PANEL{280, 300};
constexpr int VEIL = 158;

// One button serves both cases: a stranger is invited at once by name, while a friend is deleted
// by id after a confirmation.
void addOrDelete(const PlayerCard &player)
{
	if(!player.bFriend)
		return the<FriendController>().requestAddFriend(player.name);
	showAlert(AlertOKCancel{.content = text("chat.del_friend_confirm"), .okCallback = [id = player.player_id] {
								the<FriendController>().requestDeleteFriend(id);
							}});
}
}

void FriendPopup::show(const PlayerCard &player)
{
	const Size screen = the<Theatre>().visibleSize();
	const auto form = Layout::load("ui/friend/friendItemClick", {}, PANEL);
	auto &root = the<Theatre>().stage()->make<Fill>(screen, the<LayoutStyles>().color("veil"), VEIL);
	root.setDepth(LayerOrder::eULTips);
	auto &panel = root.make<Node>();
	panel.setSize(PANEL);
	panel.setAnchor({0.5f, 0.5f});
	panel.setPosition(screen.width / 2, screen.height / 2);
	panel.setScale(the<GameMgr>().getScaleFactor());
	panel.add(form->root());
	// Returning true claims the touch, which is needed to receive its end; the popup closes when
	// the finger is lifted.
	root.listen({.began = [](const Touch &) { return true; }, .ended = [&root](const Touch &) { root.remove(); }});

	form->node<Label>("ttfAddOrDel").setText(text(player.bFriend ? "friend.pop_del_friend" : "friend.pop_add_friend"));
	// The handlers keep copies of the player, because they run after `show` has returned and its
	// reference may be gone.
	const std::pair<const char *, std::function<void()>> buttons[] = {
		{"btnShow", [player] { the<GameSocket>().send(CCMD13001{player.player_id}); }},
		{"btnDelete", [player] { addOrDelete(player); }},
		{"btnFight", [player] { the<FriendController>().requestQiecuo(player.player_id); }}};
	for(auto &[name, call] : buttons) {
		auto &button = form->node<Sprite>(name);
		Button::init(button, "commonnew_lvsexiaoanniu_Normal.png", "commonnew_lvsexiaoanniu_Selected.png");
		Button::addClickHandler(button, [call = call] {
			the<SoundManager>().playButtonClickEffect();
			call();
		});
	}
}
