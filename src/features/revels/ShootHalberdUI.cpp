/*
 * Runs the halberd game's screen as a chain: guess() sends the target and the stake, the reply
 * starts guessRet(), and its actions lead through showHitTarget() to showResult(). The lock for
 * the reply is followed by one for the animation, which showResult() releases, or destroy() if the
 * screen closes earlier. The numbers and records come from RevelsController, which handles the
 * same replies. After a shot, refresh() waits for the end of the chain, so that the labels don't
 * give away the result during the flight. Targets are numbered from 1, and these numbers also
 * serve as child tags and message values.
 */
#include "features/revels/ShootHalberdUI.h"
#include "battle/show/SceneEffect.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Controls.h"
#include "features/mall/Offer.h"
#include "features/revels/RevelsController.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Screens.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int TARGETS = 3, STAKES = 5;
constexpr int TIP = 2; // number of the target at the tip of the halberd

const HalberdGameState &halberd()
{
	return the<RevelsController>().getHalberdGame();
}

// The event that is open in town. Used if the screen was opened without an event's record.
Activity openInTown()
{
	const auto &open = the<RevelsController>().getHalberdEvent();
	Activity event;
	event.act_suite_id = open.act_suite_id;
	event.act_ins_id = open.act_ins_id;
	event.act_temp_id = open.act_temp_id;
	return event;
}

bool isRightGuess(const DATA_SHOOT_RECORD_ITEM &shot)
{
	return shot.choose == shot.sys;
}

// Guards getTarget(), which requires a child with the given number, against results outside 1 to
// 3.
bool isTarget(int number)
{
	return number >= 1 && number <= TARGETS;
}

void fadeInAndOut(Node &target)
{
	target.run(forever(sequence(fadeOut(2), fadeIn(2))));
}

Rgb getTargetColor(int target)
{
	switch(target) {
	case 1: return Color::BLUE;
	case TIP: return Color::GOLDEN;
	default: return Color::CANARY;
	}
}

void showShot(Layout &row, const DATA_SHOOT_RECORD_ITEM &shot)
{
	constexpr int MANY_POINTS = 500;
	// These are the tags of the children in the row's layout, so their order and the start at 1
	// must agree with it.
	enum ChildTag { NUMBER = 1, GUESS, POINTS, RIGHT_OR_WRONG };
	Node &line = row.node("nodeShot");
	line.requireChild<Label>(NUMBER).setText(std::to_string(shot.index));

	auto &guessLabel = line.requireChild<Label>(GUESS);
	guessLabel.setText(text("show_activity.shoot_halberd_choose_" + std::to_string(shot.choose)));
	guessLabel.setColor(colorOnDarkBackground(getTargetColor(shot.choose)));

	auto &pointsLabel = line.requireChild<Label>(POINTS);
	pointsLabel.setText(std::to_string(shot.points));
	pointsLabel.setColor(colorOnDarkBackground(shot.points >= MANY_POINTS ? Color::RED : Color::GREEN));

	line.requireChild<Sprite>(RIGHT_OR_WRONG).setFrame(isRightGuess(shot) ? "common_gou.png" : "common_1_cha.png");
}

const char *getResultWord(const DATA_SHOOT_RECORD_ITEM &shot)
{
	if(!isRightGuess(shot))
		return "lianmeng_1_caicuole.png";
	return shot.sys == TIP ? "lianmeng_1_shuaidaile.png" : "lianmeng_1_caiduile.png";
}
}

// Copies the record, so the ids sent with requests stay the same even if another event opens in
// town meanwhile.
ShootHalberdUI::ShootHalberdUI(const ScreenArg &arg)
	: m_data(arg.recordAs<Activity>() ? *arg.recordAs<Activity>() : openInTown())
{
}

std::vector<int> ShootHalberdUI::onPullData()
{
	// The controller stores the answer, and refresh() reads it from there.
	the<GameSocket>().send(RequestHalberdGameState{m_data.act_suite_id, m_data.act_ins_id});
	return replyCommandNumbers<HalberdGameState>();
}

void ShootHalberdUI::initUI()
{
	constexpr int ROWS = 10;
	shots = &List<Shot>::createIn(node("nodeRecord"),
								  {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	shots->renderItemHandler = [](ListItem &cell, const Shot &shot) {
		showShot(cell.load("ui/shootHalberdRecordItem"), shot);
	};

	on("onCheckBox", [this](int box) { selectStake(box); });
	on("onBtnGuess", [this](int number) { guess(number); });
	onButton("onBtnRank", [this] { the<Screens>().show("ActivityRankUI", {.record = m_data}); });
	onButton("onBtnMall",
			 [this] { the<Screens>().show("MallUI2", {.number = MallType::TypeShootHalberdMall, .record = m_data}); });
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_shoot_halberd_activity")); });

	// Sets the stake and the boxes together, so that the picture agrees with m_multiple from the
	// start.
	selectStake(1);
	for(int i = 1; i <= TARGETS; i++)
		fadeInAndOut(getTarget(i));
	showClouds();

	keepSubscription(the<GameSocket>().subscribeTo<HalberdShot>([this](const HalberdShot &reply) {
		// Unlocks before looking at the result, because a refused guess must give the screen back
		// too. The first record is taken as the shot just made.
		hold.unlockScreen();
		if(reply.ret == 0 && !reply.shoot_record.empty())
			guessRet(reply.shoot_record.front());
	}));
	keepSubscription(the<GameSocket>().subscribeTo<HalberdGoodsBought>([this](const HalberdGoodsBought &bought) {
		if(bought.ret == 0)
			node<Label>("labelPoints").setText(std::to_string(bought.act28_point));
	}));
}

void ShootHalberdUI::refresh()
{
	const HalberdGameState &state = halberd();
	node<Label>("labelTotalPoints").setText(std::to_string(state.total_points));
	// With 1200 points won and 300 spent, 900 are shown.
	node<Label>("labelPoints").setText(std::to_string(state.total_points - state.used_points));
	node<Label>("labelFreeTimes").setText(std::to_string(state.remain_free_times));

	const auto &start = state.start_time, &end = state.end_time;
	node<Label>("ttfTime").setText(
		text("show_activity.open_time_short", start.year, start.month, start.day, end.year, end.month, end.day));

	shots->set_data(state.shoot_record);
	shots->refresh();
}

void ShootHalberdUI::destroy(bool)
{
	hold.unlockScreen();
}

Node &ShootHalberdUI::getTarget(int number) const
{
	return node("nodeHalberd").requireChild<Sprite>(number);
}

void ShootHalberdUI::selectStake(int stakeNumber)
{
	// Stakes 1 to 5 give 1, 2, 4, 8 and 16, which fit the uint8_t that guess() sends.
	m_multiple = 1 << (stakeNumber - 1); // each stake is twice the stake before it
	for(int i = 1; i <= STAKES; i++) {
		auto &box = node("nodeCheckBox").requireChild<Sprite>(i);
		const bool isSelected = i == stakeNumber;
		box.setFrame(isSelected ? "commonnew_duoxuananniu_Selected.png" : "commonnew_duoxuananniu_Normal.png");
	}
}

// The clouds are clipped to the background picture.
void ShootHalberdUI::showClouds()
{
	constexpr int CLOUD_EFFECT = 42000708, CLOUD_COUNT = 19, BEHIND = -1, SKY_OPACITY = 90;
	constexpr double SECONDS_PER_CLOUD = 0.2;
	constexpr float MIN_HEIGHT_SHARE = 0.4f, MAX_EXTRA_SCALE = 0.5f;
	Node &field = node("nodeHalberd");
	const Size size = field.size();

	const auto background = std::make_shared<Sprite>("ui/yuanmensheji.jpg");
	const auto clip = std::make_shared<Clip>(background);
	clip->setPosition(size.width / 2, size.height * 0.8f);
	field.add(clip, BEHIND);
	auto &sky = clip->addNew<Node>();
	// Cancels the clip's offset, so that the clouds' positions count from the origin of the field,
	// whose size they are derived from.
	sky.setPosition(clip->position() * -1);
	sky.passOpacityToChildren(true);
	sky.setOpacity(SKY_OPACITY);

	const auto addCloud = [&sky, size] {
		auto &random = the<ShowRandom>();
		const auto cloud = SceneEffect::create(CLOUD_EFFECT, {.removes = false});
		cloud->passOpacityToChildren(true);
		cloud->setPosition(0, size.height * random.between(MIN_HEIGHT_SHARE, 1));
		cloud->setScale(1 + MAX_EXTRA_SCALE * random.zeroToOne());
		sky.add(cloud);
	};
	// The last cloud is added after 3.8 seconds, 19 times 0.2. The action runs on `sky` because
	// addCloud keeps a reference to that node.
	sky.run(repeat(CLOUD_COUNT, sequence(wait(SECONDS_PER_CLOUD), call(addCloud))));
}

// ---------------------------------------------------------------- a shot

void ShootHalberdUI::guess(int number)
{
	// Prevents a second guess before the reply, whose handler releases the lock.
	hold.lockScreenUntilReply();
	the<SoundManager>().playButtonClickEffect();
	the<GameSocket>().send(
		GuessHalberdShot{m_data.act_suite_id, m_data.act_ins_id, uint8_t(number), uint8_t(m_multiple)});
}

void ShootHalberdUI::guessRet(const Shot &shot)
{
	constexpr int DRAWN_BOW = 89, FLYING_ARROW = 90, HIT = 904; // effect ids
	constexpr double SECONDS_UNTIL_SHOT = 0.4, FLIGHT_SECONDS = 0.2;
	constexpr Vec2 HAND_POSITION{0, 100}, TARGET_POSITION{0, 410};
	constexpr float SCALE_AT_TARGET = 0.25f;

	hold.lockScreenForAnimation();
	// Chosen by the guess, not by the result: the arrow flies at the guessed target, and which one
	// was hit is shown afterwards.
	Node &place = node("nodeEffect").requireChild<Node>(shot.choose);
	place.add(SceneEffect::create(DRAWN_BOW));
	the<SoundManager>().playEffect("sound/ui/start_attack.wav");

	const auto shoot = [&place] {
		const auto arrow = SceneEffect::create(FLYING_ARROW, {.removes = false});
		arrow->setPosition(HAND_POSITION);
		place.add(arrow);
		arrow->run(sequence(parallel(moveTo(FLIGHT_SECONDS, TARGET_POSITION), scaleTo(FLIGHT_SECONDS, SCALE_AT_TARGET)),
							removeSelf()));
	};
	// Copies `shot`, because the reference points into the reply and this runs 0.6 seconds later.
	const auto land = [=, this, &place] {
		if(isRightGuess(shot)) {
			const auto hit = SceneEffect::create(HIT);
			hit->setPosition(TARGET_POSITION);
			place.add(hit);
		}
		showHitTarget(shot);
	};
	// The bow is drawn at 0, the arrow leaves at 0.4 and lands at 0.6 seconds. The second wait
	// must match the duration of the arrow's own action, which removes the arrow at the landing.
	node("nodeEffect").run(sequence(wait(SECONDS_UNTIL_SHOT), call(shoot), wait(FLIGHT_SECONDS), call(land)));
}

// Shows which target was hit. If the player wrongly guessed the tip, no target is shown.
void ShootHalberdUI::showHitTarget(const Shot &shot)
{
	constexpr double SECONDS_WITHOUT_TARGET = 0.5, BLINK_SECONDS = 1;
	for(int i = 1; i <= TARGETS; i++)
		getTarget(i).setVisible(i == shot.sys);

	const auto end = [=, this] { showResult(shot); };
	if(!isTarget(shot.sys))
		return end();

	Node &target = getTarget(shot.sys);
	// Ends the endless fading, which would disturb the blinking. It may have stopped half
	// transparent, so the blinking branch also resets the opacity.
	target.stopActions();
	// A guess of 2 with a result of 1 hides target 1 for half a second. A guess of 1 with a result
	// of 3 lets target 3 blink three times within a second.
	const bool isWrongTipGuess = shot.choose == TIP && !isRightGuess(shot);
	if(isWrongTipGuess) {
		target.setVisible(false);
		target.run(sequence(wait(SECONDS_WITHOUT_TARGET), call(end)));
	} else {
		target.setOpacity(255);
		target.run(sequence(blink(BLINK_SECONDS, 3), call(end)));
	}
}

void ShootHalberdUI::showResult(const Shot &shot)
{
	hold.unlockScreen();
	Node &field = node("nodeHalberd");
	const Vec2 middle{field.size().width / 2, field.size().height / 2};
	// The word isn't a child of the field, so the middle is converted to world coordinates.
	playResultWord(getResultWord(shot), field.localToWorld(middle));
	if(isRightGuess(shot))
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
	refresh();

	for(int i = 1; i <= TARGETS; i++)
		getTarget(i).setVisible(true);
	// The other targets kept their fading while they were hidden, so just the one that
	// showHitTarget() stopped needs a new start.
	if(isTarget(shot.sys))
		fadeInAndOut(getTarget(shot.sys));
}
