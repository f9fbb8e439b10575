/*
 * Switches between three stacked portraits and keeps the button's text in step with the state of
 * the search. show sets the state and restarts the waiting time; update then animates the
 * portraits and the countdown, but only while waiting. The countdown is mere display: nothing here
 * ends the search when it reaches 0.
 */
#include "features/duel/Matching.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/Portraits.h"

namespace {
const char *getButtonText(MatchingStateType::Value state)
{
	switch(state) {
	case MatchingStateType::init: return "start_matching";
	case MatchingStateType::waiting: return "stop_matching";
	default: return "wait_fight_result";
	}
}
}

std::shared_ptr<Sprite> createHalfPortrait(int career, int gender)
{
	const auto portrait = std::make_shared<Sprite>(getRolePortraitFiles(career, gender).half);
	portrait->setAnchor({0.5f, 0});
	return portrait;
}

Matching::Matching(Label &button, std::string texts) : button(button), texts(std::move(texts))
{
	// The career and gender of each portrait
	const std::pair<int, int> HEROES[] = {
		{Career::eSpear, GenderType::Male}, {Career::eSword, GenderType::Female}, {Career::eFefan, GenderType::Male}};
	// The order matters: show finds a portrait by career minus 1.
	for(size_t i = 0; i < portraits.size(); i++) {
		const auto portrait = createHalfPortrait(HEROES[i].first, HEROES[i].second);
		// createHalfPortrait delivers a portrait that looks right, so it is mirrored to look left.
		portrait->setMirrored(true);
		portraits[i] = portrait.get();
		add(portrait);
	}
	showPortrait(0, IN_SHADOW);
	enableUpdates(true);
}

void Matching::showPortrait(int index, Rgb tint)
{
	for(int i = 0; i < std::ssize(portraits); i++) {
		portraits[i]->setVisible(i == index);
		portraits[i]->setColor(tint);
	}
}

void Matching::show(MatchingStateType::Value newState, int opponentCareer)
{
	constexpr Rgb LIT{255, 255, 255};
	state = newState;
	secondsWaited = 0;
	button.setText(text(texts + getButtonText(state)));

	if(state == MatchingStateType::waiting) {
		showPortrait(0, IN_SHADOW);
	} else if(state == MatchingStateType::playing) {
		// Careers 1 to 3 become indices 0 to 2. Values outside are clamped, so 0 shows the first
		// portrait and 5 the last.
		showPortrait(std::clamp(opponentCareer, 1, int(portraits.size())) - 1, LIT);
	} else {
		for(Sprite *portrait : portraits) // the one that was shown last stays visible
			portrait->setColor(IN_SHADOW);
	}
}

void Matching::update(double dt)
{
	constexpr double SECONDS_PER_PORTRAIT = 0.1;
	constexpr int COUNTDOWN_START = 30; // after 0, the countdown begins again
	if(state != MatchingStateType::waiting)
		return;

	const int fullSecondsBefore = secondsWaited;
	secondsWaited += dt;
	// After 0.45 seconds, four intervals have passed, and 4 % 3 selects the portrait with index 1.
	showPortrait(int(secondsWaited / SECONDS_PER_PORTRAIT) % portraits.size(), IN_SHADOW);

	const bool isNewSecond = int(secondsWaited) > fullSecondsBefore;
	if(isNewSecond) {
		// The number appears after the first full second: 0 seconds before gives 30, 30 gives 0,
		// and 31 gives 30 again.
		const int displayedSeconds = COUNTDOWN_START - fullSecondsBefore % (COUNTDOWN_START + 1);
		button.setText(text(texts + "stop_matching") + "(" + std::to_string(displayedSeconds) + ")");
	}
}
