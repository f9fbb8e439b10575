/*
 * Keeps the player's titles, the worn one and the number of new ones as the server reports them,
 * and passes changes on to the hero, the title screen and the notices. `start` has to run first,
 * because it registers the handlers. `requestTitleInfo` and `wearTitle` only send; the state
 * changes when the reply arrives.
 */
#include "features/title/TitleController.h"
#include "features/title/TitleUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

namespace {
// Returns a pointer into the list, or null. It is valid only until the next `TitleList` replaces
// the list. As a template it serves both the const and the mutable list.
template <class List> auto findById(List &titles, int id) -> decltype(&titles[0])
{
	const auto it = std::find_if(titles.begin(), titles.end(), [&](auto &title) { return title.id == id; });
	return it == titles.end() ? nullptr : &*it;
}
}

void TitleController::start()
{
	the<Screens>().registerScreen<TitleUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Title, {.anythingToDo = [this] { return newTitles > 0; }});
	looks.start(&DATA_SCENE_USER::title_id, [](Role &role, int title) { role.updateTitle(title); });

	auto &socket = the<GameSocket>();

	socket.on<TitleList>([this](const TitleList &reply) {
		wornTitle = reply.cur_title_id;
		titles = reply.titles;
		if(MainRole *hero = the<Game>().getMainRole())
			hero->updateTitle(wornTitle);
	});

	socket.on<TitleChosen>([this](const TitleChosen &reply) { onTitleWorn(reply); });

	socket.on<PlayerTitleChanged>(
		[this](const PlayerTitleChanged &message) { looks.applyAtOnce(message.player_id, message.cur_title_id); });

	socket.on<NewTitleCount>([this](const NewTitleCount &message) {
		// Compared before the old count is overwritten. The event comes last, so that listeners
		// who ask for the count get the new one.
		const bool hasChanged = newTitles != message.new_title_num;
		newTitles = message.new_title_num;
		if(hasChanged)
			the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

void TitleController::onTitleWorn(const TitleChosen &reply)
{
	if(!reportResult(reply))
		return;
	showMsg(text("title.wear_title_ok"));

	// The old title is reset before the new one is marked. If both are the same title, it
	// therefore ends as WEARING.
	if(DATA_TITLE_ITEM *oldTitle = findById(titles, wornTitle))
		oldTitle->state = TitleState::HAD;
	wornTitle = reply.cur_title_id;
	DATA_TITLE_ITEM *newTitle = findById(titles, wornTitle);
	// A title that isn't in the list has no entry to mark, and the screen isn't told.
	if(!newTitle)
		return;
	newTitle->state = TitleState::WEARING;
	newTitle->new_flag = 0;

	if(TitleUI *screen = TitleUI::getBuiltInstance())
		screen->wearTitleSuccess();
}

void TitleController::requestTitleInfo()
{
	the<GameSocket>().send(RequestTitles{});
}

void TitleController::wearTitle(int titleId)
{
	the<GameSocket>().sendUnlessRepeated(ChooseTitle{titleId});
}

const DATA_TITLE_ITEM *TitleController::getTitleInfoById(int titleId) const
{
	return findById(titles, titleId);
}
