#pragma once
#include "core/Event.h"
#include "scene/SceneFeature.h"

class Alert;
class Role;

// One fight of a mode. It is created when the server lets the player in, and destroyed when he enters another scene or
// loses the connection. It holds everything that belongs to this fight only: the enemy, the key for reporting the
// result, subscriptions and timers. So a late reply or timer can't affect the next fight.
//
// A bout changes the hero when he enters the scene, not before. The entry of the next scene reverts these changes.
//
// All fights end in the same way; a mode only says when. Call `stopFight` when a fight is decided: by a defeat, by the
// time limit or by a player who gives up. Then tell the server. Its reply finishes the fight:
//
//	void BasinFight::endFight()
//	{
//		if(stopFight())
//			the<GameSocket>().send(ReportBasinFight{key, damage});
//	}
//	the<GameSocket>().on<BasinFightResult>([] {
//		if(auto *fight = the<SceneFeatures>().getCurrentBout<BasinFight>())
//			fight->win([] { ChallengeResultUI::showDlg(ChallengeResult{.won = true}); }); // after the hero's pose
//	});
class Bout : public SceneFeature, public std::enable_shared_from_this<Bout> {
public:
	explicit Bout(const char *exitQuestion = "dungeon.exit_confirm") : exitQuestion(exitQuestion) {}
	~Bout() override;

	// Call when the fight is decided. All fighters stop, the hero becomes invulnerable, a countdown stops, and the
	// player can leave without being asked. Returns false if the fight was decided before.
	bool stopFight();
	bool isFightOver() const { return settled; }

	// These functions show the result, and first stop a fight that still goes on. Only the first call has an effect,
	// and a player who is leaving sees no result. `finish` shows it at once, `win` after the hero's victory pose.
	// `showCampaignResult` uses the campaign's result screens, which SceneFeature describes.
	void finish(std::function<void()> showResult) { finishAfterVictoryPose(nullptr, std::move(showResult)); }
	void win(std::function<void()> showResult);
	void showCampaignResult(bool won);

	bool askWhetherToLeave() override; // asks whether the player really gives up
	virtual void leave(); // returns to town

	// The displayed time in seconds. Only for display: use Scene::callLater for anything that depends on the time.
	int getDisplayedSeconds() const;
	bool isCountingUp() const { return count == Count::up; }
	bool isCountingDown() const { return count == Count::down; }

protected:
	using Call = std::function<void()>;

	void keepSubscription(Subscription subscription); // keeps the subscription until the fight ends
	void waitForOtherPlayers(Call onAllLoaded); // the callback comes once all players have loaded the scene
	void showStartSign(Call onDone); // shows the sign for the start of the fight, and locks the input meanwhile
	virtual void giveUp() { leave(); }
	// Shows the result after the pose of a winner who is still alive, else at once.
	void finishAfterVictoryPose(Role *winner, Call showResult);
	void leaveWithoutResultAfter(double seconds); // returns to town if there is no result after this many seconds
	bool leaveWithoutResult(); // returns to town, or returns false if the result was already displayed
	MainRole *reviveHeroInPlace(double hp); // null if the hero isn't in the scene
	enum class Count { none, up, down };
	// Sets the displayed time, which then counts up, down or not at all.
	void setDisplayedTime(double seconds, Count direction = Count::none);

private:
	std::vector<Subscription> subscriptions;
	const char *const exitQuestion; // text key of the question before the player gives up
	std::weak_ptr<Alert> leaveQuestion;
	bool allPlayersLoaded = false;
	bool settled = false, finished = false, leaving = false;
	double displayedSeconds = 0, displayedSince = 0; // the displayed time, and when it was set on the game clock
	Count count = Count::none;
};
