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
#include "ui/Portraits.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include "ui/UnwantedTaps.h"
#include <utility>

namespace {
constexpr double FLIGHT_SECONDS = 1; // in which an icon flies to its place
constexpr float ICON_SCALE = 1.3f; // of a presented icon

using enum IconGroup;
constexpr struct {
	int function;
	const char *iconName;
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

std::shared_ptr<Sprite> createIconSprite(int id, const char *iconName)
{
	if(!iconName)
		return getSkillIcon(id);
	const std::string name = std::string("mainUI_") + iconName;
	const bool isButton = the<Frames>().find(name + "_Normal.png") != nullptr;
	return std::make_shared<Sprite>(isButton ? name + "_Normal.png" : name + ".png");
}
}

OpenFunction::Entry OpenFunction::getOpenFunctionConf(int id)
{
	for(auto &row : ANNOUNCED)
		if(row.function == id)
			return {row.iconName, row.group, row.target};
	const bool isSkill = getSkillIconSF(id) != nullptr;
	return isSkill ? Entry{nullptr, modules, Module_skill} : Entry();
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
	showing = town() != nullptr;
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
	constexpr double DEPTH = 100; // in front of the HUD
	presentationLayer = std::make_shared<Node>();
	town()->add(presentationLayer, DEPTH);
	showEffect();
	return presentationLayer;
}

void OpenFunction::showEffect()
{
	if(queue.empty())
		return endOfShow();
	const auto nextFunction = std::max_element(queue.begin(), queue.end());
	const int id = *nextFunction;
	queue.erase(nextFunction);
	presentFunction({id, getOpenFunctionConf(id), std::make_shared<Node>()});
}

void OpenFunction::presentFunction(const Presented &function)
{
	constexpr int RAYS_EFFECT = 36;
	constexpr double SHRINKING_SECONDS = 0.1;
	functionsWithoutLesson.push_back(function.id);
	newIcons.insert({function.entry.group, function.entry.target});
	presentedIcons.push_back(function);
	setTouchesLocked(true);

	const Size window = the<Theatre>().visibleSize();
	function.node->setPosition(window.width / 2, window.height / 2);
	addBanner(*function.node, function.entry.isSkill());

	Node &icon = function.node->addNew<Node>();
	icon.add(SceneEffect::create(RAYS_EFFECT, {.removes = false}));
	if(const auto picture = createIconSprite(function.id, function.entry.icon))
		icon.add(picture);
	icon.setScale(2 * ICON_SCALE);
	icon.run(scaleTo(SHRINKING_SECONDS, ICON_SCALE));
	presentationLayer->add(function.node);
}

// When the banner has ended, the next function is presented.
void OpenFunction::addBanner(Node &presentation, bool isSkill)
{
	constexpr int BANNER_EFFECT = 202, FUNCTION_TEXT = 0, SKILL_TEXT = 1;
	const auto showText = [isSkill](Graph &banner) {
		if(Armature *figure = banner.getArmature())
			figure->showDisplay("wenzi", isSkill ? SKILL_TEXT : FUNCTION_TEXT);
	};
	const auto onEnded = [this, &presentation] { // the banner is removed together with `presentation`
		presentation.setVisible(false);
		showEffect();
	};
	const auto banner = SceneEffect::create(BANNER_EFFECT, {.onLoaded = showText, .onEnded = onEnded});
	banner->loadNow(); // otherwise the icon would be alone at first
	the<Theatre>().waitForPicturesInNextFrame();
	presentation.add(banner);
}

void OpenFunction::endOfShow()
{
	showing = false;
	for(auto &function : presentedIcons)
		flyToCorrespond(function);
	if(presentedIcons.empty())
		presentationLayer->remove();
}

void OpenFunction::flyToCorrespond(const Presented &function)
{
	constexpr float EASING = 12; // the icon starts slowly and then speeds up
	const Vec2 destination =
		presentationLayer->worldToLocal(town()->iconPosition(function.entry.group, function.entry.target));
	Node &icon = *function.node;
	icon.setVisible(true);
	icon.run(scaleTo(FLIGHT_SECONDS, 1 / ICON_SCALE));
	icon.run(sequence(ease(Ease::in, moveTo(FLIGHT_SECONDS, destination), EASING),
					  call([this, &icon] { onIconFlightEnded(icon); })));
}

void OpenFunction::onIconFlightEnded(Node &node)
{
	const auto isThisIcon = [&](const Presented &function) { return function.node.get() == &node; };
	const auto function = std::find_if(presentedIcons.begin(), presentedIcons.end(), isThisIcon);
	const IconGroup group = function->entry.group;
	presentedIcons.erase(function);
	node.remove();
	if(presentedIcons.empty())
		presentationLayer->remove();
	setTouchesLocked(false);
	town()->redrawIcons(group);
}

void OpenFunction::onTownLeft()
{
	for(auto &function : std::exchange(presentedIcons, {})) {
		queue.push_back(function.id);
		std::erase(functionsWithoutLesson, function.id);
	}
	showing = false;
	presentationLayer = nullptr;
	setTouchesLocked(false);
}

void OpenFunction::showOpenFuntionGuide(IconGroup group)
{
	for(int id : std::exchange(functionsWithoutLesson, {})) {
		const Entry entry = getOpenFunctionConf(id);
		if(entry.isSkill())
			cclog("-------no conf function_id:%d--------", id);
		else if(entry.group == group)
			the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, id);
		else
			functionsWithoutLesson.push_back(id); // its group will be drawn again later
	}
}

// Uses its own layer, since a screen that finishes loading would remove the lock of ScreenLock.
void OpenFunction::setTouchesLocked(bool on)
{
	const bool isLocked = touchBlocker != nullptr;
	if(on == isLocked)
		return;
	if(!on) {
		const auto oldBlocker = std::exchange(touchBlocker, nullptr);
		return oldBlocker->remove();
	}
	touchBlocker = std::make_shared<Node>();
	blockTouchesBehind(*touchBlocker);
	the<Theatre>().stage()->add(touchBlocker, LayerOrder::eULLockLayer);
}
