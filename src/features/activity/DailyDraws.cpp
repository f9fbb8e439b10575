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
constexpr uint8_t WAITS = 1, TOMORROW = 2; // states of a draw; any other means that it was used today

class DailyDraw : public Node {
protected:
	explicit DailyDraw(Layout &form) : form(form) {}

	template <class Draw> void drawWith()
	{
		onClick(form, "onMenuItem", [] { the<GameSocket>().sendUnlessRepeated(Draw{}); });
	}

	void showState(uint8_t state)
	{
		form.node("btn").setVisible(state == WAITS);
		auto &words = form.node<Label>("labelBtn");
		words.setVisible(state != WAITS);
		words.setText(text(state == TOMORROW ? "show_activity.return_tomorrow" : "show_activity.have_drawed"));
	}

	// Keeps the player on this page while the animation of the draw plays.
	void setAnimating(bool on)
	{
		if(on)
			showState(0);
		if(auto *board = ShowActivities::getBuiltInstance())
			board->setPageLocked(on);
	}

	Layout &form;
	Subscription answers;
};

// A slot machine whose three digits show how much gold the player wins.
class SlotLotteryDraw : public DailyDraw {
public:
	explicit SlotLotteryDraw(Layout &form) : DailyDraw(form), slot(form.node("nodeSlot").addNew<Slot>())
	{
		const auto &hub = the<ActivityController>();
		const auto &lottery = hub.latestReply<SlotLottery>();
		const int won = hub.latestReply<SlotDrawn>().gold_number;
		slot.setNumber(won);
		slot.rewardNum->setText(std::to_string(won));
		slot.remainNum->setText(lottery.state == WAITS ? "1" : "0");
		form.node<Label>("labelTotalGold").setText(std::to_string(lottery.total_gold));
		showState(lottery.state);
		drawWith<DrawSlot>();
		answers = the<GameSocket>().subscribeTo<SlotDrawn>([this](const SlotDrawn &drawn) {
			if(drawn.ret == 0)
				roll(drawn.gold_number);
		});
	}

private:
	void roll(int gold)
	{
		setAnimating(true);
		slot.remainNum->setText("0");
		slot.registerCallBackFunc([this, gold] { celebrate(gold); });
		const auto digits = splitIntoThreeDigits(gold);
		slot.rollResult(digits[0], digits[1], digits[2]);
	}

	// The effect is shown over the whole screen, because the player may turn to another page before it ends.
	void celebrate(int gold)
	{
		constexpr int SPARKS = 1402;
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
		setAnimating(false);
		auto *board = ShowActivities::getBuiltInstance();
		if(!board)
			return;
		const auto sparks = SceneEffect::create(SPARKS, {.onEnded = [gold] {
													showRewardMsg({{RewardType::eGold, gold}});
													the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
												}});
		Node &over = board->node("nodeEffect");
		sparks->setPosition(over.worldToLocal(slot.localToWorld({0, -20})));
		over.add(sparks);
	}

	Slot &slot;
};

// Eleven prizes, each of which can be won once. A light hops over the remaining ones.
class PrizeBoardDraw : public DailyDraw {
public:
	explicit PrizeBoardDraw(Layout &form) : DailyDraw(form)
	{
		constexpr int DAYS = 8;
		const auto &board = the<RewardController>().getPrizeDrawInfo();
		form.node<Label>("labelCurDay").setText(fillPlaceholders("%d/%d", {board.day_num, DAYS}));
		for(int prize = 1; prize <= PRIZES; prize++) {
			showGoodTips(prizeOf(prize), cell(prize));
			if(isDrawn(prize))
				stamp(cell(prize));
		}
		showState(board.state);
		drawWith<DrawPrize>();
		answers = the<GameSocket>().subscribeTo<PrizeDrawn>([this](const PrizeDrawn &reply) {
			if(reply.ret == 0)
				startLight(std::clamp<int>(reply.draw_result, 1, PRIZES));
		});
	}

private:
	static constexpr int PRIZES = 11, GREAT_ONE = 1;

	static bool isDrawn(int prize)
	{
		return std::ranges::count(the<RewardController>().getPrizeDrawInfo().total_draw, prize) > 0;
	}
	static void stamp(Node &place)
	{
		constexpr Size SHADE{96, 86};
		constexpr float LOW = -30;
		place.addNew<Sprite>("common_bantoumingdi.png").stretchTo(SHADE);
		auto &words = place.addNew<Label>(text("show_activity.have_drawed"), TextStyle{.size = 20, .outline = 2});
		words.setColor(colorOnDarkBackground(Color::GREEN));
		words.setY(LOW);
	}
	static RewardItems prizeOf(int prize)
	{
		const RewardRow *row = the<RewardCfg>().getIphoneRewardByIndex(prize);
		const auto all = row ? rewardsStrToRewardItems(row->rewards) : RewardItems();
		return all.empty() ? all : RewardItems{all.front()};
	}
	Node &cell(int prize) const { return form.node("sprDraw" + std::to_string(prize + 1)); } // sprDraw1 shows the day

	void startLight(int prize)
	{
		constexpr int MARKER = 1403;
		setAnimating(true);
		std::vector<int> left;
		for(int each = 1; each <= PRIZES; each++)
			if(!isDrawn(each) && !prizeOf(each).empty())
				left.push_back(each);
		light = &form.node("nodeIphone").addNew<Node>();
		light->addNew<Panel>("common_xuanzhongkuang.png", Size{116, 116});
		marker = SceneEffect::create(MARKER, {.removes = false, .movement = "stand"});
		light->add(marker);
		moveLight(GREAT_ONE, false);
		timer = the<Timers>().every(0.1, [=, this, rhythm = PrizeLight()](double seconds) mutable {
			const auto step = rhythm.tick(seconds);
			if(step == PrizeLight::hops && !left.empty()) {
				const int next = left[the<ShowRandom>().fromOneTo(left.size()) - 1];
				moveLight(next, next == GREAT_ONE);
			}
			if(step == PrizeLight::stays)
				stopLight(prize);
		});
	}

	void moveLight(int prize, bool large)
	{
		marker->setScale(large ? 1 : 0.5f);
		light->setPosition(cell(prize).position());
		the<SoundManager>().playEffect("sound/ui/draw_iphone.mp3");
	}

	void stopLight(int prize)
	{
		timer.stop();
		moveLight(prize, false);
		setAnimating(false);
		the<Scheduler>().delayCall([prize] { showWonPrize(prize); }, 1);
	}

	static void showWonPrize(int prize)
	{
		constexpr float SIZE = 90, USUAL = 80;
		const auto won = std::make_shared<Node>();
		won->addNew<Sprite>("commonnew_daojukuangzhuangshi.png");
		auto &icon = won->addNew<Node>();
		icon.setScale(SIZE / USUAL);
		showGoodTips(prizeOf(prize), icon);
		if(!showAlert(AlertOK{.title = text("show_activity.draw_title"), .nodeContent = won}))
			showRewardMsg(prizeOf(prize));
		the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
	}

	Node *light = nullptr; // the frame that hops from prize to prize
	std::shared_ptr<SceneEffect> marker;
	Timer timer;
};
}

void showSlotLottery(TitledPage &page)
{
	page.setSubtitle(
		text("show_activity.lottery_total_day", the<ActivityController>().latestReply<SlotLottery>().day_num));
	page.addNew<SlotLotteryDraw>(page.addLayout("ui/showActivities/activityItemSlot"));
}

void showPrizeBoard(TitledPage &page)
{
	page.addNew<PrizeBoardDraw>(page.addLayout("ui/showActivities/activityItemIphone"));
}
