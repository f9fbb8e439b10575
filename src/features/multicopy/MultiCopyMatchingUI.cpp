/*
 * Lets the player mark difficulties of one level and starts or stops the search for a team with
 * them. A tap on the start button goes to the shared team dungeon controller, and the display
 * follows when matchingChanged fires and matchingState is read again. While the state is waiting,
 * a countdown runs and the shadows of running heroes are visible. Closing the screen stops the
 * search.
 */
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/multicopy/MultiCopyController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"
#include <cmath>

namespace {
constexpr int COUNTDOWN_SECONDS = 30; // the countdown then starts again
constexpr const char *DIFFICULTY_BUTTONS[] = {"menuItemNormalLv", "menuItemEliteLv", "menuItemHeroLv"};
}

void MultiCopyMatchingUI::initUI()
{
	// The state lives in the shared controller and can outlast this screen. If waiting were left
	// over from before, the first tap would stop a search instead of starting one.
	teamDungeons().matchingState = MatchingStateType::init;
	keepSubscription(teamDungeons().matchingChanged.connect([this] { onMatchingStateChanged(); }));
	onButton("onChangeMatchingStatus", [this] { startOrStopMatching(); });

	const TeamBarrierRow &easiestBarrier = *group.front();
	node<Label>("ttfBarrierName").setText(easiestBarrier.name);
	node<Sprite>("nodeImage").setFrame("images/headandhalf/head_" + std::to_string(easiestBarrier.image) + ".png");

	for(size_t i = 0; i < acceptedDifficulties.size(); i++) {
		auto &button = node<MenuItem>(DIFFICULTY_BUTTONS[i]);
		// A level with two barriers leaves the third button disabled, since group has no entry for
		// it.
		button.setEnabled(i < group.size());
		// difficulty counts from 1 and the array from 0: difficulty 2 marks index 1 and clears the
		// others.
		acceptedDifficulties[i] = int(i) == difficulty - 1;
		button.setSelected(acceptedDifficulties[i]);
		button.onTap = [this, i](int, MenuItem &tappedButton) {
			the<SoundManager>().playButtonClickEffect();
			acceptedDifficulties[i] = !acceptedDifficulties[i];
			tappedButton.setSelected(acceptedDifficulties[i]);
		};
	}
	showRunningHeroes();
}

bool MultiCopyMatchingUI::blocksInterruptions() const
{
	return teamDungeons().matchingState == MatchingStateType::waiting;
}

void MultiCopyMatchingUI::destroy(bool)
{
	teamDungeons().stopMatching();
}

void MultiCopyMatchingUI::startOrStopMatching()
{
	if(teamDungeons().matchingState == MatchingStateType::waiting)
		return teamDungeons().stopMatching();

	std::vector<int> barriers;
	// Index i stands for the same difficulty in both containers. The smaller size keeps both
	// accesses in range when the level has fewer than three barriers.
	for(size_t i = 0; i < std::min(group.size(), acceptedDifficulties.size()); i++) {
		if(acceptedDifficulties[i])
			barriers.push_back(group[i]->id);
	}
	if(barriers.empty())
		return showFailMsg(text("multiCopy.remind_select_hard_lv"));
	teamDungeons().startMatching(barriers);
}

void MultiCopyMatchingUI::onMatchingStateChanged()
{
	const bool isWaiting = teamDungeons().matchingState == MatchingStateType::waiting;
	node<Label>("ttfMatchingStatus").setText(text(isWaiting ? "multiCopy.stop_matching" : "multiCopy.start_matching"));
	node("nodeShadows").setVisible(isWaiting);
	ignoreImpatientTap(*dialog()); // a late second tap would stop the matchmaking, or start it again

	auto &countdown = node<Label>("ttfSeconds");
	// Without this, a second waiting state would add another countdown, and both would lower
	// secondsLeft.
	countdown.stopActions();
	secondsLeft = COUNTDOWN_SECONDS;
	if(isWaiting)
		countdown.run(forever(sequence(wait(1), call([this] { updateCountdown(); }))));
	else
		countdown.setText(std::to_string(COUNTDOWN_SECONDS) + text("common.second"));
}

void MultiCopyMatchingUI::updateCountdown()
{
	// Shown before it is lowered, so the label runs 30, 29 and so on down to 0, then 30 again. One
	// round takes 31 ticks.
	node<Label>("ttfSeconds").setText(std::to_string(secondsLeft) + text("common.second"));
	secondsLeft--;
	if(secondsLeft < 0)
		secondsLeft = COUNTDOWN_SECONDS;
}

// Makes the shadows of three heroes run past in an endless loop.
void MultiCopyMatchingUI::showRunningHeroes()
{
	constexpr double LOOP_SECONDS = 6;
	constexpr float MARGIN = 90; // the heroes run on beyond the edges
	constexpr Rgb SHADOW_COLOR{70, 24, 6};
	constexpr int SHADOW_OPACITY = 64;
	Node &shadows = node("nodeShadows");
	shadows.setVisible(false);

	const float distance = shadows.size().width + 2 * MARGIN;
	const auto careers = {Career::eSpear, Career::eSword, Career::eFefan};
	float startShare = 0; // share of the distance that is behind the hero at the start
	for(const int career : careers) {
		const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(career, 1).res_id);
		figure->runAnimation("run");
		shadows.add(figure);

		// The armature can still be missing after create, so colour and opacity have to wait for
		// it. The lambdas hold a raw pointer because the figure runs them itself; an owning
		// pointer would keep it alive through its own actions.
		const auto isLoaded = [hero = figure.get()] { return hero->getArmature() != nullptr; };
		const auto turnIntoShadow = [hero = figure.get()] {
			hero->getArmature()->setColor(SHADOW_COLOR);
			hero->getArmature()->setOpacity(SHADOW_OPACITY);
		};
		figure->run(sequence(waitUntil(isLoaded), call(turnIntoShadow)));

		const auto moveHero = [hero = figure.get(), distance, startShare](float elapsedShare) {
			// fmod brings a hero who passes the right end back to the left. With a width of 600
			// the distance is 780; a start share of 1/3 and 0.8 elapsed give 1.133, which wraps to
			// 0.133, so x is about 14.
			hero->setX(std::fmod(elapsedShare + startShare, 1.f) * distance - MARGIN);
		};
		figure->run(forever(animateValue(LOOP_SECONDS, 0, 1, moveHero)));
		// Three careers start at 0, 1/3 and 2/3 of the distance, which keeps them evenly spaced.
		startShare += 1.f / careers.size();
	}
}
