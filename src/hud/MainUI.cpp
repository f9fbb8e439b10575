#include "hud/MainUI.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/chat/LatestChat.h"
#include "features/main/PlayingMethodController.h"
#include "features/recharge/RechargeUI.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/skill/SkillController.h"
#include "features/system/WebNoticeUI.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "hud/FunctionNotice.h"
#include "hud/Huds.h"
#include "hud/IconMarks.h"
#include "hud/Joystick.h"
#include "hud/NoticeEvents.h"
#include "hud/TaskTracker.h"
#include "hud/TownIcon.h"
#include "hud/TownStatus.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
// SLIDE: seconds in which the blocks slide in or out. A_MOMENT: seconds until new functions are presented.
constexpr double SLIDE = 0.2, A_MOMENT = 0.2;
constexpr float PRESSED_SCALE = 0.8f;
constexpr int ATTRIBUTES = 2, STRATEGY = 2; // first tab to show: ATTRIBUTES in CharacterUI, STRATEGY in TargetUI

constexpr struct {
	int tag;
	Vec2 away; // how far it slides away when a dialog opens
} BLOCKS[] = {{1000, {-200, 200}}, {2000, {200, 200}},	 {3000, {200, -200}},
			  {4000, {0, -200}},   {5000, {-200, -200}}, {6000, {0, 200}}};
constexpr int BAR_TAG = 4000; // tag of the bar at the bottom, which slides away when the ring unfolds

constexpr struct Place {
	IconGroup group;
	int block, area;
} GROUPS[] = {{IconGroup::modules, 3000, 3300}, {IconGroup::misc, 1000, 1100}, {IconGroup::functions, 2000, 2200}};
}

MainUI::MainUI()
	: Hud("ui/MainUI"),
	  ring(groupNode(IconGroup::modules), node("expanseBtn"), node("sprShade"), blockWithTag(BAR_TAG)),
	  misc(groupNode(IconGroup::misc)), offers(*this)
{
	const float scale = the<GameMgr>().getScaleFactor();
	for(auto &[tag, away] : BLOCKS) {
		Node *its = &blockWithTag(tag);
		blocks.push_back({its, its->position(), its->position() + away * scale});
	}
	mJoystick = &blockWithTag(5000).requireChild(5100).addNew<Joystick>();
	Node &chat = node("nodeChat");
	chat.addNew<LatestChat>(chat.size());
	setButtonHandlers();
	updateMainRoleHeadImg();
	updateRoleInfo(*this);
	updateTaskInfo(*this);
	redrawAllIcons();
	offers.update();
	offers.checkRecommendFriends(false);
	the<PlayingMethodController>().requestTimes();
	subscribeToEvents();
	the<UIMgr>().fadeTownHud = [](bool out) {
		if(MainUI *town = the<Huds>().get<MainUI>())
			out ? town->fadeOut() : town->fadeIn();
	};
	if(the<UIMgr>().isTownCovered()) // the player returns to a screen that is still open
		fadeOut();
	run(sequence(wait(A_MOMENT), call([] {
					 the<SkillController>().check_skill_activate_notice();
					 the<RoleController>().check_pending_open_function();
					 the<OpenFunction>().presentNewFunctions();
				 })));
}

void MainUI::onRemoved()
{
	subscriptions.clear();
	the<OpenFunction>().onTownLeft();
	Hud::onRemoved();
}

// ---------------------------------------------------------------- controls

void MainUI::setButtonHandlers()
{
	const auto opens = [this](const char *button, const char *screen, std::optional<int> number = {}) {
		node<MenuItem>(button).onTap = [=](int, MenuItem &) { openFunctionFromTown(0, screen, number); };
	};
	opens("btnHead", "CharacterUI", ATTRIBUTES);
	opens("btnPower", "TargetUI", STRATEGY);
	opens("btnRecharge", RechargeUI::NAME, RechargeUI::FROM_TOWN);
	opens("btnMoneyExchange", "CampBankUI");
	opens("btnAddStrength", "BuyPsUI");
	opens("btnChat", "ChatUI");
	opens("btnFunctions", "MainUIEntry");
	opens("menuItemRecommendFriends", "RecommendFriendsUI");
	node<MenuItem>("btnAnnounce").onTap = [](int, MenuItem &) {
		stopHeroToOpenScreen();
		WebNoticeUI::showDlg(the<GameCfg>().game_web_notice_url);
	};
	node<MenuItem>("expanseBtn").onTap = [this](int, MenuItem &) { ring.foldOrUnfold(); };
	auto &stamina = node<PushButton>("btnCheckStrength");
	stamina.onTouchStage = [&stamina](PushButton::TouchStage what) {
		if(what == PushButton::TouchStage::down)
			BuyPsUI::showDlg(getNodeWorldSpaceRect(stamina).middle());
		else
			BuyPsUI::closeDlgWithAnimate();
	};
	node<PushButton>("btnTask").onTouchStage = [this](PushButton::TouchStage what) {
		using enum PushButton::TouchStage;
		if(what == down)
			the<SoundManager>().playButtonClickEffect();
		node("nodeTask").setScale(what == down || what == movedIn ? PRESSED_SCALE : 1);
		if(what == upInside)
			followCurrentTask();
	};
}

void MainUI::updateGamepad(const std::set<std::string> &pressed)
{
	const auto before = std::exchange(mLastGamepadState, pressed);
	const auto fresh = [&](const char *key) { return pressed.contains(key) && !before.contains(key); };
	if(fresh("buttonX") || (isSelectingIcons && fresh("buttonBack"))) {
		isSelectingIcons = !isSelectingIcons;
		isSelectingIcons ? focus.showHighlight(*this) : focus.hideHighlight();
	}
	const std::set<std::string> none;
	mJoystick->updateGamepadState(isSelectingIcons ? none : pressed);
	if(isSelectingIcons)
		focus.update(*this, pressed);
	if(!fresh("buttonB"))
		return;
	if(NpcDialog *talk = NpcDialog::getBuiltInstance())
		talk->continueTask();
	else
		followCurrentTask();
}

void MainUI::onHeroBodyChanged(bool changesPortrait)
{
	if(changesPortrait)
		updateMainRoleHeadImg();
}

// ---------------------------------------------------------------- events

void MainUI::subscribeToEvents()
{
	subscribeTo(ON_ROLE_ATTR_UPDATED, [this] { updateRoleInfo(*this); });
	subscribeTo(ON_MAINUI_MISC_INFO_CHANGE, [this] { redrawIcons(IconGroup::misc); });
	subscribeTo(ON_TASK_STATUS_CHANGE, [this] { updateTaskInfo(*this); });
	subscribeTo(ON_FUNCTION_OPEN, [](int id) { the<OpenFunction>().showOpenFunctionEffect(id); });
	subscribeTo(ON_SKILL_ACTIVATABLE_NOTICE, [](int skill) { the<OpenFunction>().showOpenFunctionEffect(skill); });
	subscribeTo(ON_FUNCTION_STATUS_CHANGE, [this] { redrawAllIcons(); });
	subscribeTo(MAINUI_MISC_NUM_CHANGE, [this](int icon, int count) {
		misc.onNumChange(icon, count);
		misc.check_misc_notice();
	});
	subscribeTo(ON_CHECK_NOTICE_UPDATE, [this] { updateNoticeMarks(IconGroup::modules); });
	subscribeTo(ON_CHECK_FUNCTION_NOTICE_UPDATE, [this] {
		updateNoticeMarks(IconGroup::functions);
		updateNoticeMarks(IconGroup::modules); // the icon for tasks is in the ring
	});
	for(auto event : {ON_TEAM_DUNGEON_INVITATION_STATUS, ON_ABYSS_INVITE_RECEIVED, ON_TEAM_3V3_INVITATION_STATUS,
					  ON_CAMPWAR_ASSIST_INVITATION, ON_ONE_YUAN_ACTIVITY_STATUS, ON_TEN_YUAN_ACTIVITY_STATUS,
					  ON_UPDATE_FIRSTRECHARGE_STATE})
		subscribeTo(event, [this] { offers.update(); });
	subscribeTo(ON_RECOMMEND_FRIENDS, [this](int flag) { offers.checkRecommendFriends(flag == 1); });
}

// ---------------------------------------------------------------- groups of icons

Node &MainUI::groupNode(IconGroup group) const
{
	const auto it = std::ranges::find(GROUPS, group, &Place::group);
	return blockWithTag(it->block).requireChild(it->area);
}

Vec2 MainUI::iconPosition(IconGroup group, int icon) const
{
	const Vec2 place = group == IconGroup::modules ? ring.iconPosition(icon)
					   : group == IconGroup::misc  ? misc.iconPosition(icon)
												   : Vec2();
	return groupNode(group).localToWorld(place);
}

void MainUI::redrawIcons(IconGroup group)
{
	::redraw(groupNode(group), [&] {
		if(group == IconGroup::modules)
			ring.updateModuleInfo();
		if(group == IconGroup::misc) {
			misc.updateMiscInfo();
			misc.check_misc_num();
		}
		updateNoticeMarks(group);
	});
	auto &opened = the<OpenFunction>();
	// The grid of functions marks its new icons itself.
	if(Node *icons = groupNode(group).findChild(1); icons && group != IconGroup::functions)
		for(Node *icon : icons->children())
			if(opened.removeFromNewIcons(group, icon->tag))
				showGlow(*icon, true);
	opened.showOpenFuntionGuide(group);
}

void MainUI::redrawAllIcons()
{
	for(auto &it : GROUPS)
		redrawIcons(it.group);
}

void MainUI::updateNoticeMarks(IconGroup group)
{
	if(group == IconGroup::modules)
		return ring.check_module_notice();
	if(group == IconGroup::misc)
		return misc.check_misc_notice();
	const auto notice = getFunctionGridNotice();
	Node &button = groupNode(group).requireChild(1);
	showNotice(button, notice.needsAttention);
	showGlow(button, notice.hasLiveEvent);
}

// ---------------------------------------------------------------- hiding icons during dialogs and guides

void MainUI::fadeOut()
{
	for(auto &it : blocks) {
		it.node->stopActions();
		// Hide the blocks at the end, since the unfolded ring would still be visible.
		it.node->run(sequence(moveTo(SLIDE, it.away), hide()));
	}
}

void MainUI::fadeIn()
{
	for(auto &it : blocks) {
		it.node->stopActions();
		it.node->setVisible(true);
		if(it.node->tag != BAR_TAG || ring.isFolded())
			it.node->run(moveTo(SLIDE, it.home));
	}
}

void MainUI::set_icon_visible_for_guide(bool on)
{
	for(Node *icon : std::exchange(hiddenForGuide, {}))
		icon->setVisible(true);
	if(on)
		return;
	for(Node *icon : {&groupNode(IconGroup::misc), &node("menuAdjustIcons"), node("btnFunctions").parent(),
					  &node("menuItemRecommendFriends"), &node("nodeFirstRecharge")})
		if(icon->visible()) {
			icon->setVisible(false);
			hiddenForGuide.push_back(icon);
		}
}
