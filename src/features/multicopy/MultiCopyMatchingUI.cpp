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
#include "ui/NodeTools.h"
#include <cmath>

namespace {
constexpr int COUNTDOWN_SECONDS = 30; // the countdown then starts again
constexpr const char *LANTERNS[] = {"menuItemNormalLv", "menuItemEliteLv", "menuItemHeroLv"};
}

void MultiCopyMatchingUI::initUI()
{
	const TeamBarrierRow &first = *group.front();
	teamDungeons().matchingState = MatchingStateType::init;
	keepSubscription(teamDungeons().matchingChanged.connect([this] { onMatchingStateChanged(); }));
	onButton("onChangeMatchingStatus", [this] { startOrStopMatching(); });
	node<Label>("ttfBarrierName").setText(first.name);
	node<Sprite>("nodeImage").setFrame("images/headandhalf/head_" + std::to_string(first.image) + ".png");
	for(size_t i = 0; i < acceptedDifficulties.size(); i++) {
		auto &lantern = node<MenuItem>(LANTERNS[i]);
		lantern.setEnabled(i < group.size());
		acceptedDifficulties[i] = int(i) == difficulty - 1;
		lantern.setSelected(acceptedDifficulties[i]);
		lantern.onTap = [this, i](int, MenuItem &tapped) {
			the<SoundManager>().playButtonClickEffect();
			tapped.setSelected(acceptedDifficulties[i] = !acceptedDifficulties[i]);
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
	for(size_t i = 0; i < std::min(group.size(), acceptedDifficulties.size()); i++)
		if(acceptedDifficulties[i])
			barriers.push_back(group[i]->id);
	if(barriers.empty())
		return showFailMsg(text("multiCopy.remind_select_hard_lv"));
	teamDungeons().startMatching(barriers);
}

void MultiCopyMatchingUI::onMatchingStateChanged()
{
	const bool waits = teamDungeons().matchingState == MatchingStateType::waiting;
	auto &label = node<Label>("ttfSeconds");
	node<Label>("ttfMatchingStatus").setText(text(waits ? "multiCopy.stop_matching" : "multiCopy.start_matching"));
	node("nodeShadows").setVisible(waits);
	ignoreTapAfterReply(*dialog()); // a late second tap would stop the matchmaking, or start it again
	label.stopActions();
	secondsLeft = COUNTDOWN_SECONDS;
	if(waits)
		label.run(forever(sequence(wait(1), call([this] { updateCountdown(); }))));
	else
		label.setText(std::to_string(COUNTDOWN_SECONDS) + text("common.second"));
}

void MultiCopyMatchingUI::updateCountdown()
{
	node<Label>("ttfSeconds").setText(std::to_string(secondsLeft) + text("common.second"));
	if(--secondsLeft < 0)
		secondsLeft = COUNTDOWN_SECONDS;
}

// Makes the shadows of three heroes run past in an endless loop.
void MultiCopyMatchingUI::showRunningHeroes()
{
	constexpr double ROUND = 6; // seconds per loop
	constexpr float MARGIN = 90;
	constexpr Rgb SHADOW{70, 24, 6};
	constexpr int FAINT = 64;
	Node &wall = node("nodeShadows");
	wall.setVisible(false);
	const float way = wall.size().width + 2 * MARGIN;
	const auto heroes = {Career::eSpear, Career::eSword, Career::eFefan};
	float place = 0;
	for(const int career : heroes) {
		const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(career, 1).res_id);
		figure->runAnimation("run");
		wall.add(figure);
		const auto loaded = [it = figure.get()] { return it->getArmature() != nullptr; };
		figure->run(sequence(waitUntil(loaded), call([it = figure.get()] {
								 it->getArmature()->setColor(SHADOW);
								 it->getArmature()->setOpacity(FAINT);
							 })));
		figure->run(forever(animateValue(ROUND, 0, 1, [it = figure.get(), way, place](float turned) {
			it->setX(std::fmod(turned + place, 1.f) * way - MARGIN);
		})));
		place += 1.f / heroes.size();
	}
}
