/*
 * Runs the hunt from the counters and the clock to the report for the server. Boxes are counted
 * anew from the dungeon's collections each time, so there is no separate counter to keep in step.
 * Time-up and the last cleared area go on only if stopFight() returns true, and then open the
 * result screen, which has the report sent. Death and leaving send it directly.
 */
#include "features/boxhunt/BoxHunt.h"
#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/boxhunt/BoxHuntDialogs.h"
#include "features/dungeon/DungeonController.h"
#include "hud/BoutClock.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/DropItem.h"
#include "ui/Icons.h"

FoundBoxes countFoundBoxes()
{
	FoundBoxes found;
	for(auto &item : the<DungeonController>().getDungeonCollections()) {
		if(item.goods_id == FoundBoxes::BIG)
			found.big++;
		if(item.goods_id == FoundBoxes::SMALL)
			found.small++;
	}
	return found;
}

void BoxHunt::addHudPanels(Hud &hud)
{
	constexpr Size ICON_SIZE{30, 30};
	hud.node("nodeTopCenter").addNew<PlateClock>();
	hud.node("nodeBeatDrop").setVisible(true);
	hud.node("nodeDrop1").add(createGoodIcon(FoundBoxes::BIG, {.size = ICON_SIZE}));
	hud.node("nodeDrop2").add(createGoodIcon(FoundBoxes::SMALL, {.size = ICON_SIZE}));

	auto &bigLabel = hud.node<Label>("ttfDrop1Num"), &smallLabel = hud.node<Label>("ttfDrop2Num");
	const auto showCounts = [&bigLabel, &smallLabel] {
		const FoundBoxes found = countFoundBoxes();
		bigLabel.setText(std::to_string(found.big));
		smallLabel.setText(std::to_string(found.small));
	};
	showCounts();
	// The handler holds plain references to both labels but is guarded by the big one alone, so
	// the two must be removed together.
	keepSubscription(
		the<Event>().Register(ON_CHILDREN_DROP_ITEM, whileAlive(bigLabel, [showCounts](DropItem &) { showCounts(); })));
}

void BoxHunt::onHeroEntered()
{
	constexpr int SECONDS = 120;
	// The clock only displays the time, and the delayed call ends the hunt, so both need the same
	// length.
	setDisplayedTime(SECONDS, Count::down);
	the<Scene>().callLater(SECONDS, whileAlive(*this, [this] { onTimeUp(); }));
}

// Stop the fight before the boxes are counted, since the hero could still be defeated.
void BoxHunt::onTimeUp()
{
	if(!stopFight())
		return;
	the<Scene>().freezeAllMons();
	finish([] { BeatBadBoyResultUI::showDlg(); });
}

void BoxHunt::onLastAreaCleared()
{
	if(!stopFight())
		return;
	win([] { BeatBadBoyResultUI::showDlg(); });
	the<Event>().Trigger(ON_DUNGEON_PASSED); // collects the boxes that still lie on the ground
}

void BoxHunt::onHeroDied()
{
	// The result is ignored, because the report is due in either case.
	stopFight();
	sendPointsAndBoxs();
}

void BoxHunt::leave()
{
	sendPointsAndBoxs();
	Bout::leave();
}

void BoxHunt::sendPointsAndBoxs()
{
	if(resultSent)
		return;
	// The first call decides what is reported. Boxes picked up after it no longer count, and later
	// calls do nothing.
	resultSent = true;
	const FoundBoxes found = countFoundBoxes();
	// The order is points, big, small: 1 big box and 6 small ones are sent as 11, 1, 6.
	the<GameSocket>().send(ReportBoxHunt{int16_t(found.points()), int16_t(found.big), int16_t(found.small)});
}

void registerBoxHunt()
{
	the<SceneFeatures>().registerMode({SceneType::stChild}, [] { return std::make_shared<BoxHunt>(); });

	auto &screens = the<Screens>();
	screens.registerScreen<BeatBadBoyAboutUI>();
	screens.registerScreen<BeatBadBoyRankUI>();
	screens.registerScreen<BeatBadBoyRewardUI>();
}
