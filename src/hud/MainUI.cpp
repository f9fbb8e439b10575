/*
 * Builds the town screen, connects its buttons, the gamepad and the features' events, and slides
 * its blocks away and back. The constructor records where each block rests and hides, attaches the
 * handlers, draws everything once and then subscribes to events. Later events redraw just the part
 * they concern: redrawIcons renews a group of icons, while updateNoticeMarks only changes marks on
 * icons that exist. The subscriptions last until onRemoved.
 */
#include "hud/MainUI.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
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
constexpr double SLIDE_SECONDS = 0.2; // for the blocks that slide in or out
constexpr double PRESENTATION_DELAY = 0.2; // seconds until new functions are presented

constexpr struct {
	int tag;
	Vec2 slideDistance; // when a dialog opens
} BLOCKS[] = {{1000, {-200, 200}}, {2000, {200, 200}},	 {3000, {200, -200}},
			  {4000, {0, -200}},   {5000, {-200, -200}}, {6000, {0, 200}}};
constexpr int BOTTOM_BAR_TAG = 4000; // this block also slides away when the ring unfolds

// The tags of the nodes that contain the groups of icons.
constexpr struct GroupPlace {
	IconGroup group;
	int blockTag, nodeTag;
} GROUPS[] = {{IconGroup::modules, 3000, 3300}, {IconGroup::misc, 1000, 1100}, {IconGroup::functions, 2000, 2200}};
}

// The base class is built before the members, so `ring` and `misc` can already look up their nodes
// here.
MainUI::MainUI()
	: Hud("ui/MainUI"),
	  ring(groupNode(IconGroup::modules), node("expanseBtn"), node("sprShade"), blockWithTag(BOTTOM_BAR_TAG)),
	  misc(groupNode(IconGroup::misc)), offers(*this)
{
	const float scale = the<GameMgr>().getScaleFactor();
	for(auto &[tag, slideDistance] : BLOCKS) {
		Node &block = blockWithTag(tag);
		// The current position counts as the resting place, so this must run before anything
		// slides. With a scale factor of 2, the block with tag 1000 hides at an offset of (-400,
		// 400).
		blocks.push_back({&block, block.position(), block.position() + slideDistance * scale});
	}
	constexpr int JOYSTICK_BLOCK_TAG = 5000, JOYSTICK_TAG = 5100;
	mJoystick = &blockWithTag(JOYSTICK_BLOCK_TAG).requireChild(JOYSTICK_TAG).addNew<Joystick>();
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

	// Captures nothing and looks the HUD up on each call, so the callback may outlive this object.
	// Without a town HUD it does nothing.
	the<UIMgr>().fadeTownHud = [](bool out) {
		MainUI *town = the<Huds>().get<MainUI>();
		if(!town)
			return;
		if(out)
			town->fadeOut();
		else
			town->fadeIn();
	};
	if(the<UIMgr>().isTownCovered()) // the player returns to a screen that is still open
		fadeOut();

	const auto presentNews = [] {
		the<SkillController>().check_skill_activate_notice();
		the<RoleController>().check_pending_open_function();
		the<OpenFunction>().scheduleShow();
	};
	run(sequence(wait(PRESENTATION_DELAY), call(presentNews)));
}

void MainUI::onRemoved()
{
	// Most of the callbacks capture this object, so they are disconnected before the rest is taken
	// down.
	subscriptions.clear();
	the<OpenFunction>().onTownLeft();
	Hud::onRemoved();
}

// ---------------------------------------------------------------- controls

void MainUI::setButtonHandlers()
{
	constexpr int ATTRIBUTES_TAB = 2, STRATEGY_TAB = 2;
	constexpr int NO_FUNCTION = 0;
	// The handler outlives this call and therefore copies its values. Of `screen` it copies only
	// the pointer, so pass a literal or another string that lives as long as the button.
	const auto openOnTap = [this](const char *button, const char *screen, std::optional<int> tab = {}) {
		node<MenuItem>(button).onTap = [=](int, MenuItem &) { openFunctionFromTown(NO_FUNCTION, screen, tab); };
	};
	openOnTap("btnHead", "CharacterUI", ATTRIBUTES_TAB);
	openOnTap("btnPower", "TargetUI", STRATEGY_TAB);
	openOnTap("btnRecharge", RechargeUI::NAME, RechargeUI::FROM_TOWN);
	openOnTap("btnMoneyExchange", "CampBankUI");
	openOnTap("btnAddStrength", "BuyPsUI");
	openOnTap("btnChat", "ChatUI");
	openOnTap("btnFunctions", "MainUIEntry");
	openOnTap("menuItemRecommendFriends", "RecommendFriendsUI");

	node<MenuItem>("btnAnnounce").onTap = [](int, MenuItem &) {
		stopHeroToOpenScreen();
		WebNoticeUI::showDlg(the<GameCfg>().game_web_notice_url);
	};
	node<MenuItem>("expanseBtn").onTap = [this](int, MenuItem &) { ring.foldOrUnfold(); };

	// Shows when stamina recovers, while the player holds the button.
	auto &stamina = node<PushButton>("btnCheckStrength");
	// Each stage except `down` closes the window, even `movedIn`, so sliding back onto the button
	// doesn't open it again.
	stamina.onTouchStage = [&stamina](PushButton::TouchStage stage) {
		if(stage == PushButton::TouchStage::down)
			BuyPsUI::showDlg(getNodeWorldSpaceRect(stamina).middle());
		else
			BuyPsUI::closeDlgWithAnimate();
	};
	node<PushButton>("btnTask").onTouchStage = [this](PushButton::TouchStage stage) { onTaskTouched(stage); };
}

// Keeps the task shrunk while the finger is on the button. Only a release inside it follows the
// task; sliding off just restores the size.
void MainUI::onTaskTouched(PushButton::TouchStage stage)
{
	using enum PushButton::TouchStage;
	constexpr float PRESSED_SCALE = 0.8f;
	if(stage == down)
		the<SoundManager>().playButtonClickEffect();
	const bool isPressed = stage == down || stage == movedIn;
	node("nodeTask").setScale(isPressed ? PRESSED_SCALE : 1);
	if(stage == upInside)
		followCurrentTask();
}

// Gets the full set of held buttons and finds new presses by comparing it with the previous call.
// A dialog with an NPC has first claim on buttonBack, and buttonB continues that dialog if there
// is one, or else follows the current task.
void MainUI::updateGamepad(const std::set<std::string> &pressed)
{
	// Replaced before the early return below; otherwise a held buttonBack would count as newly
	// pressed again in the next call.
	const auto oldPressed = std::exchange(mLastGamepadState, pressed);
	const auto isNewlyPressed = [&](const char *key) { return pressed.contains(key) && !oldPressed.contains(key); };
	NpcDialog *npcDialog = NpcDialog::getBuiltInstance();
	if(npcDialog && isNewlyPressed("buttonBack"))
		return NpcDialog::hideDlg();

	// buttonX switches the selection of icons on and off, while buttonBack can only switch it off.
	if(isNewlyPressed("buttonX") || (isSelectingIcons && isNewlyPressed("buttonBack"))) {
		isSelectingIcons = !isSelectingIcons;
		if(isSelectingIcons)
			focus.showHighlight(*this);
		else
			focus.hideHighlight();
	}
	// During the selection the joystick gets an empty set, so it reports held direction keys as
	// released. It still has to be updated, because touches are also handled there.
	const std::set<std::string> none;
	mJoystick->updateGamepadState(isSelectingIcons ? none : pressed);
	if(isSelectingIcons)
		focus.update(*this, pressed);

	if(!isNewlyPressed("buttonB"))
		return;
	if(npcDialog)
		npcDialog->continueTask();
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
		// Must follow onNumChange, which removes the glow at a count of 0. This puts it back on
		// Misc_Activities if an event is live there.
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
	// The result is used without a check for the end, so each IconGroup needs an entry in GROUPS.
	const auto place = std::ranges::find(GROUPS, group, &GroupPlace::group);
	return blockWithTag(place->blockTag).requireChild(place->nodeTag);
}

Vec2 MainUI::iconPosition(IconGroup group, int icon) const
{
	Vec2 position; // all functions of the grid share one icon
	if(group == IconGroup::modules)
		position = ring.getLandingPosition(icon);
	else if(group == IconGroup::misc)
		position = misc.iconPosition(icon);
	// A misc icon that isn't shown also leads to the origin of its group, since MiscArea returns
	// (0, 0) for it.
	return groupNode(group).localToWorld(position);
}

void MainUI::redrawIcons(IconGroup group)
{
	::redraw(groupNode(group), [&] {
		if(group == IconGroup::modules)
			ring.updateModuleInfo();
		if(group == IconGroup::misc) {
			// Numbers and notices are children of the icons, so the icons have to be built first.
			misc.updateMiscInfo();
			misc.check_misc_num();
		}
		updateNoticeMarks(group);
	});

	auto &openFunction = the<OpenFunction>();
	// New icons get their glow after the rebuild, which would have removed it along with the old
	// icons. The tag of an icon is its index within the group.
	const Node *icons = groupNode(group).findChild(ICON_GROUP_TAG);
	if(icons && group != IconGroup::functions) // the grid of functions marks its new icons itself
		for(Node *icon : icons->children())
			if(openFunction.removeFromNewIcons(group, icon->tag))
				showGlow(*icon, true);
	openFunction.showOpenFuntionGuide(group);
}

void MainUI::redrawAllIcons()
{
	for(auto &place : GROUPS)
		redrawIcons(place.group);
}

// Refreshes marks without rebuilding icons. The functions have a single button in town, so its two
// marks stand for the whole grid.
void MainUI::updateNoticeMarks(IconGroup group)
{
	if(group == IconGroup::modules)
		return ring.check_module_notice();
	if(group == IconGroup::misc)
		return misc.check_misc_notice();

	const auto notice = getFunctionGridNotice();
	constexpr int GRID_BUTTON_TAG = 1;
	Node &button = groupNode(group).requireChild(GRID_BUTTON_TAG);
	showNotice(button, notice.needsAttention);
	showGlow(button, notice.hasLiveEvent);
}

// ---------------------------------------------------------------- hiding icons during dialogs and guides

void MainUI::fadeOut()
{
	for(auto &block : blocks) {
		block.node->stopActions();
		// Hide the blocks at the end, since the unfolded ring would still be visible.
		block.node->run(sequence(moveTo(SLIDE_SECONDS, block.hiddenPosition), hide()));
	}
}

void MainUI::fadeIn()
{
	for(auto &block : blocks) {
		// Also cancels the hide() of a fadeOut that is still running. Otherwise a block could
		// return and then vanish when that sequence ends.
		block.node->stopActions();
		block.node->setVisible(true);
		// While the ring is unfolded, the bottom bar keeps its hidden position. It has been made
		// visible all the same, so moving it back later is enough to show it.
		const bool isCoveredByRing = block.node->tag == BOTTOM_BAR_TAG && !ring.isFolded();
		if(!isCoveredByRing)
			block.node->run(moveTo(SLIDE_SECONDS, block.visiblePosition));
	}
}

void MainUI::set_icon_visible_for_guide(bool on)
{
	// Whatever the last call hid is shown first, even if `on` is false again. The list is thereby
	// emptied and built anew, so no icon is entered twice.
	for(Node *icon : std::exchange(hiddenForGuide, {}))
		icon->setVisible(true);
	if(on)
		return;

	for(Node *icon : {&groupNode(IconGroup::misc), &node("menuAdjustIcons"), node("btnFunctions").parent(),
					  &node("menuItemRecommendFriends"), &node("nodeFirstRecharge")}) {
		// An icon that is already hidden for another reason stays off the list, or the next call
		// would show it. The list holds plain pointers, so icons that a redraw replaces must not
		// be added.
		if(!icon->visible())
			continue;
		icon->setVisible(false);
		hiddenForGuide.push_back(icon);
	}
}
