#include "hud/OpenFunction.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
constexpr int BANNER = 202, RAYS = 36; // effect ids; the banner ends by itself
constexpr const char *NAME_NODE = "wenzi";
// STRIKES: seconds in which a new icon shrinks to its size. FLIGHT: seconds in which it flies to its place.
constexpr double STRIKES = 0.1, FLIGHT = 1;
constexpr float SUDDENLY = 12, SIZE = 1.3f;
constexpr double OVER_ALL = 100;

using enum IconGroup;
constexpr struct {
	int function;
	const char *word;
	IconGroup group;
	int target = 0; // 0 in the grid of functions, where all icons fly to the same place
} ANNOUNCED[] = {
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

MainUI *town()
{
	return the<Huds>().get<MainUI>();
}

std::shared_ptr<Sprite> iconOf(int id, const char *word)
{
	if(!word)
		return getSkillIcon(id);
	const std::string name = std::string("mainUI_") + word;
	return std::make_shared<Sprite>(the<Frames>().find(name + "_Normal.png") ? name + "_Normal.png" : name + ".png");
}
}

OpenFunction::Entry OpenFunction::getOpenFunctionConf(int id)
{
	for(auto &it : ANNOUNCED)
		if(it.function == id)
			return {it.word, it.group, it.target};
	return getSkillIconSF(id) ? Entry{nullptr, modules, Module_skill} : Entry();
}

// Functions without an icon in town are ignored at once, so that they don't close dialogs or stop the hero.
void OpenFunction::showOpenFunctionEffect(int id)
{
	if(getOpenFunctionConf(id).group == none)
		return cclog("-------no conf function_id:%d--------", id);
	queue.push_back(id);
	presentNewFunctions();
}

void OpenFunction::presentNewFunctions()
{
	if(showing || queue.empty())
		return;
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
	showing = town();
	if(!showing)
		return;
	if(!the<Screens>().isInterruptionBlocked())
		// Close every dialog now. The presentation waits for dialogs that the player opens later.
		the<UIMgr>().closeAllDlg();
	the<Turns>().enqueueAnnouncement(Turns::functions, [this] { return createPresentation(); });
}

std::shared_ptr<Node> OpenFunction::createPresentation()
{
	if(!showing) // the player has left the town meanwhile
		return nullptr;
	show = std::make_shared<Node>();
	town()->add(show, OVER_ALL);
	showEffect();
	return show;
}

void OpenFunction::showEffect()
{
	if(queue.empty())
		return endOfShow();
	const auto next = std::max_element(queue.begin(), queue.end());
	const int id = *next;
	queue.erase(next);
	presentFunction({id, getOpenFunctionConf(id), std::make_shared<Node>()});
}

void OpenFunction::presentFunction(const Presented &it)
{
	functionsWithoutLesson.push_back(it.id);
	newIcons.insert({it.entry.group, it.entry.target});
	presentedIcons.push_back(it);
	setTouchesLocked(true);
	const Size window = the<Theatre>().visibleSize();
	it.node->setPosition(window.width / 2, window.height / 2);
	const bool skill = !it.entry.icon;
	it.node->add(SceneEffect::create(BANNER, {.onLoaded =
												  [skill](Graph &banner) {
													  if(Armature *figure = banner.getArmature())
														  figure->showDisplay(NAME_NODE, skill);
												  },
											  .onEnded = [this, node = it.node.get()] { // `node` contains the banner
												  node->setVisible(false);
												  showEffect();
											  }}));
	Node &thing = it.node->addNew<Node>();
	thing.add(SceneEffect::create(RAYS, {.removes = false}));
	if(const auto icon = iconOf(it.id, it.entry.icon))
		thing.add(icon);
	thing.setScale(2 * SIZE);
	thing.run(scaleTo(STRIKES, SIZE));
	show->add(it.node);
}

void OpenFunction::endOfShow()
{
	showing = false;
	for(auto &it : presentedIcons)
		flyToCorrespond(it);
	if(presentedIcons.empty())
		show->remove();
}

void OpenFunction::flyToCorrespond(const Presented &it)
{
	const Vec2 to = show->worldToLocal(town()->iconPosition(it.entry.group, it.entry.target));
	it.node->setVisible(true);
	it.node->run(scaleTo(FLIGHT, 1 / SIZE));
	it.node->run(sequence(ease(Ease::in, moveTo(FLIGHT, to), SUDDENLY),
						  call([this, node = it.node.get()] { onIconFlightEnded(*node); })));
}

void OpenFunction::onIconFlightEnded(Node &node)
{
	const auto it =
		std::find_if(presentedIcons.begin(), presentedIcons.end(), [&](auto &one) { return one.node.get() == &node; });
	const IconGroup group = it->entry.group;
	presentedIcons.erase(it);
	node.remove();
	if(presentedIcons.empty())
		show->remove();
	setTouchesLocked(false);
	town()->redrawIcons(group);
}

void OpenFunction::onTownLeft()
{
	for(auto &it : std::exchange(presentedIcons, {})) {
		queue.push_back(it.id);
		std::erase(functionsWithoutLesson, it.id);
	}
	showing = false;
	show = nullptr;
	setTouchesLocked(false);
}

void OpenFunction::showOpenFuntionGuide(IconGroup group)
{
	for(int id : std::exchange(functionsWithoutLesson, {})) {
		const Entry entry = getOpenFunctionConf(id);
		if(entry.icon && entry.group != group)
			functionsWithoutLesson.push_back(id);
		else if(entry.icon)
			the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, id);
		else
			cclog("-------no conf function_id:%d--------", id);
	}
}

// Uses its own layer, since a screen that finishes loading would remove the lock of ScreenLock.
void OpenFunction::setTouchesLocked(bool on)
{
	if(on == bool(curtain))
		return;
	if(const auto old = std::exchange(curtain, nullptr))
		return old->remove();
	curtain = std::make_shared<Node>();
	swallowTouches(*curtain);
	the<Theatre>().stage()->add(curtain, LayerOrder::eULLockLayer);
}
