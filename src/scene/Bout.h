#pragma once
#include "core/Event.h"
#include "scene/SceneFeature.h"

class Alert;
class Role;

// One fight of a mode: made when the server lets the player in, gone as soon as he goes anywhere else or his line is
// cut. What belongs to this fight alone stands here: who the enemy is, the key that tells its result, what it listens
// to and waits for. So a late answer or timer finds no fight, and never the next one.
//
// It changes the hero from `entered` on, not before. What it did to him ends with the next scene's entry.
//
// All fights end alike, and a mode only says when. Whatever decides its own settles it: a fall, the clock, a player who
// gives up. The server is told then, and its answer finishes the fight:
//
//	void BasinFight::end()
//	{
//		if(settle())
//			the<GameSocket>().send(CCMD30142{key, harm});
//	}
//	the<GameSocket>().on<SCMD30142>([] {
//		if(auto *fight = the<SceneFeatures>().current<BasinFight>())
//			fight->win([] { ChallengeResultUI::showDlg(ChallengeResult{.won = true}); }); // after his pose
//	});
class Bout : public SceneFeature, public std::enable_shared_from_this<Bout> {
public:
	explicit Bout(const char *exitQuestion = "dungeon.exit_confirm") : exitQuestion(exitQuestion) {}
	~Bout() override;

	// It is decided: nobody fights on, the hero can't fall, a clock that runs out stands still, and who leaves isn't
	// asked. False when it was decided before.
	bool settle();
	bool isSettled() const { return settled; }

	// The result is there; it settles what isn't yet. Only the first shows, and to nobody who is leaving: at once,
	// after the hero's pose, or on the campaign's screens with what `victory`, `goOn` and `advises` say.
	void finish(std::function<void()> showResult) { finishAfter(nullptr, std::move(showResult)); }
	void win(std::function<void()> showResult);
	void finishAsBarrier(bool won);

	bool askToLeave() override; // before he gives up
	virtual void leave(); // for town

	// What its clock shows, in seconds. It decides nothing: what ends with the time waits by Scene::later.
	int shownTime() const;
	bool countsUp() const { return count == Count::up; }
	bool countsDown() const { return count == Count::down; }

protected:
	using Call = std::function<void()>;

	void keep(Subscription subscription); // ends with the fight
	void awaitOthers(Call then); // until all who fight have the scene before them
	void showSign(Call then); // that it begins; nobody can do anything until it is over
	virtual void giveUp() { leave(); }
	void finishAfter(Role *winner, Call showResult); // who takes his pose, unless he lies there
	void awaitResult(double patience); // in seconds; who hasn't heard by then goes home without it
	bool goWithoutResult(); // false when it has come
	MainRole *raiseHero(double hp); // who had fallen, where he lies; null when he isn't there
	enum class Count { none, up, down };
	void showTime(double seconds, Count from = Count::none); // and then

private:
	std::vector<Subscription> subscriptions;
	const char *const exitQuestion; // a text
	std::weak_ptr<Alert> question;
	bool complete = false; // all were there
	bool settled = false, finished = false, leaving = false;
	double time = 0, since = 0; // on the game clock
	Count count = Count::none;
};
