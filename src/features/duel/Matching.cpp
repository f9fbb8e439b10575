#include "features/duel/Matching.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/Portraits.h"

namespace {
constexpr Rgb LIT{255, 255, 255};
constexpr double EACH = 0.1; // seconds for each silhouette
constexpr int COUNT = 30; // seconds that the button counts down, again and again
}

std::shared_ptr<Sprite> createHalf(int career, int gender)
{
	const auto half = std::make_shared<Sprite>(getRoleHeadAndHalf(career, gender).half);
	half->setAnchor({0.5f, 0});
	return half;
}

Matching::Matching(Label &button, std::string texts) : button(button), texts(std::move(texts))
{
	const std::pair<int, int> LOOKS[] = {
		{Career::eSpear, GenderType::Male}, {Career::eSword, GenderType::Female}, {Career::eFefan, GenderType::Male}};
	for(size_t i = 0; i < heroes.size(); i++) {
		const auto half = createHalf(LOOKS[i].first, LOOKS[i].second);
		half->setMirrored(true);
		heroes[i] = half.get();
		add(half);
	}
	light(0, IN_SHADOW);
	enableUpdates(true);
}

void Matching::light(int hero, Rgb tint)
{
	for(int i = 0; i < std::ssize(heroes); i++) {
		heroes[i]->setVisible(i == hero);
		heroes[i]->setColor(tint);
	}
}

void Matching::show(MatchingStateType::Value to, int career)
{
	using namespace MatchingStateType;
	state = to;
	waited = 0;
	button.setText(text(texts + (state == init		? "start_matching"
								 : state == waiting ? "stop_matching"
													: "wait_fight_result")));
	if(state == waiting)
		light(0, IN_SHADOW);
	else if(state == playing)
		light(std::clamp(career, 1, int(heroes.size())) - 1, LIT);
	else
		for(Sprite *hero : heroes) // the silhouette shown last stays visible
			hero->setColor(IN_SHADOW);
}

void Matching::update(double dt)
{
	if(state != MatchingStateType::waiting)
		return;
	const int before = waited;
	waited += dt;
	light(int(waited / EACH) % heroes.size(), IN_SHADOW);
	if(int(waited) > before)
		button.setText(text(texts + "stop_matching") + "(" + std::to_string(COUNT - before % (COUNT + 1)) + ")");
}
