/*
 * Leads a newly opened function from the queue through its presentation to its lesson.
 * scheduleShow asks for a turn among the announcements, beginShow creates the show, and showEffect
 * passes itself on as the callback until the queue is empty. When the icons have landed,
 * onIconsLanded has their groups redrawn, and showOpenFuntionGuide starts the lessons of a redrawn
 * group. `isShowDue` covers the wait for the turn and `show` the time after it; together they keep
 * a second show from being scheduled. If the player leaves the town in between, onTownLeft puts
 * the presented functions back into the queue.
 */
#include "hud/OpenFunction.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "hud/FunctionShow.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
using enum IconGroup;
// The functions that are presented. Those in the grid of functions have no target, since they share one icon in town.
constexpr NewFunction PRESENTED_FUNCTIONS[] = {
	{FunctionIDS::Strengthen, "qianghua", modules, Module_strengthen},
	{FunctionIDS::StrengthenInlay, "xiangqian", modules, Module_strengthen},
	{FunctionIDS::StrengthenUpgradeQuality, "shengjie", modules, Module_strengthen},
	{FunctionIDS::Skill, "jineng", modules, Module_skill},
	{FunctionIDS::Mount, "zuoqi", modules, Module_mount},
	{FunctionIDS::MountTrain, "zuoqipeiyang", modules, Module_mount},
	{FunctionIDS::MountUpgrade, "zuoqijinjie", modules, Module_mount},
	{FunctionIDS::MountStrengthen, "zuoqiqianghua", modules, Module_mount},
	{FunctionIDS::MountEquip, "1_zuoqizhuangbei", modules, Module_mount},
	{FunctionIDS::Union, "lianmeng", modules, Module_union},
	{FunctionIDS::Camp, "bingying", modules, Module_camp},
	{FunctionIDS::CampWar, "gongchengluedi", modules, Module_camp},
	{FunctionIDS::AttForm, "pozheng", modules, Module_attform},
	{FunctionIDS::SacredWeapon, "shenbing", modules, Module_weapon},
	{FunctionIDS::EverydayTask, "richangrenwu", modules, Module_task},
	{FunctionIDS::Wing, "chibang", modules, Module_wing},
	{FunctionIDS::ShiningWeapon, "1_wuqizhuling", modules, Module_shining},
	{FunctionIDS::Handbook, "1_gonglue", modules, Module_handbook},
	{FunctionIDS::Pack, "baoguo", modules, Module_pack},
	{FunctionIDS::General, "mingjiang", modules, Module_general},
	{FunctionIDS::Reward, "jiangli", misc, Misc_reward},
	{FunctionIDS::Arena, "jingjichang", functions},
	{FunctionIDS::Pvp, "longzhanbahuang", functions},
	{FunctionIDS::EatingGame, "baowangzhengba", functions},
	{FunctionIDS::GuardBarrier, "yifudangguan", functions},
	{FunctionIDS::EliteDungeon, "guoguanzhanjiang", functions},
	{FunctionIDS::WorldBoss, "shijieboss", functions},
	{FunctionIDS::TeamDungeon, "qunyingpodi", functions},
	{FunctionIDS::Hunt, "xutianweilie", functions},
	{FunctionIDS::TrialBarrier, "shilianfuben", functions},
	{FunctionIDS::Demon, "xiaoxiong", functions},
	{FunctionIDS::Tower, "shilianzhita", functions},
	{FunctionIDS::Abyss, "1_shenyuanzhaohuan", functions},
	{FunctionIDS::Draw, "choujiang", functions},
	{FunctionIDS::DrawGolden, "choujiang", functions},
	{FunctionIDS::DrawGolden2, "choujiang", functions},
	{FunctionIDS::Team3v3, "duoqizhan", functions},
	{FunctionIDS::Ring, "yanwuchang", functions},
	{FunctionIDS::ExpDungeon, "jingyanfuben", functions},
	{FunctionIDS::Expedition, "1_qunxiongzhulu", functions},
	{FunctionIDS::Mars, "1_zhanshensai", functions},
	{FunctionIDS::DailyTask, "1_fujiatianxia", functions},
	{FunctionIDS::TrialBarrier_PIXIE, "1_bixieguan", functions},
	{FunctionIDS::TrialBarrier_WUSHEN, "1_wushenguan", functions},
	{FunctionIDS::TrialBarrier_QILIN, "1_qilinguan", functions},
};

void logMissingRow(int id)
{
	cclog("-------no conf function_id:%d--------", id);
}
}

OpenFunction::OpenFunction() = default;
OpenFunction::~OpenFunction() = default;

std::optional<NewFunction> OpenFunction::getOpenFunctionConf(int id)
{
	const auto row = std::ranges::find(PRESENTED_FUNCTIONS, id, &NewFunction::id);
	if(row != std::end(PRESENTED_FUNCTIONS))
		return *row;
	// An id without a row counts as a skill if there is a skill icon for it. The null icon name is
	// what makes isSkill() true later.
	const bool isSkill = getSkillIconSF(id) != nullptr;
	return isSkill ? std::optional(NewFunction{id, nullptr, modules, Module_skill}) : std::nullopt;
}

bool OpenFunction::isShowingOpenFunction() const
{
	// False again once the icons fly, so a function that opens during the flight schedules a show
	// of its own.
	return isShowDue || (show && !show->areIconsFlying());
}

// Functions without an icon in town are ignored at once, so that they don't close dialogs or stop the hero.
void OpenFunction::showOpenFunctionEffect(int id)
{
	const auto function = getOpenFunctionConf(id);
	if(!function)
		return logMissingRow(id);
	queue.push_back(*function);
	scheduleShow();
}

void OpenFunction::scheduleShow()
{
	// A function that opens while a show is due or running needs nothing more than its place in
	// the queue, because showEffect takes from the queue until it is empty.
	if(isShowingOpenFunction() || queue.empty())
		return;
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand(); // also outside the town, where the functions stay in the queue
	const bool isInTown = the<Huds>().get<MainUI>() != nullptr;
	if(!isInTown)
		return;

	// Set before the dialogs are closed, so that a call of scheduleShow caused by their closing
	// would return at once.
	isShowDue = true;
	if(!the<Screens>().isInterruptionBlocked())
		the<UIMgr>().closeAllDlg(); // the show waits for dialogs that the player opens from now on
	the<Turns>().enqueueAnnouncement(Turns::functions, [this] { return beginShow(); });
}

std::shared_ptr<Node> OpenFunction::beginShow()
{
	constexpr double DEPTH = 100; // in front of the HUD
	if(!isShowDue) // the player has left the town meanwhile
		return nullptr;
	// From here on `show` takes over from the flag. It has to be set before showEffect, which uses
	// it in both of its branches.
	isShowDue = false;
	show = std::make_shared<FunctionShow>();
	// The HUD is used without a check: isShowDue is set only in town, and onTownLeft has to clear
	// it before the HUD is gone.
	the<Huds>().get<MainUI>()->add(show, DEPTH);
	showEffect();
	return show;
}

void OpenFunction::showEffect()
{
	if(queue.empty())
		return show->endOfShow([this] { onIconsLanded(); });

	// The maximum is searched anew each time, so functions that arrive during the show are sorted
	// in. With 12, 40 and 7 in the queue, 40 comes first; if 30 opens meanwhile, it is next,
	// before 12 and 7.
	const auto next = std::ranges::max_element(queue, {}, &NewFunction::id);
	// A copy, because erasing the element invalidates the iterator.
	const NewFunction function = *next;
	queue.erase(next);
	markAsPresented(function);
	show->present(function, [this] { showEffect(); });
}

void OpenFunction::markAsPresented(const NewFunction &function)
{
	functionsWithoutLesson.push_back(function);
	// A set, so functions that share an icon make it glow once. MountTrain and MountUpgrade both
	// insert Module_mount, but each keeps its own entry in functionsWithoutLesson.
	newIcons.insert({function.group, function.target});
}

void OpenFunction::returnToQueue(const NewFunction &function)
{
	// `function` must not refer to an element of this vector, since it is still needed after the
	// erasure.
	std::erase(functionsWithoutLesson, function);
	newIcons.erase({function.group, function.target});
	queue.push_back(function);
}

void OpenFunction::onIconsLanded()
{
	// The member is cleared first, so the show counts as over while the HUD redraws its icons. The
	// local pointer keeps the list of functions alive for the loop.
	const auto endedShow = std::exchange(show, nullptr);
	endedShow->remove();

	std::set<IconGroup> redrawnGroups; // drawing a group a second time would end the glow of its new icons
	for(auto &function : endedShow->getPresentedFunctions()) {
		const bool isRedrawn = redrawnGroups.contains(function.group);
		if(!isRedrawn)
			the<Huds>().get<MainUI>()->redrawIcons(function.group);
		redrawnGroups.insert(function.group);
	}
}

void OpenFunction::onTownLeft()
{
	// The announcement may still be waiting for its turn. beginShow finds the flag cleared and
	// shows nothing.
	isShowDue = false;
	const auto interruptedShow = std::exchange(show, nullptr); // the HUD removes it
	if(!interruptedShow)
		return;
	// This includes functions whose icons were already flying. Their order in the queue doesn't
	// matter, since showEffect picks the highest id.
	for(auto &function : interruptedShow->getPresentedFunctions())
		returnToQueue(function);
}

void OpenFunction::showOpenFuntionGuide(IconGroup group)
{
	// The loop runs over the old list while the member starts empty, so functions of other groups
	// can be put back, in their order, without disturbing the loop. Skills are dropped at the
	// first call, whichever group was drawn.
	for(auto &function : std::exchange(functionsWithoutLesson, {})) {
		if(function.isSkill())
			logMissingRow(function.id); // not an error: skills have no row, and their lessons don't start here
		else if(function.group == group)
			the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, function.id);
		else
			functionsWithoutLesson.push_back(function); // its group will be drawn again later
	}
}
