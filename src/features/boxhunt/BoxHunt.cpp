#include "features/boxhunt/BoxHunt.h"
#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/dungeon/DungeonController.h"
#include "hud/BoutClock.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include <utility>

FoundBoxes countBoxes()
{
	FoundBoxes found;
	for(auto &item : the<DungeonController>().getDungeonCollections()) {
		found.big += item.goods_id == FoundBoxes::BIG;
		found.small += item.goods_id == FoundBoxes::SMALL;
	}
	return found;
}

void BoxHunt::addPanels(Hud &hud)
{
	hud.node("nodeTopCenter").make<PlateClock>();
}

void BoxHunt::entered()
{
	constexpr int SECONDS = 120;
	showTime(SECONDS, Count::down);
	the<Scene>().later(SECONDS, whileAlive(*this, [this] { timeIsUp(); }));
}

// Nobody may fall any more while it is counted.
void BoxHunt::timeIsUp()
{
	if(!settle())
		return;
	the<Scene>().freezeAllMons();
	finish([] { BeatBadBoyResultUI::showDlg(); });
}

void BoxHunt::won()
{
	if(!settle())
		return;
	win([] { BeatBadBoyResultUI::showDlg(); });
	the<Event>().Trigger(ON_DUNGEON_PASSED); // what still lies there is his
}

void BoxHunt::heroDied()
{
	settle();
	sendPointsAndBoxs();
}

void BoxHunt::leave()
{
	sendPointsAndBoxs();
	Bout::leave();
}

void BoxHunt::sendPointsAndBoxs()
{
	if(std::exchange(told, true))
		return;
	const FoundBoxes found = countBoxes();
	the<GameSocket>().send(CCMD13405{int16_t(found.points()), int16_t(found.big), int16_t(found.small)});
}
