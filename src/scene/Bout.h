#pragma once
#include "core/Event.h"
#include "scene/SceneFeature.h"

class Alert;

// One fight of a mode: made when the server lets the player in, gone as soon as he goes anywhere else or his line is
// cut. What belongs to this fight alone stands here: who the enemy is, the key that tells its result, what it listens
// to and waits for. So a late answer or timer finds no fight, and never the next one.
//
//	the<GameSocket>().on<SCMD23202>([](const SCMD23202 &result) {
//		if(auto *duel = the<SceneFeatures>().current<RingDuel>())
//			duel->finish(result);
//	});
//
// It changes the hero from `entered` on, not before. What it did to him ends with the next scene's entry.
class Bout : public SceneFeature, public std::enable_shared_from_this<Bout> {
public:
	~Bout() override;

	void leave(); // for town

	// What its clock shows, in seconds. It decides nothing: what ends with the time waits by Scene::later.
	int shownTime() const;
	bool countsUp() const { return count == Count::up; }
	bool countsDown() const { return count == Count::down; }

protected:
	using Call = std::function<void()>;

	void keep(Subscription subscription); // ends with the fight
	void awaitOthers(Call then); // until all who fight have the scene before them
	void showSign(Call then); // that it begins; nobody can do anything until it is over
	void askBeforeLeaving(const std::string &question, Call leaves);
	void hideQuestion(); // it has been answered by the fight
	// Who is let in again after a cut line finds the HUD as the fight before has left it. Called in `entered`.
	void renewPanels(std::initializer_list<const char *> places);
	MainRole *raiseHero(double hp); // who had fallen, where he lies; null when he isn't there
	bool isLeaving() const { return leaving; }
	enum class Count { none, up, down };
	void showTime(double seconds, Count from = Count::none); // and then

private:
	std::vector<Subscription> subscriptions;
	std::weak_ptr<Alert> question;
	bool leaving = false;
	double time = 0, since = 0; // on the game clock
	Count count = Count::none;
};
