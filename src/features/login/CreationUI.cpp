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
constexpr float FRONT_HERO_X = 135, BACK_HERO_X = 115;
// HERO_STEPS: seconds in which a button or a bar slides to its place. BETWEEN_BARS: seconds from one bar to the next.
constexpr double HERO_STEPS = 0.4, BETWEEN_BARS = 0.1;
constexpr float BAR_SLIDE = 60;
constexpr int BARS = 4, PIPS = 5;

constexpr struct CareerOption {
	int career, gender;
	int ability[BARS];
} CAREER_OPTIONS[] = {{Career::eSpear, GenderType::Male, {3, 5, 4, 4}},
					  {Career::eSword, GenderType::Female, {4, 3, 5, 3}},
					  {Career::eFefan, GenderType::Male, {5, 4, 3, 5}}};
constexpr int CAREERS = std::size(CAREER_OPTIONS);

Node *findDescendant(Node *node, std::initializer_list<int> tags)
{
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
	Node *namePlace = findDescendant(layout->root().get(), {1000, 1100});
	name_box = &(namePlace ? *namePlace : *this).addNew<EditBox>(Size{200, 40}, TextStyle{.size = 20});
	name_box->name = "editName";
	name_box->setColors({255, 255, 255}, the<LayoutStyles>().color("dusk"));
	Node *heroPlace = findDescendant(layout->root().get(), {4000, 4100});
	hero = &(heroPlace ? *heroPlace : *this).addNew<HeroStage>(layout->root()->findChild(9000));
	onTouchRandomNameClicked();
	resizeStage();
	subscriptions.push_back(the<Event>().Register(ON_ROLE_REFUSED, [this] { hero->restoreFigures(); }));
	subscriptions.push_back(
		subscribeToKeys(*this, {{"return", [this] { onCreateRoleButtonClicked(); }},
								{"escape", [this] { onClickBacked(); }},
								{"tab", [this] { onTouchRandomNameClicked(); }},
								{"up", [this] { onBtnProfessionClicked(std::max(1, careerButton - 1)); }},
								{"down", [this] { onBtnProfessionClicked(std::min(CAREERS, careerButton + 1)); }}}));
	onBtnProfessionClicked(the<ShowRandom>().fromOneTo(CAREERS));
}

void CreationUI::resizeStage()
{
	scaleBlocksToScreen(*layout->root());
}

// ---------------------------------------------------------------- the career

void CreationUI::onBtnProfessionClicked(int tag)
{
	if(tag < 1 || tag > CAREERS)
		return;
	the<SoundManager>().playButtonClickEffect();
	careerButton = tag;
	chooseCareerSex(CAREER_OPTIONS[tag - 1].career, CAREER_OPTIONS[tag - 1].gender);
	for(int i = 1; i <= CAREERS; i++) {
		auto *item = dynamic_cast<MenuItem *>(layout->node("menuProfession").findChild(i));
		if(!item)
			continue;
		item->setSelected(i == tag);
		item->stopActions();
		item->run(ease(Ease::backOut, moveTo(HERO_STEPS, {i == tag ? FRONT_HERO_X : BACK_HERO_X, item->position().y})));
	}
}

void CreationUI::chooseCareerSex(int career, int gender)
{
	const RoleTpltRow &who = the<RoleTpltCfg>().getByCareerGender(career, gender);
	if(std::exchange(shownTemplate, who.id) == who.id)
		return;
	mCareer = career;
	mSex = gender;
	hero->showHero(who);
	updateNameAndPoetry(career);
	update_ability_by_career(career);
}

void CreationUI::updateNameAndPoetry(int career)
{
	constexpr int ART = 5100;
	if(Node *art = layout->root()->findChild(5000))
		for(int i = 1; i <= CAREERS; i++)
			if(Node *its = art->findChild(ART + i))
				its->setVisible(i == career);
}

void CreationUI::update_ability_by_career(int career)
{
	Node *bars = findDescendant(layout->root().get(), {7000, 1000});
	for(int i = 1; bars && i <= BARS; i++) {
		Node *bar = bars->findChild(i);
		if(!bar)
			continue;
		for(int pip = 1; pip <= PIPS; pip++)
			if(Node *light = bar->findChild(pip))
				light->setVisible(pip <= CAREER_OPTIONS[career - 1].ability[i - 1]);
		const Vec2 place{0, bar->position().y};
		bar->stopActions();
		bar->setPosition(place + Vec2{BAR_SLIDE, 0});
		bar->run(sequence(wait(BETWEEN_BARS * (i - 1)), ease(Ease::backOut, moveTo(HERO_STEPS, place))));
	}
}

// ---------------------------------------------------------------- the name

void CreationUI::onTouchRandomNameClicked()
{
	name_box->setText(createRandomName(mSex));
}

void CreationUI::onCreateRoleButtonClicked()
{
	the<SoundManager>().playButtonClickEffect();
	createRole();
	hero->stopVoice();
}

void CreationUI::createRole()
{
	const std::string wanted = trim(name_box->text());
	if(const char *fault = getNameErrorKey(wanted))
		return showFailMsg(text(fault));
	// Without a connection, do nothing. This screen opens again after the reconnect.
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return;
	hero->unloadFigures();
	the<LoginController>().createRole(mCareer, mSex, wanted);
	the<ScreenLock>().showLoadingEffect();
}

void CreationUI::onClickBacked()
{
	the<SoundManager>().playButtonClickEffect();
	hero->stopVoice();
	the<RoleController>().log_event(LogEventType::eReturnFromCreateRolePage);
	if(!the<LoginController>().getRoleList().empty()) {
		the<GameMgr>().gotoCharacterSelectScene();
	} else {
		the<LoginController>().leaveServer();
		the<GameMgr>().gotoLoginScene();
		// On the login screen, the player can change the store account without a restart of the game.
		the<PlatformSdk>().cancelEnterGame();
	}
}
