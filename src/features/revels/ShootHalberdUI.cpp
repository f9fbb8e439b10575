#include "features/revels/ShootHalberdUI.h"
#include "battle/show/SceneEffect.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Controls.h"
#include "features/activity/ActivityController.h"
#include "features/mall/Offer.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Screens.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int TARGETS = 3, TIP = 2, STAKES = 5;
constexpr Vec2 FLIGHT{0, 410}; // distance from the archer to the target

const Halberd &halberd()
{
	return the<ActivityController>().latestReply<Halberd>();
}

// The event that is open in town. Used if the screen was opened without an event's record.
Activity openInTown()
{
	const auto &open = the<ActivityController>().latestReply<HalberdOpen>();
	Activity event;
	event.act_suite_id = open.act_suite_id;
	event.act_ins_id = open.act_ins_id;
	event.act_temp_id = open.act_temp_id;
	return event;
}

void comeAndGo(Node &target)
{
	target.run(forever(sequence(fadeOut(2), fadeIn(2))));
}

void write(Layout &row, const DATA_SHOOT_RECORD_ITEM &shot)
{
	constexpr int MUCH = 500;
	Node &line = row.node("nodeShot");
	const auto put = [&](int place, const std::string &what, std::optional<Rgb> color = {}) {
		auto &label = line.requireChild<Label>(place);
		label.setText(what);
		if(color)
			label.setColor(colorOnDarkBackground(*color));
	};
	put(1, std::to_string(shot.index));
	put(2, text("show_activity.shoot_halberd_choose_" + std::to_string(shot.choose)),
		shot.choose == 1	 ? Color::BLUE
		: shot.choose == TIP ? Color::GOLDEN
							 : Color::CANARY);
	put(3, std::to_string(shot.points), shot.points >= MUCH ? Color::RED : Color::GREEN);
	line.requireChild<Sprite>(4).setFrame(shot.choose == shot.sys ? "common_gou.png" : "common_1_cha.png");
}
}

ShootHalberdUI::ShootHalberdUI(const ScreenArg &arg)
	: m_data(arg.recordAs<Activity>() ? *arg.recordAs<Activity>() : openInTown())
{
}

std::vector<int> ShootHalberdUI::onPullData()
{
	the<GameSocket>().send(AskHalberd{m_data.act_suite_id, m_data.act_ins_id});
	return replyCommandNumbers<Halberd>();
}

void ShootHalberdUI::initUI()
{
	constexpr int ROWS = 10;
	shots = &List<Shot>::createIn(node("nodeRecord"),
								  {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	shots->renderItemHandler = [](ListItem &cell, const Shot &shot) {
		write(cell.load("ui/shootHalberdRecordItem"), shot);
	};
	on("onCheckBox", [this](int box) { selectStake(box); });
	on("onBtnGuess", [this](int number) { guess(number); });
	onButton("onBtnRank", [this] { the<Screens>().show("ActivityRankUI", {.record = m_data}); });
	onButton("onBtnMall",
			 [this] { the<Screens>().show("MallUI2", {.number = MallType::TypeShootHalberdMall, .record = m_data}); });
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_shoot_halberd_activity")); });
	selectStake(1);
	for(int i = 1; i <= TARGETS; i++)
		comeAndGo(getTarget(i));
	showClouds();
	keepSubscription(the<GameSocket>().subscribeTo<HalberdShot>([this](const HalberdShot &reply) {
		hold.unlockScreen();
		if(reply.ret == 0 && !reply.shoot_record.empty())
			guessRet(reply.shoot_record.front());
	}));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13255>([this](const SCMD13255 &bought) {
		if(bought.ret == 0)
			node<Label>("labelPoints").setText(std::to_string(bought.act28_point));
	}));
}

void ShootHalberdUI::refresh()
{
	const auto &now = halberd();
	node<Label>("labelTotalPoints").setText(std::to_string(now.total_points));
	node<Label>("labelPoints").setText(std::to_string(now.total_points - now.used_points));
	node<Label>("labelFreeTimes").setText(std::to_string(now.remain_free_times));
	const auto &from = now.start_time, &to = now.end_time;
	node<Label>("ttfTime").setText(
		text("show_activity.open_time_short", from.year, from.month, from.day, to.year, to.month, to.day));
	shots->set_data(now.shoot_record);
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

void ShootHalberdUI::selectStake(int stakeIndex)
{
	m_multiple = 1 << (stakeIndex - 1);
	for(int i = 1; i <= STAKES; i++)
		node("nodeCheckBox")
			.requireChild<Sprite>(i)
			.setFrame(i == stakeIndex ? "commonnew_duoxuananniu_Selected.png" : "commonnew_duoxuananniu_Normal.png");
}

// The clouds are clipped to the background picture.
void ShootHalberdUI::showClouds()
{
	constexpr int CLOUD = 42000708, CLOUDS = 19, BEHIND = -1, HAZY = 90;
	constexpr double EACH = 0.2;
	constexpr float LOW = 0.4f, LARGER = 0.5f;
	Node &field = node("nodeHalberd");
	const Size size = field.size();
	const auto place = std::make_shared<Sprite>("ui/yuanmensheji.jpg");
	const auto clip = std::make_shared<Clip>(place);
	clip->setPosition(size.width / 2, size.height * 0.8f);
	field.add(clip, BEHIND);
	auto &sky = clip->addNew<Node>();
	sky.setPosition(clip->position() * -1);
	sky.passOpacityToChildren(true);
	sky.setOpacity(HAZY);
	const auto cloud = [&sky, size] {
		auto &random = the<ShowRandom>();
		const auto passing = SceneEffect::create(CLOUD, {.removes = false});
		passing->passOpacityToChildren(true);
		passing->setPosition(0, size.height * random.between(LOW, 1));
		passing->setScale(1 + LARGER * random.zeroToOne());
		sky.add(passing);
	};
	sky.run(repeat(CLOUDS, sequence(wait(EACH), call(cloud))));
}

// ---------------------------------------------------------------- a shot

void ShootHalberdUI::guess(int number)
{
	hold.lockScreenUntilReply();
	the<SoundManager>().playButtonClickEffect();
	the<GameSocket>().send(GuessShot{m_data.act_suite_id, m_data.act_ins_id, uint8_t(number), uint8_t(m_multiple)});
}

void ShootHalberdUI::guessRet(const Shot &shot)
{
	constexpr int DRAWN = 89, FLIES = 90, HITS = 904;
	constexpr double DRAWS = 0.4, FLIGHT_TIME = 0.2;
	constexpr float FAR = 0.25f;
	constexpr Vec2 HAND{0, 100};
	hold.lockScreenForAnimation();
	Node &place = node("nodeEffect").requireChild<Node>(shot.choose);
	place.add(SceneEffect::create(DRAWN));
	the<SoundManager>().playEffect("sound/ui/start_attack.wav");
	const auto fly = [&place] {
		const auto flying = SceneEffect::create(FLIES, {.removes = false});
		flying->setPosition(HAND);
		place.add(flying);
		flying->run(sequence(parallel(moveTo(FLIGHT_TIME, FLIGHT), scaleTo(FLIGHT_TIME, FAR)), removeSelf()));
	};
	const auto land = [=, this, &place] {
		if(shot.choose == shot.sys) {
			const auto hit = SceneEffect::create(HITS);
			hit->setPosition(FLIGHT);
			place.add(hit);
		}
		showHitTarget(shot);
	};
	node("nodeEffect").run(sequence(wait(DRAWS), call(fly), wait(FLIGHT_TIME), call(land)));
}

// Shows which target was hit. If the player wrongly guessed the tip, no target is shown.
void ShootHalberdUI::showHitTarget(const Shot &shot)
{
	constexpr double HIDES = 0.5, BLINKS = 1;
	for(int i = 1; i <= TARGETS; i++)
		getTarget(i).setVisible(i == shot.sys);
	const auto end = [=, this] { showResult(shot); };
	if(shot.sys < 1 || shot.sys > TARGETS)
		return end();
	Node &shown = getTarget(shot.sys);
	shown.stopActions();
	if(shot.choose == TIP && shot.sys != TIP) {
		shown.setVisible(false);
		shown.run(sequence(wait(HIDES), call(end)));
	} else {
		shown.setOpacity(255);
		shown.run(sequence(blink(BLINKS, 3), call(end)));
	}
}

void ShootHalberdUI::showResult(const Shot &shot)
{
	hold.unlockScreen();
	const bool right = shot.choose == shot.sys;
	Node &field = node("nodeHalberd");
	playResultWord(!right			 ? "lianmeng_1_caicuole.png"
				   : shot.sys == TIP ? "lianmeng_1_shuaidaile.png"
									 : "lianmeng_1_caiduile.png",
				   field.localToWorld({field.size().width / 2, field.size().height / 2}));
	if(right)
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
	refresh();
	for(int i = 1; i <= TARGETS; i++)
		getTarget(i).setVisible(true);
	if(shot.sys >= 1 && shot.sys <= TARGETS)
		comeAndGo(getTarget(shot.sys));
}
