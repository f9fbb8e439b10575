/*
 * Runs two daily draws, a slot machine and a prize board, on a shared base. A tap sends a request
 * and nothing moves until a reply with `ret` 0 arrives, which already contains the result; the
 * animation only leads up to it. While it plays, the button is hidden and the page is locked.
 * Afterwards the reward is shown and ON_UPDATE_ACTIVITY_INFO is triggered.
 */
#include "battle/show/SceneEffect.h"
#include "config/tables/RewardCfg.h"
#include "core/Random.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/activity/ShowActivities.h"
#include "features/activity/SlotLotteryController.h"
#include "features/reward/RewardController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/Slot.h"

// Two prize draws for new players, each available once a day.
namespace {
// Holds what both draws share: the form, the reply subscription, the button state and the page
// lock. A derived class subscribes to its own reply type and calls setAnimating(true) when its
// animation starts and setAnimating(false) when it ends.
class DailyDraw : public Node {
protected:
	explicit DailyDraw(Layout &form) : form(form) {}

	template <class Request> void sendOnTap()
	{
		onClick(form, "onMenuItem", [] { the<GameSocket>().sendUnlessRepeated(Request{}); });
	}

	void showState(uint8_t state)
	{
		// The button and the text that explains its absence are never visible together. Each state
		// other than `ready` and `readyTomorrow` gets the "have_drawed" text, which is set but
		// hidden while the draw is ready.
		form.node("btn").setVisible(state == DrawState::ready);
		auto &reason = form.node<Label>("labelBtn");
		reason.setVisible(state != DrawState::ready);
		reason.setText(
			text(state == DrawState::readyTomorrow ? "show_activity.return_tomorrow" : "show_activity.have_drawed"));
	}

	// Keeps the player on this page while the animation of the draw plays.
	void setAnimating(bool isAnimating)
	{
		// Replaces the button with the text for a used draw, so that no second request can be
		// tapped during the animation. Ending the animation only unlocks the page and does not
		// bring the button back.
		if(isAnimating)
			showState(DrawState::usedToday);
		if(auto *screen = ShowActivities::getBuiltInstance())
			screen->setPageLocked(isAnimating);
	}

	Layout &form;
	Subscription replySubscription;
};

// A slot machine whose three digits show how much gold the player wins.
class SlotLotteryDraw : public DailyDraw {
public:
	// Starts with the digits and the amount of the last draw, so a page built after a draw shows
	// its result without rolling again.
	explicit SlotLotteryDraw(Layout &form) : DailyDraw(form), slot(form.node("nodeSlot").addNew<Slot>())
	{
		const auto &lottery = the<SlotLotteryController>().getLottery();
		const int wonGold = the<SlotLotteryController>().getLastDraw().gold_number;
		slot.setNumber(wonGold);
		slot.rewardNum->setText(std::to_string(wonGold));
		slot.remainNum->setText(lottery.state == DrawState::ready ? "1" : "0");
		form.node<Label>("labelTotalGold").setText(std::to_string(lottery.total_gold));
		showState(lottery.state);

		sendOnTap<DrawSlot>();
		replySubscription = the<GameSocket>().subscribeTo<SlotDrawn>([this](const SlotDrawn &drawn) {
			// A reply with another `ret` changes nothing here: the machine stays still and the
			// button stays as it was.
			if(drawn.ret == 0)
				roll(drawn.gold_number);
		});
	}

private:
	void roll(int gold)
	{
		setAnimating(true);
		slot.remainNum->setText("0");
		// Registered before the roll starts, so that the callback is in place when the digits come
		// to rest.
		slot.registerCallBackFunc([this, gold] { celebrate(gold); });
		const auto digits = splitIntoThreeDigits(gold);
		slot.rollResult(digits[0], digits[1], digits[2]);
	}

	// The effect is shown over the whole screen, because the player may turn to another page before it ends.
	void celebrate(int gold)
	{
		constexpr int SPARKS_EFFECT = 1402;
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
		// Unlocks the page before the check below, so that the early return cannot leave it
		// locked.
		setAnimating(false);
		auto *screen = ShowActivities::getBuiltInstance();
		if(!screen)
			return;

		// Captures only the amount, not `this`, because the effect lives on the screen and can
		// outlast this page.
		const auto showReward = [gold] {
			showRewardMsg({{RewardType::eGold, gold}});
			the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
		};
		const auto sparks = SceneEffect::create(SPARKS_EFFECT, {.onEnded = showReward});
		Node &effects = screen->node("nodeEffect");
		// The slot and the effect node have different coordinate systems, so the slot's point {0,
		// -20} goes through world coordinates to become a position inside `nodeEffect`.
		sparks->setPosition(effects.worldToLocal(slot.localToWorld({0, -20})));
		effects.add(sparks);
	}

	Slot &slot;
};

// Eleven prizes, each of which can be won once. A light hops over the remaining ones.
class PrizeBoardDraw : public DailyDraw {
public:
	explicit PrizeBoardDraw(Layout &form) : DailyDraw(form)
	{
		const auto &board = the<RewardController>().getPrizeDrawInfo();
		form.node<Label>("labelCurDay").setText(fillPlaceholders("%d/%d", {board.day_num, LAST_DRAW_DAY}));
		for(int prize = 1; prize <= PRIZES; prize++) {
			showGoodTips(getReward(prize), cell(prize));
			if(isDrawn(prize))
				markAsDrawn(cell(prize));
		}
		showState(board.state);

		sendOnTap<DrawPrize>();
		replySubscription = the<GameSocket>().subscribeTo<PrizeDrawn>([this](const PrizeDrawn &reply) {
			// Keeps the number within the board, because cell() looks up a node by it: 0 becomes
			// 1, and 12 becomes 11.
			if(reply.ret == 0)
				startLight(std::clamp<int>(reply.draw_result, 1, PRIZES));
		});
	}

private:
	static constexpr int PRIZES = 11; // numbered from 1
	static constexpr int MAIN_PRIZE = 1;

	// Reads the controller's current list at each call, so the answer can change while this node
	// exists.
	static bool isDrawn(int prize)
	{
		return std::ranges::count(the<RewardController>().getPrizeDrawInfo().total_draw, prize) > 0;
	}

	static void markAsDrawn(Node &prizeCell)
	{
		constexpr Size SHADE_SIZE{96, 86};
		constexpr float LABEL_Y = -30;
		prizeCell.addNew<Sprite>("common_bantoumingdi.png").stretchTo(SHADE_SIZE);
		auto &label = prizeCell.addNew<Label>(text("show_activity.have_drawed"), TextStyle{.size = 20, .outline = 2});
		label.setColor(colorOnDarkBackground(Color::GREEN));
		label.setY(LABEL_Y);
	}

	// Returns the first reward of a prize. Empty if the tables don't contain the prize.
	static RewardItems getReward(int prize)
	{
		const RewardRow *row = the<RewardCfg>().getIphoneRewardByIndex(prize);
		if(!row)
			return {};
		const auto rewards = rewardsStrToRewardItems(row->rewards);
		return rewards.empty() ? RewardItems() : RewardItems{rewards.front()};
	}

	// The node names are one ahead of the prize numbers: prize 1 is in sprDraw2 and prize 11 in
	// sprDraw12.
	Node &cell(int prize) const { return form.node("sprDraw" + std::to_string(prize + 1)); } // sprDraw1 shows the day

	// Lets the light hop over the remaining prizes, and then stop at the one that the player has won.
	void startLight(int wonPrize)
	{
		constexpr int MARKER_EFFECT = 1403;
		setAnimating(true);

		// Collected once, when the light starts. Prizes that are already drawn or have no reward
		// in the tables are left out, so the light doesn't hop to them.
		std::vector<int> remainingPrizes;
		for(int prize = 1; prize <= PRIZES; prize++)
			if(!isDrawn(prize) && !getReward(prize).empty())
				remainingPrizes.push_back(prize);

		light = &form.node("nodeIphone").addNew<Node>();
		light->addNew<Panel>("common_xuanzhongkuang.png", Size{116, 116});
		marker = SceneEffect::create(MARKER_EFFECT, {.removes = false, .movement = "stand"});
		light->add(marker);
		// Gives the light a place at the main prize before the first tick of the timer.
		moveLight(MAIN_PRIZE, smallMarker);

		// The lambda keeps its own copies of the list and the won prize. It is mutable because
		// `rhythm` advances with each tick and decides when the light hops and when it stays.
		timer = the<Timers>().every(0.1, [=, this, rhythm = PrizeLight()](double seconds) mutable {
			const auto step = rhythm.tick(seconds);
			// With an empty list there is nothing to choose from, so the hops are skipped, but the
			// light still stops at the won prize.
			if(step == PrizeLight::hops && !remainingPrizes.empty()) {
				// The random number starts at 1 and the index at 0: with four prizes left, 1 to 4
				// become 0 to 3.
				const int nextIndex = the<ShowRandom>().fromOneTo(remainingPrizes.size()) - 1;
				const int nextPrize = remainingPrizes[nextIndex];
				moveLight(nextPrize, nextPrize == MAIN_PRIZE ? largeMarker : smallMarker);
			}
			if(step == PrizeLight::stays)
				stopLight(wonPrize);
		});
	}

	enum MarkerSize { smallMarker, largeMarker };
	void moveLight(int prize, MarkerSize markerSize)
	{
		marker->setScale(markerSize == largeMarker ? 1 : 0.5f);
		light->setPosition(cell(prize).position());
		the<SoundManager>().playEffect("sound/ui/draw_iphone.mp3");
	}

	void stopLight(int prize)
	{
		// Ends the hops before the light moves to the won prize, so that no later tick can carry
		// it away.
		timer.stop();
		moveLight(prize, smallMarker);
		setAnimating(false);
		// Passes only the prize number to a static method, so the delayed call needs nothing from
		// this node, which may be gone by then.
		the<Scheduler>().delayCall([prize] { showWonPrize(prize); }, 1);
	}

	static void showWonPrize(int prize)
	{
		constexpr float SIZE = 90, NORMAL_SIZE = 80;
		const auto content = std::make_shared<Node>();
		content->addNew<Sprite>("commonnew_daojukuangzhuangshi.png");
		auto &icon = content->addNew<Node>();
		// Enlarges the icon from 80 to 90, a scale of 1.125.
		icon.setScale(SIZE / NORMAL_SIZE);
		showGoodTips(getReward(prize), icon);

		const auto alert = showAlert(AlertOK{.title = text("show_activity.draw_title"), .nodeContent = content});
		// If no alert was created, a reward message tells the player about the prize instead.
		if(!alert)
			showRewardMsg(getReward(prize));
		the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
	}

	Node *light = nullptr; // the frame that hops from prize to prize
	// Kept so that moveLight can change its size: full scale when a hop lands on the main prize,
	// half otherwise. The final stop uses the small size for every prize.
	std::shared_ptr<SceneEffect> marker;
	Timer timer;
};
}

void showSlotLottery(TitledPage &page)
{
	page.setSubtitle(text("show_activity.lottery_total_day", the<SlotLotteryController>().getLottery().day_num));
	page.addNew<SlotLotteryDraw>(page.addLayout("ui/showActivities/activityItemSlot"));
}

void showPrizeBoard(TitledPage &page)
{
	page.addNew<PrizeBoardDraw>(page.addLayout("ui/showActivities/activityItemIphone"));
}
