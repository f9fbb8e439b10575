/*
 * Gives certain guide steps their special behaviour, chosen by guide, step number, screen or
 * control. startStepEffects() changes the scene or the HUD and, where something has to be undone,
 * returns an object whose destruction does so. Meanwhile it reports through the shared
 * GuideProgress whether the finger is hidden or the step is done. isFightStepDone() judges fight
 * steps by the hero and the pressed buttons, and openStartScreen() looks up the screen for a
 * follow-up guide.
 */
#include "features/guide/GuideLessons.h"
#include "battle/BattleEvent.h"
#include "battle/show/GuideSign.h"
#include "core/Enums.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideTable.h"
#include "features/guide/NewEquipShow.h"
#include "features/guide/SkillFlight.h"
#include "features/wing/WingController.h"
#include "hud/BattleCues.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/MainUI.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"
#include <utility>

namespace {
using enum GuideId::Value;
constexpr float WALKING_GOAL_X = 800; // the player has learnt to walk when the hero gets here
// Id of the lesson about walking, in registry.ini and in ON_ATKGUIDE_DONE. The first hint sign above a fighter appears
// only after this lesson.
constexpr int WALKING_LESSON = 4;

// Returns a shared_ptr that holds no object but still owns a deleter, which runs `undo` when the
// last copy is gone. The pointer itself is null, so testing it doesn't tell whether there is
// something to undo. Whatever `undo` has captured lives until then and is released after it has
// run.
template <class Undo> std::shared_ptr<void> callAtEnd(Undo undo)
{
	return {nullptr, [undo = std::move(undo)](void *) { undo(); }};
}

// Holds back all monsters, also newly arriving ones, until the first hit.
class PatientMonsters {
public:
	// The subscriptions capture `this`, so the object must stay at its address. The lessons
	// therefore create it with make_shared and share the pointer.
	PatientMonsters()
	{
		for(Obj *obj : the<Scene>().getObjs())
			if(auto *monster = dynamic_cast<Monster *>(obj))
				stopMonster(*monster);
		arrivalSubscription =
			the<Event>().Register(MON_FINISH_JUMP_IN, [this](Monster &monster) { stopMonster(monster); });
		// A hit on anyone counts, whether on the hero or on a monster.
		hitSubscription = the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &, double) { startMonsters(); });
	}
	// Starts the monsters even if the lesson ends without a hit; otherwise they would stand still
	// for good.
	~PatientMonsters() { startMonsters(); }

private:
	void stopMonster(Monster &monster)
	{
		// Monsters that arrive after the first hit join the fight at once.
		if(isFightStarted)
			return;
		monster.brain->stop();
		stoppedMonsters.push_back(monster.weak_from_this());
	}
	void startMonsters()
	{
		isFightStarted = true;
		// The list is emptied before the loop, so the call from the destructor doesn't start the
		// same monsters again after a hit.
		for(auto &stopped : std::exchange(stoppedMonsters, {})) {
			const auto monster = std::dynamic_pointer_cast<Monster>(stopped.lock());
			// A monster may have been destroyed or have left the scene since it was stopped. The
			// weak pointers don't keep it alive.
			if(monster && monster->scene())
				monster->brain->start();
		}
	}

	std::vector<std::weak_ptr<Node>> stoppedMonsters;
	bool isFightStarted = false;
	// Declared last and so destroyed first: no event can reach the object while its list is being
	// destroyed.
	Subscription arrivalSubscription, hitSubscription;
};

void showAttackButton(bool isVisible)
{
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		hud->setAttackBtnsVisible(isVisible);
		// The skill buttons stay hidden in both cases, also when the attack buttons return after
		// the walking lesson.
		hud->setSkillBtnsVisible(false);
	}
}

void setWalksOnlySideways(bool walksOnlySideways)
{
	if(MainRole *hero = the<Game>().getMainRole())
		hero->walksOnlySideways = walksOnlySideways;
}

// Shows the place to which the hero has to walk.
std::vector<std::shared_ptr<Obj>> createGoalMarks()
{
	constexpr float MARK_Y = 150;
	std::vector<std::shared_ptr<Obj>> marks;
	for(auto [id, movement] : {std::pair(203, "down"), std::pair(2202, "lv6")}) {
		const auto mark = the<ObjMgr>().create(ObjType::eSceneObj, id);
		if(!mark)
			continue;
		mark->setPosition(WALKING_GOAL_X, MARK_Y);
		mark->stand(movement, true);
		the<Scene>().objJoinScene(mark);
		marks.push_back(mark);
	}
	return marks;
}

std::shared_ptr<void> teachWalking()
{
	const auto marks = createGoalMarks();
	showAttackButton(false);
	showGoGo();
	setWalksOnlySideways(true);

	// `monsters` is captured only for its lifetime: its destructor lets the monsters go after the
	// lines below have run.
	return callAtEnd([marks, monsters = std::make_shared<PatientMonsters>()] {
		// A mark may have left the scene already, so only those still in one are removed.
		for(auto &mark : marks)
			if(mark->scene())
				the<Scene>().objLeaveScene(*mark);
		hideGoGo(); // the hero has reached the first enemies
		showAttackButton(true);
		setWalksOnlySideways(false);
	});
}

void setWalkingAllowed(bool isAllowed)
{
	if(Joystick *stick = the<Huds>().getJoystick())
		stick->setVisible(isAllowed);
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->mIgnoreJs = !isAllowed;
	// Ends a walk that is under way when the lesson begins.
	if(!isAllowed)
		hero->stand();
}

std::shared_ptr<void> teachAttack()
{
	setWalkingAllowed(false);
	// Sent at the start of the attack step, because the walking step before it has just ended.
	the<Event>().Trigger(ON_ATKGUIDE_DONE, WALKING_LESSON);
	return callAtEnd([monsters = std::make_shared<PatientMonsters>()] { setWalkingAllowed(true); });
}

// Follow-up guides and the screens on which they start.
constexpr struct {
	int guide;
	const char *screen;
	int tab; // 0 for none
} START_SCREENS[] = {
	{GUIDE_EQUIP_UPGRADE_SUBGUIDE, "EquipUI", EquipTab::UpgradeQuality},
	{GUIDE_ATTACK_FORM_2, "TrialBarrierUI", 0},
	{GUIDE_ON_MOUNT_SUBGUIDE, "TrialBarrierUI", 0},
	{GUIDE_EXPEDITION_SUBGUIDE, "ExpeditionUI", 0},
	{GUIDE_SACRED_WEAPON_6, "SacredWeaponUI", 0},
};
}

// The callbacks keep a reference to `progress`, so it must stay alive and in place as long as the
// effects run. The checks are made in order, and the first one that returns decides.
std::shared_ptr<void> startStepEffects(int guide, int stepNumber, const GuideStep &step, GuideProgress &progress)
{
	if(guide == GUIDE_MOVE_AND_ATTACK)
		return stepNumber == 1 ? teachWalking() : teachAttack();
	if(guide == GUIDE_SKILL_ATTACK) {
		progress.hidesFinger = true;
		return flySkillIconsToButtons([&progress] { progress.hidesFinger = false; });
	}
	if(guide == GUIDE_GET_EQUIP) {
		progress.hidesFinger = true;
		// Replaces the whole progress when the message is over, which also sets hidesFinger back
		// to false.
		return showNewEquip(the<GuideManager>().getNewEquip(), [&progress] { progress = {.isDone = true}; });
	}

	auto &wings = the<WingController>();
	if(guide == GUIDE_TRIAL_WING && step.screen == TOWN && wings.getTriedStatus() == TriedStatus::offered)
		wings.setOpenWingUIFlag(true); // let the icon open the trial again, in case the player was interrupted

	MainUI *town = the<Huds>().get<MainUI>();
	if(guide == GUIDE_DO_TASK_43000101 && step.screen == TOWN && town) {
		town->set_icon_visible_for_guide(false); // hide icons that the first task doesn't need
		return callAtEnd([] {
			// The player may have left the town since then.
			if(MainUI *currentTown = the<Huds>().get<MainUI>())
				currentTown->set_icon_visible_for_guide(true);
		});
	}

	// The step is done even if the ring is already unfolded; then the handler isn't called.
	if(step.control == "expanseBtn" && town) { // the ring of icons unfolds without a tap
		progress.isDone = progress.isDoneAutomatically = true;
		if(town->isModuleRingFolded())
			town->onMenuItemExpanseClickHandler();
	}
	return nullptr;
}

void openStartScreen(int guide)
{
	for(auto &start : START_SCREENS) {
		// A screen that is already open is left as it is, including its current tab.
		if(start.guide != guide || the<Screens>().findScreen(start.screen))
			continue;
		const auto tab = start.tab ? std::optional(start.tab) : std::nullopt;
		the<Screens>().showIfRegistered(start.screen, {.number = tab});
	}
}

bool isFightStepDone(int guide, int stepNumber, const std::set<int> &pressedButtons)
{
	const MainRole *hero = the<Game>().getMainRole();
	const auto isSkillButton = [](int button) {
		// Relies on the events of skills 1 to 5 having consecutive values.
		return button >= EventType::eAtkSkill1FB && button <= EventType::eAtkSkill5FB;
	};
	switch(guide) {
	case GUIDE_MOVE_AND_ATTACK:
		// Without a hero the step isn't done. The goal has to be passed: x = 800 isn't enough, 801
		// is.
		if(stepNumber == 1)
			return hero && hero->position().x > WALKING_GOAL_X;
		return pressedButtons.contains(EventType::eAttack);
	case GUIDE_SKILL_ATTACK:
	case GUIDE_SKILL_ATTACK_2: return std::ranges::any_of(pressedButtons, isSkillButton);
	case GUIDE_SACRED_WEAPON_3:
		// The victory pose also completes the step, so it doesn't wait for the button after a
		// fight that was won without it.
		return pressedButtons.contains(EventType::eAtkSkill5FB) || (hero && hero->isPlayingVictoryPose());
	default: return false;
	}
}
