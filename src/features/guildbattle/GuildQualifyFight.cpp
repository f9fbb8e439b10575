/*
 * Runs the clock of the qualifying fight, which counts first to the start and then to the end.
 * Entering the scene picks the countdown by comparing the start time with the game clock, and the
 * arrival of a monster switches to the countdown to the end. Both countdowns share the HUD's clock
 * and the place at the top center, so each clears what the other left there. Without a HUD they do
 * nothing.
 */
#include "features/guildbattle/GuildQualifyFight.h"
#include "battle/fighter/Obj.h"
#include "core/Enums.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/guildbattle/GuildBattleResults.h"
#include "hud/FightingUI.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "ui/widgets/Palette.h"

namespace {
// Negative once the time has passed: for a time of 500 and a clock at 520 the result is -20. A
// time of 0 therefore counts as over.
double getSecondsUntil(double time)
{
	return time - the<GameClock>().timeSinceAppStart();
}

// A strip that tells how many guilds will qualify.
std::shared_ptr<Node> createQualifierNotice(int guilds)
{
	constexpr float Y = -130, MARGIN = 10;
	const auto notice = std::make_shared<Node>();
	const auto label = std::make_shared<Label>(text("guildbattle.qualify_fighting_ui_tips", guilds),
											   TextStyle{.size = 25, .outline = 2});
	label->setColor(colorOnDarkBackground(Color::CANARY));
	notice->addNew<Panel>("common_heiditiao.png", Size{label->size().width, label->size().height + MARGIN});
	notice->add(label);
	notice->setY(Y);
	return notice;
}
}

GuildQualifyFight::GuildQualifyFight(int guardId, double startTime, double endTime)
	: guardId(guardId), startTime(startTime), endTime(endTime)
{
	keepSubscription(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &guard) {
		guard.superBodyOverride = true; // on the server, hits don't interrupt the guard
		showCountdownToEnd();
	}));
}

void GuildQualifyFight::onHeroEntered()
{
	// Only the lower half of the instance id is compared, since guardId is a plain int.
	for(Obj *guard : the<Scene>().findObjsByType(ObjType::eMonster))
		if(guard->getInstID().lower32Bits() == guardId)
			guard->updateHpDisplay();

	if(getSecondsUntil(startTime) > 0)
		showCountdownToStart(getSecondsUntil(startTime));
	else
		showCountdownToEnd();
}

void GuildQualifyFight::showCountdownToStart(double seconds) const
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	if(!hud)
		return;

	hud->startCountDown(text("fightingui.remain_start_time"), seconds);
	Node &noticePlace = hud->node("nodeTopCenter");
	// Cleared first, so that a repeated call doesn't stack a second notice on the old one. With no
	// attacking guilds the place stays empty.
	noticePlace.removeChildren();
	const int guilds = the<GuildBattleController>().countAttackingGuilds();
	if(guilds > 0)
		noticePlace.add(createQualifierNotice(guilds));
}

// Called when the player enters, and again when the guard appears, which may be later.
void GuildQualifyFight::showCountdownToEnd() const
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	if(!hud)
		return;

	// Must be read before startCountDown, because the clock's state before that call decides
	// whether it stays on the screen when the time is up. A clock that was hidden is not forced to
	// appear.
	const bool wasClockVisible = hud->node("CountDownNode").visible();
	hud->startCountDown(text("fightingui.remain_end_time"), getSecondsUntil(endTime));
	const bool isTimeUp = getSecondsUntil(endTime) <= 0;
	if(wasClockVisible && isTimeUp) { // keep the clock and show 00:00
		hud->node("CountDownNode").setVisible(true);
		hud->stopCountDown();
	}
	hud->node("nodeTopCenter").removeChildren();
}

void GuildQualifyFight::onFightEnded(const GuildQualifyingResult &result)
{
	stopFight();
	GuildBattleQualifyResultUI::showDlg(result);
	// The result above opens even if there is no HUD to tidy up.
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		hud->hideRightTop();
		hud->stopCountDown();
	}
}
