#include "features/guide/SpecialLessons.h"
#include "core/Enums.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideNeeds.h"
#include "features/pack/PackEvents.h"
#include "features/skill/SkillController.h"
#include "features/trial/TrialBarrierController.h"
#include "net/GameSocket.h"
#include "scene/Game.h"

namespace {
using enum GuideId::Value;
}

// ---------------------------------------------------------------- new equipment

void NewEquipLesson::start()
{
	gainSubscription = the<Event>().Register(ON_GET_NEW_EQUIP, [this](const std::vector<ObjId> &gained) {
		gainedEquip.push_back(gained); // the rewards of a barrier and of its cards arrive separately
		if(the<Game>().isTown())
			the<GuideManager>().showGuide(GUIDE_GET_EQUIP);
	});
}

void NewEquipLesson::onArrivedInTown()
{
	// The player is about to learn how to put on equipment from the bag. That lesson needs equipment that isn't worn
	// yet.
	if(needsEquipLesson())
		gainedEquip.clear();
	if(!gainedEquip.empty())
		the<GuideManager>().showGuide(GUIDE_GET_EQUIP);
}

void NewEquipLesson::onGuideDone(int guide)
{
	if(guide == GUIDE_GET_EQUIP)
		gainedEquip.clear();
}

// ---------------------------------------------------------------- a new skill

void NewSkillLesson::start()
{
	skillSubscription = the<Event>().Register(ON_SKILL_ACTIVATED, [this](int newSkill, int) { skill = newSkill; });
}

void NewSkillLesson::onFightStarted()
{
	if(skill)
		the<GuideManager>().showGuide(GUIDE_SKILL_ATTACK_2);
}

void NewSkillLesson::onGuideDone(int guide)
{
	if(guide == GUIDE_SKILL_ATTACK_2)
		skill = 0;
}

// ---------------------------------------------------------------- the first trial

void TrialLesson::start()
{
	trialSubscription = the<GameSocket>().subscribeTo<TrialList>([this](const TrialList &) { onOpenTrialsReceived(); });
}

void TrialLesson::postpone()
{
	if(isGuideDone(GUIDE_TRIAL_DUNGEON_QILIN))
		return;
	postponeGuide(GUIDE_TRIAL_DUNGEON_QILIN);
	the<TrialBarrierController>().query_info();
}

void TrialLesson::onArrivedInTown()
{
	if(isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN))
		the<TrialBarrierController>().query_info();
}

void TrialLesson::onOpenTrialsReceived()
{
	auto &guides = the<GuideManager>();
	if(!isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN) || !the<TrialBarrierController>().isOpen(TrialType::QI_LING))
		return;
	const bool isRunning = guides.getCurGuideInfo().guide == GUIDE_TRIAL_DUNGEON_QILIN;
	if(!isRunning) // a running lesson has opened the trials' screen, which asks the server, too
		guides.showGuideWhenFree(GUIDE_TRIAL_DUNGEON_QILIN);
}
