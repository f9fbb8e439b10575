/*
 * Lets the player pick a career and a name, and sends both to the server. Buttons and keys share
 * their handlers. onBtnProfessionClicked() moves the career buttons and calls chooseCareerSex(),
 * which stores the choice and updates the figure, the poem and the ability bars; the constructor
 * picks its random first career by the same path. createRole() checks the name and the connection
 * before it unloads the figures and sends the request, and ON_ROLE_REFUSED brings the figures back
 * for another try.
 */
#include "features/login/CreationUI.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/NewName.h"
#include "features/login/ScreenKeys.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"

namespace {
constexpr double SLIDE_SECONDS = 0.4; // how long a button or a bar slides to its place
constexpr int ABILITIES = 4;

// In the order of the buttons and of Career; both count from 1.
constexpr struct CareerOption {
	int career, gender;
	// How many of the five lights are lit in each ability bar.
	int abilities[ABILITIES];
} CAREER_OPTIONS[] = {{Career::eSpear, GenderType::Male, {3, 5, 4, 4}},
					  {Career::eSword, GenderType::Female, {4, 3, 5, 3}},
					  {Career::eFefan, GenderType::Male, {5, 4, 3, 5}}};
constexpr int CAREERS = std::size(CAREER_OPTIONS);
// Tag, career and array position must agree: onBtnProfessionClicked() looks up an option by tag -
// 1, update_ability_by_career() by career - 1. In another order, a career would show the abilities
// of a different one.
static_assert(Career::eSpear == 1 && Career::eSword == 2 && Career::eFefan == 3);

// Follows a path of tags through the layout. Returns null if a part of it is missing.
Node *findDescendant(Node *node, std::initializer_list<int> tags)
{
	// Once a step fails, `node` stays null for the remaining tags.
	for(const int tag : tags)
		node = node ? node->findChild(tag) : nullptr;
	return node;
}
}

CreationUI::CreationUI()
{
	the<RoleController>().log_event(LogEventType::eEnterCreateRolePage);

	setSize(the<Theatre>().visibleSize());
	layout = Layout::load("ui/chuangjue",
						  {{"onBtnProfessionClicked", [this](int tag, Node &) { onBtnProfessionClicked(tag); }},
						   {"onCreateRoleButtonClicked", [this](int, Node &) { onCreateRoleButtonClicked(); }},
						   {"onTouchRandomNameClicked", withClickSound([this] { onTouchRandomNameClicked(); })},
						   {"onClickBacked", [this](int, Node &) { onClickBacked(); }}});
	add(layout->root());

	Node *nameParent = findDescendant(layout->root().get(), {1000, 1100});
	// If the layout lacks the parent node, the box goes directly onto this screen. So `name_box`
	// is always set, and the other methods use it without a check. The same holds for `hero`
	// below.
	name_box = &(nameParent ? *nameParent : *this).addNew<EditBox>(Size{200, 40}, TextStyle{.size = 20});
	name_box->name = "editName";
	name_box->setColors({255, 255, 255}, the<LayoutStyles>().color("dusk"));
	constexpr int SILHOUETTES_TAG = 9000;
	Node *heroParent = findDescendant(layout->root().get(), {4000, 4100});
	hero = &(heroParent ? *heroParent : *this).addNew<HeroStage>(layout->root()->findChild(SILHOUETTES_TAG));
	// Needs `name_box`, so it can't move further up.
	onTouchRandomNameClicked();
	resizeStage();

	subscriptions.push_back(the<Event>().Register(ON_ROLE_REFUSED, [this] { hero->restoreFigures(); }));
	subscriptions.push_back(
		subscribeToKeys(*this, {{"return", [this] { onCreateRoleButtonClicked(); }},
								{"escape", [this] { onClickBacked(); }},
								{"tab", [this] { onTouchRandomNameClicked(); }},
								{"up", [this] { onBtnProfessionClicked(std::max(1, careerButton - 1)); }},
								{"down", [this] { onBtnProfessionClicked(std::min(CAREERS, careerButton + 1)); }}}));
	// Comes last because it uses the layout and the hero stage. It also gives `careerButton` its
	// first valid number, from which the arrow keys count.
	onBtnProfessionClicked(the<ShowRandom>().fromOneTo(CAREERS));
}

void CreationUI::resizeStage()
{
	scaleBlocksToScreen(*layout->root());
}

// ---------------------------------------------------------------- the career

void CreationUI::onBtnProfessionClicked(int tag)
{
	constexpr float SELECTED_X = 135, OTHER_X = 115;
	// Other tags would read outside CAREER_OPTIONS.
	if(tag < 1 || tag > CAREERS)
		return;
	the<SoundManager>().playButtonClickEffect();
	careerButton = tag;
	const CareerOption &option = CAREER_OPTIONS[tag - 1];
	chooseCareerSex(option.career, option.gender);

	for(int buttonTag = 1; buttonTag <= CAREERS; buttonTag++) {
		auto *button = dynamic_cast<MenuItem *>(layout->node("menuProfession").findChild(buttonTag));
		if(!button)
			continue;
		const bool isSelected = buttonTag == tag;
		button->setSelected(isSelected);
		// Stops an unfinished slide when the player switches quickly. The target x is fixed, so
		// the button still ends in the right place.
		button->stopActions();
		const Vec2 position{isSelected ? SELECTED_X : OTHER_X, button->position().y};
		button->run(ease(Ease::backOut, moveTo(SLIDE_SECONDS, position)));
	}
}

void CreationUI::chooseCareerSex(int career, int gender)
{
	const RoleTpltRow &roleTemplate = the<RoleTpltCfg>().getByCareerGender(career, gender);
	// Choosing the career on display again must not restart the voice, the moves and the bars.
	if(shownTemplate == roleTemplate.id)
		return;
	shownTemplate = roleTemplate.id;
	mCareer = career;
	mSex = gender;
	hero->showHero(roleTemplate);
	updateNameAndPoetry(career);
	update_ability_by_career(career);
}

void CreationUI::updateNameAndPoetry(int career)
{
	constexpr int PARENT_TAG = 5000, CHILD_TAG = 5100; // each child has the tag CHILD_TAG plus its career
	Node *parent = layout->root()->findChild(PARENT_TAG);
	if(!parent)
		return;
	// For career 2, the child with tag 5102 is shown, and 5101 and 5103 are hidden.
	for(int childCareer = 1; childCareer <= CAREERS; childCareer++)
		if(Node *nameAndPoem = parent->findChild(CHILD_TAG + childCareer))
			nameAndPoem->setVisible(childCareer == career);
}

void CreationUI::update_ability_by_career(int career)
{
	constexpr int MAX_POINTS = 5;
	constexpr double DELAY_BETWEEN_BARS = 0.1; // seconds
	constexpr float SLIDE_DISTANCE = 60;
	Node *bars = findDescendant(layout->root().get(), {7000, 1000});
	if(!bars)
		return;

	for(int index = 0; index < ABILITIES; index++) {
		Node *bar = bars->findChild(index + 1);
		if(!bar)
			continue;
		const int ability = CAREER_OPTIONS[career - 1].abilities[index];
		// With an ability of 3, lights 1 to 3 are shown and lights 4 and 5 are hidden.
		for(int point = 1; point <= MAX_POINTS; point++)
			if(Node *light = bar->findChild(point))
				light->setVisible(point <= ability);

		// The resting place is x = 0, not the current x, because an interrupted slide may have
		// left the bar anywhere on its way.
		const Vec2 position{0, bar->position().y};
		bar->stopActions();
		bar->setPosition(position + Vec2{SLIDE_DISTANCE, 0});
		// The bars start 0, 0.1, 0.2 and 0.3 seconds after the choice, so the last one arrives
		// after 0.7 seconds.
		bar->run(sequence(wait(DELAY_BETWEEN_BARS * index), ease(Ease::backOut, moveTo(SLIDE_SECONDS, position))));
	}
}

// ---------------------------------------------------------------- the name

void CreationUI::onTouchRandomNameClicked()
{
	// Runs only on request. A change of career leaves the name alone, so what the player typed
	// isn't lost.
	name_box->setText(createRandomName(mSex));
}

void CreationUI::onCreateRoleButtonClicked()
{
	the<SoundManager>().playButtonClickEffect();
	createRole();
	// Also silences the hero when createRole() returned early, for example because of a bad name.
	hero->stopVoice();
}

void CreationUI::createRole()
{
	const std::string roleName = trim(name_box->text());
	// Null means that the name is acceptable; otherwise the key leads to the message for the
	// player.
	if(const char *errorKey = getNameErrorKey(roleName))
		return showFailMsg(text(errorKey));
	// Without a connection, do nothing. This screen opens again after the reconnect.
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return;
	// Wait with this until nothing above can return any more: without a request there would be no
	// refusal to restore the figures, and the stage would stay empty.
	hero->unloadFigures();
	the<LoginController>().createRole(mCareer, mSex, roleName);
	// When the server refuses the role, LoginController::onRoleCreated() unlocks the screen again.
	the<ScreenLock>().showLoadingEffect();
}

void CreationUI::onClickBacked()
{
	the<SoundManager>().playButtonClickEffect();
	hero->stopVoice();
	the<RoleController>().log_event(LogEventType::eReturnFromCreateRolePage);
	// With existing roles, the connection stays open and the player returns to choosing one.
	// Without any, there is nothing to choose, so leaveServer() closes the connection and forgets
	// the role id before the login screen opens.
	if(!the<LoginController>().getRoleList().empty()) {
		the<GameMgr>().gotoCharacterSelectScene();
	} else {
		the<LoginController>().leaveServer();
		the<GameMgr>().gotoLoginScene();
		// On the login screen, the player can change the store account without a restart of the game.
		the<PlatformSdk>().cancelEnterGame();
	}
}
