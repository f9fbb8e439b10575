#include "hud/OpenFunction.h"
#include "app/GameMgr.h"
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
#include "ui/News.h"
#include "ui/Portraits.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
constexpr int BANNER = 202, RAYS = 36; // effects: the one with the words ends by itself
constexpr const char *WORDS = "wenzi";
constexpr double FIRST_COMES = 0.35, COMES = 0.2, SEEN = 0.6, FLIGHT = 0.6; // seconds
constexpr float SUDDENLY = 3, BETWEEN = 112, SIZE = 1.3f;
constexpr double OVER_ALL = 100;

using namespace FunctionIDS;
using enum IconGroup;
constexpr struct {
	int function;
	const char *word, *screen; // nobody hears of it before that is built
	IconGroup group;
	int target = 0; // the grid has no place of its own for each
} ENTRIES[] = {
	{Strengthen, "qianghua", "EquipUI", modules, Module_strengthen},
	{StrengthenInlay, "xiangqian", "EquipUI", modules, Module_strengthen},
	{StrengthenUpgradeQuality, "shengjie", "EquipUI", modules, Module_strengthen},
	{Skill, "jineng", "TalentAndSkillUI", modules, Module_skill},
	{FunctionIDS::Mount, "zuoqi", "ZuoqiUI", modules, Module_mount},
	{MountTrain, "zuoqipeiyang", "ZuoqiUI", modules, Module_mount},
	{MountUpgrade, "zuoqijinjie", "ZuoqiUI", modules, Module_mount},
	{MountStrengthen, "zuoqiqianghua", "ZuoqiUI", modules, Module_mount},
	{MountEquip, "1_zuoqizhuangbei", "ZuoqiUI", modules, Module_mount},
	{Union, "lianmeng", "UnionListUI", modules, Module_union},
	{Camp, "bingying", "CampUI", modules, Module_camp},
	{CampWar, "gongchengluedi", "CampWarUI", modules, Module_camp},
	{AttForm, "pozheng", "AttackFormUI", modules, Module_attform},
	{SacredWeapon, "shenbing", "SacredWeaponUI", modules, Module_weapon},
	{EverydayTask, "richangrenwu", "TaskUI", modules, Module_task},
	{Wing, "chibang", "WingUI", modules, Module_wing},
	{ShiningWeapon, "1_wuqizhuling", "ShiningWeaponUI", modules, Module_shining},
	{Handbook, "1_gonglue", "HandbookUI", modules, Module_handbook},
	{Pack, "baoguo", "CharacterUI", modules, Module_pack},
	{General, "mingjiang", "GeneralUI", modules, Module_general},
	{Reward, "jiangli", "WelfareUI", misc, Misc_reward},
	{Arena, "jingjichang", "ArenaUI", functions},
	{Pvp, "longzhanbahuang", "PvpEntry", functions},
	{EatingGame, "baowangzhengba", "EatingGameUI", functions},
	{GuardBarrier, "yifudangguan", "GuardBarrierEntry", functions},
	{EliteDungeon, "guoguanzhanjiang", "EliteDungeonUI", functions},
	{WorldBoss, "shijieboss", "WorldBossUI", functions},
	{TeamDungeon, "qunyingpodi", "MultiCopyUI", functions},
	{Hunt, "xutianweilie", "HuntEntrance", functions},
	{TrialBarrier, "shilianfuben", "TrialBarrierUI", functions},
	{Demon, "xiaoxiong", "DemonUI", functions},
	{Tower, "shilianzhita", "TowerUI", functions},
	{Abyss, "1_shenyuanzhaohuan", "AbyssEntryUI", functions},
	{Draw, "choujiang", "DrawUI", functions},
	{DrawGolden, "choujiang", "DrawUI", functions},
	{DrawGolden2, "choujiang", "DrawUI", functions},
	{Team3v3, "duoqizhan", "Team3v3Entry", functions},
	{Ring, "yanwuchang", "RingUI", functions},
	{ExpDungeon, "jingyanfuben", "ExpDungeonUI", functions},
	{Expedition, "1_qunxiongzhulu", "ExpeditionUI", functions},
	{Mars, "1_zhanshensai", "MarsUI", functions},
	{DailyTask, "1_fujiatianxia", "DailyTaskUI", functions},
	{TrialBarrier_PIXIE, "1_bixieguan", "TrialBarrierUI", functions},
	{TrialBarrier_WUSHEN, "1_wushenguan", "TrialBarrierUI", functions},
	{TrialBarrier_QILIN, "1_qilinguan", "TrialBarrierUI", functions},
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
	for(auto &it : ENTRIES)
		if(it.function == id)
			return the<Screens>().isBuilt(it.screen) ? Entry{it.word, it.group, it.target} : Entry();
	return getSkillIconSF(id) ? Entry{nullptr, modules, Module_skill} : Entry();
}

void OpenFunction::showOpenFunctionEffect(int id)
{
	queue.push_back(id);
	showNext();
}

void OpenFunction::showNext()
{
	if(showing || queue.empty())
		return;
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
	showing = town();
	if(showing)
		the<News>().tell(News::functions, {[this] { return present(); }});
}

// All that has opened, the highest id first.
std::shared_ptr<Node> OpenFunction::present()
{
	std::sort(queue.begin(), queue.end(), std::greater());
	for(int id : std::exchange(queue, {})) {
		const Entry entry = getOpenFunctionConf(id);
		if(entry.group == none) {
			cclog("-------no conf function_id:%d--------", id);
			continue;
		}
		newly.push_back(id);
		fresh.insert({entry.group, entry.target});
		shown.push_back({id, entry, std::make_shared<Node>()});
		Node &node = *shown.back().node;
		node.add(SceneEffect::create(RAYS, {.removes = false}));
		if(const auto icon = iconOf(id, entry.icon))
			node.add(icon);
	}
	showing = showing && !shown.empty() && town();
	if(!showing)
		return nullptr;
	setLocked(true);
	the<UIMgr>().closeAllDlg();
	strip = std::make_shared<Node>();
	const Size window = the<Theatre>().visibleSize();
	strip->setPosition(window.width / 2, window.height / 2);
	const bool skills = std::all_of(shown.begin(), shown.end(), [](auto &it) { return !it.entry.icon; });
	strip->add(SceneEffect::create(BANNER, {.loaded =
												  [skills](Graph &banner) {
													  if(Armature *figure = banner.getArmature())
														  figure->showDisplay(WORDS, skills);
												  },
											  .ended = whileAlive(*strip, [this] { endOfShow(); })}));
	const float between = std::min(BETWEEN, window.width / (shown.size() + 1));
	float x = between * (1 - float(shown.size())) / 2;
	double comes = FIRST_COMES;
	for(auto &it : shown) {
		it.node->setPosition(x, 0);
		it.node->setScale(0);
		it.node->run(sequence(wait(comes), ease(Ease::backOut, scaleTo(COMES, SIZE))));
		strip->add(it.node);
		x += between;
		comes += COMES / 2;
	}
	town()->add(strip, OVER_ALL);
	return strip;
}

void OpenFunction::endOfShow()
{
	showing = false;
	for(auto &it : std::exchange(shown, {}))
		flyToCorrespond(it);
	std::exchange(strip, nullptr)->remove();
	showNext(); // what has opened meanwhile
}

void OpenFunction::flyToCorrespond(const Presented &it)
{
	flying.push_back(it);
	MainUI &stage = *town();
	const Vec2 from = stage.fromWorld(strip->worldOf(it.node->position()));
	it.node->stopActions();
	it.node->moveInto(stage, OVER_ALL);
	it.node->setPosition(from);
	const Vec2 to = stage.fromWorld(stage.placeOf(it.entry.group, it.entry.target));
	it.node->run(scaleTo(FLIGHT, 1));
	it.node->run(sequence(ease(Ease::in, moveTo(FLIGHT, to), SUDDENLY), call([this, node = it.node.get()] { landed(*node); })));
}

void OpenFunction::landed(Node &node)
{
	const auto it = std::find_if(flying.begin(), flying.end(), [&](auto &one) { return one.node.get() == &node; });
	const IconGroup group = it->entry.group;
	flying.erase(it);
	node.remove();
	if(!strip)
		setLocked(false);
	town()->redraw(group);
}

void OpenFunction::leaveTown()
{
	for(auto *list : {&shown, &flying})
		for(auto &it : std::exchange(*list, {})) {
			queue.push_back(it.id);
			std::erase(newly, it.id);
		}
	showing = false;
	strip = nullptr;
	setLocked(false);
}

void OpenFunction::showOpenFuntionGuide(IconGroup group)
{
	for(int id : std::exchange(newly, {})) {
		const Entry entry = getOpenFunctionConf(id);
		if(entry.icon && entry.group != group)
			newly.push_back(id);
		else if(entry.icon)
			the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, id);
		else
			cclog("-------no conf function_id:%d--------", id);
	}
}

// A screen that is built lifts the usual lock, so this one is of its own. A tap ends the show.
void OpenFunction::setLocked(bool on)
{
	if(on == bool(curtain))
		return;
	if(const auto old = std::exchange(curtain, nullptr))
		return old->remove();
	curtain = std::make_shared<Node>();
	curtain->listen({.began = [this, since = the<Theatre>().time()](const Touch &) {
		if(strip && the<Theatre>().time() - since > SEEN)
			endOfShow();
		return true;
	}});
	the<Theatre>().stage()->add(curtain, LayerOrder::eULLockLayer);
}
