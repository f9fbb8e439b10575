/*
 * Turns the role list of LoginController into slot buttons and lets one of the roles enter the
 * game. The slot buttons, the arrow keys and the constructor go through selectSlot(), which sets
 * the selected player, the hero on the stage and the state of the enter button. Entering takes two
 * steps: onClickEnterGamed() starts an effect, and enterGame() runs when it ends, with the player
 * selected at that moment. A login timeout restores the figures and the button for another try.
 */
#include "features/login/ChooseRoleUI.h"
#include "app/GameMgr.h"
#include "app/update/UpdateController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/ScreenKeys.h"
#include "net/GameSocket.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"

namespace {
constexpr const char *NAME = "ChooseRoleUI";

// The result lacks its ending: showRoleSlot() appends "_Normal.png" or "_Selected.png". A career
// other than the two tested here gets the last portrait.
std::string getPortraitFrame(int career)
{
	if(career == Career::eSword)
		return "chuangjue_jiyingn";
	if(career == Career::eFefan)
		return "chuangjue_yushengtoxiang";
	return "chuangjue_bazhuntoxiang";
}

// Slots count from 1, so slot 2 is roles[1]. With a single role, slots 2 and 3 give null, which
// means free. The pointer leads into the session's list, so don't keep it: a new role list
// invalidates it.
const DATA_ROLE10001 *findRole(int slot)
{
	const auto &roles = the<LoginController>().getRoleList();
	return slot <= static_cast<int>(roles.size()) ? &roles[slot - 1] : nullptr;
}
}

ChooseRoleUI::ChooseRoleUI()
{
	name = NAME;
	setSize(the<Theatre>().visibleSize());
	layout = Layout::load("ui/xuanjue", {{"onClickEnterGamed", [this](int, Node &) { onClickEnterGamed(); }}});
	add(layout->root());

	constexpr int SILHOUETTES_TAG = 4000;
	hero = &layout->node("roleContainer").addNew<HeroStage>(layout->root()->findChild(SILHOUETTES_TAG));
	enterButton = &layout->node<MenuItem>("btnEnter");
	for(int slot = 1; slot <= SLOTS; slot++)
		showRoleSlot(slot);
	resizeStage();

	// Undoes what onClickEnterGamed() and enterGame() did: the button was disabled and the figures
	// were unloaded.
	subscriptions.push_back(the<Event>().Register(ON_LOGIN_TIMEOUT, [this] {
		hero->restoreFigures();
		enterButton->setEnabled(true);
	}));

	// The key doesn't pass through the button, so it has to check the button's state itself.
	// Otherwise a second press would start a second effect.
	const auto enterIfEnabled = [this] {
		if(enterButton->isEnabled())
			onClickEnterGamed();
	};
	subscriptions.push_back(
		subscribeToKeys(*this, {{"return", enterIfEnabled},
								{"up", [this] { selectSlot(std::max(1, selectedSlot - 1)); }},
								{"down", [this] { selectSlot(std::min(SLOTS, selectedSlot + 1)); }}}));

	// The callbacks capture this screen, so they must not outlive its time on the stage.
	onLeft = [this] { subscriptions.clear(); };
	constexpr bool SILENT = true;
	// `selectedSlot` is still 0, so this counts as a change and sets up the hero and the button.
	selectSlot(1, SILENT);
}

bool ChooseRoleUI::isOpen()
{
	const Stage *stage = the<Theatre>().stage();
	return stage && stage->find(NAME);
}

void ChooseRoleUI::resizeStage()
{
	scaleBlocksToScreen(*layout->root());
}

void ChooseRoleUI::showRoleSlot(int slot)
{
	constexpr int INFO_TAG = 1, NAME_TAG = 1, LEVEL_TAG = 2; // the labels are children of the info
	const DATA_ROLE10001 *role = findRole(slot);
	Node &slotNode = layout->node("node" + std::to_string(slot));
	if(Node *info = slotNode.findChild(INFO_TAG)) {
		info->setVisible(role);
		if(auto *label = dynamic_cast<Label *>(info->findChild(NAME_TAG)); label && role)
			label->setText(role->name);
		if(auto *label = dynamic_cast<Label *>(info->findChild(LEVEL_TAG)); label && role)
			label->setText(levelText(role->level));
	}

	std::string frame = "chuangjue_weizhi.png", selectedFrame = frame;
	if(role) {
		frame = getPortraitFrame(role->career) + "_Normal.png";
		selectedFrame = getPortraitFrame(role->career) + "_Selected.png";
	}
	// Without the picture, buttons[slot] stays null, which selectSlot() allows for.
	if(!the<Frames>().find(frame))
		return;
	const auto button = std::make_shared<MenuItem>(frame, selectedFrame);
	button->name = "menuItem" + std::to_string(slot);
	button->tag = slot;
	button->onTap = [this](int tag, MenuItem &) { selectSlot(tag); };
	slotNode.add(button, -1);
	buttons[slot] = button.get();
}

void ChooseRoleUI::selectSlot(int slot, bool silent)
{
	constexpr float SELECTED_X = 120, OTHER_X = 100;
	constexpr double SLIDE_SECONDS = 0.4;
	if(!silent)
		the<SoundManager>().playButtonClickEffect();

	for(int i = 1; i <= SLOTS; i++) {
		const bool isSelected = i == slot;
		if(buttons[i])
			buttons[i]->setSelected(isSelected);
		Node &slotNode = layout->node("node" + std::to_string(i));
		// Ends a slide that is still running, so that two moves don't compete for the same node.
		slotNode.stopActions();
		const Vec2 position{isSelected ? SELECTED_X : OTHER_X, slotNode.position().y};
		slotNode.run(ease(Ease::backOut, moveTo(SLIDE_SECONDS, position)));
	}

	// Choosing the same slot again repeats the slide above, but doesn't restart the hero and its
	// voice.
	if(selectedSlot == slot)
		return;
	selectedSlot = slot;
	const DATA_ROLE10001 *role = findRole(slot);
	selectedPlayer = role ? role->player_id : ObjId();
	// While the entering effect plays, the button stays disabled even if another role is chosen.
	enterButton->setEnabled(role && enteringEffect.expired());
	if(role)
		hero->showHero(the<RoleTpltCfg>().getByCareerGender(role->career, role->gender));
	else
		the<GameMgr>().gotoCreationScene();
}

void ChooseRoleUI::onClickEnterGamed()
{
	constexpr int ENTERING_EFFECT = 1211;
	the<SoundManager>().playButtonClickEffect();
	enterButton->setEnabled(false);
	hero->stopVoice();
	const auto effect = SceneEffect::create(ENTERING_EFFECT, {.onEnded = whileAlive(*this, [this] { enterGame(); })});
	enteringEffect = effect;
	hero->add(effect);
}

void ChooseRoleUI::enterGame()
{
	// The selection may have moved to a free slot while the effect was playing.
	if(!selectedPlayer)
		return;
	// Without a connection, do nothing. This screen opens again after the reconnect.
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return;
	hero->unloadFigures();
	the<ScreenLock>().showLoadingEffect(LoginController::login_timeout);
	// The player is captured by value, so the login uses the role that was selected before the
	// version check.
	the<UpdateController>().check_version_before_connect(
		whileAlive(*this, [player = selectedPlayer] { the<LoginController>().gameLogin(player); }));
}
