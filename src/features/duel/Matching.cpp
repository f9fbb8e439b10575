#include "features/duel/Matching.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/Portraits.h"

namespace {
constexpr Rgb LIT{255, 255, 255};
constexpr double EACH = 0.1; // seconds for each silhouette
constexpr int COUNT = 30; // seconds that the button counts down before it starts again
}

std::shared_ptr<Sprite> createHalfPortrait(int career, int gender)
{
	const auto half = std::make_shared<Sprite>(getRolePortraitFiles(career, gender).half);
	half->setAnchor({0.5f, 0});
	return half;
}

Matching::Matching(Label &button, std::string texts) : button(button), texts(std::move(texts))
{
	const std::pair<int, int> LOOKS[] = {
		{Career::eSpear, GenderType::Male}, {Career::eSword, GenderType::Female}, {Career::eFefan, GenderType::Male}};
	for(size_t i = 0; i < portraits.size(); i++) {
		const auto half = createHalfPortrait(LOOKS[i].first, LOOKS[i].second);
		half->setMirrored(true);
		portraits[i] = half.get();
		add(half);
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

void Matching::show(MatchingStateType::Value to, int opponentCareer)
{
	using namespace MatchingStateType;
	state = to;
	secondsWaited = 0;
	button.setText(text(texts + (state == init		? "start_matching"
								 : state == waiting ? "stop_matching"
													: "wait_fight_result")));
	if(state == waiting)
		showPortrait(0, IN_SHADOW);
	else if(state == playing)
		showPortrait(std::clamp(opponentCareer, 1, int(portraits.size())) - 1, LIT);
	else
		for(Sprite *hero : portraits) // darken the portraits; the one that was shown last stays visible
			hero->setColor(IN_SHADOW);
}

void Matching::update(double dt)
{
	if(state != MatchingStateType::waiting)
		return;
	const int before = secondsWaited;
	secondsWaited += dt;
	showPortrait(int(secondsWaited / EACH) % portraits.size(), IN_SHADOW);
	if(int(secondsWaited) > before)
		button.setText(text(texts + "stop_matching") + "(" + std::to_string(COUNT - before % (COUNT + 1)) + ")");
}
