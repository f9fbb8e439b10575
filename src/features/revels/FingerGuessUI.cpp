#include "features/revels/FingerGuessUI.h"
#include "battle/show/Marks.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Particles.h"
#include "engine/Theatre.h"
#include "engine/TileMap.h"
#include "features/activity/ActivityController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"
#include "scene/ShowStage.h"
#include "scene/actors/Role.h"
#include "scene/map/Scenery.h"

namespace {
enum Result { lost, drawn, won = 3 };

constexpr struct {
	int finger;
	const char *picture;
} HANDS[] = {{1, "caiquan_bu.png"}, {2, "caiquan_jiandao.png"}, {4, "caiquan_shitou.png"}};

constexpr int GAMES = 5; // per day
constexpr int HAND = 1; // tag of the hand that keeps changing

void keepChanging(Sprite &hand)
{
	constexpr double EACH = 0.2;
	hand.run(
		forever(sequence(call([&hand, now = 0]() mutable { hand.setFrame(HANDS[now++ % 3].picture); }), wait(EACH))));
}

void showHand(Sprite &hand, int finger)
{
	constexpr float SIZE = 0.8f, LARGE = 1.2f;
	for(auto &it : HANDS)
		if(it.finger == finger)
			hand.setFrame(it.picture);
	hand.stopActions();
	hand.setScale(LARGE);
	hand.run(scaleTo(0.2, SIZE));
}

// Adds a map's layers and objects to the place. Returns the point where the players stand.
Vec2 layMap(Node &place, const std::string &file)
{
	const auto map = the<TileMaps>().load(file);
	if(!map)
		return {};
	auto &ground = place.addNew<Node>();
	for(int i = 1; i <= Scenery::BACKGROUNDS && map->findGroup("bg" + std::to_string(i)); i++)
		for(auto &picture : Scenery::createPictures(*map, i))
			ground.add(std::move(picture));
	for(auto &name : map->layerNames())
		ground.add(map->createLayerNode(name));
	const auto each = [&](const char *group, auto lay) {
		if(const auto *its = map->findGroup(group))
			for(auto &object : its->objects)
				if(const auto made = lay(object.name)) {
					made->setPosition(object.at);
					ground.add(made);
				}
	};
	each("objs", [](auto &name) { return SceneEffect::create(std::atoi(name.c_str()), {.removes = false}); });
	each("particles", [](auto &name) { return Particles::load("particles/" + name + ".plist"); });
	if(const auto *people = map->findGroup("objInUI"))
		for(auto &object : people->objects)
			if(object.name == "positionObj") {
				ground.setX(-object.at.x);
				return object.at;
			}
	return {};
}

const FingerGuess &event()
{
	return the<ActivityController>().latestReply<FingerGuess>();
}
}

std::vector<int> FingerGuessUI::onPullData()
{
	the<GameSocket>().send(EnterFingerGuess{});
	return replyCommandNumbers<FingerGuess>();
}

void FingerGuessUI::initUI()
{
	buildStage();
	for(Node *cake : node("nodeRewardMooncake").children())
		cakePositions.push_back(cake->position());
	animateUndecidedHands();
	auto &socket = the<GameSocket>();
	keepSubscription(socket.subscribeTo<OpponentSought>([this](auto &reply) { enterPreparePhase(reply); }));
	keepSubscription(socket.subscribeTo<OpponentFound>([this](auto &found) { startFingerGuessGame(found); }));
	keepSubscription(socket.subscribeTo<HandShown>([this](auto &reply) { onHandSubmitted(reply); }));
	keepSubscription(socket.subscribeTo<HandsCompared>([this](auto &hands) { bothGuessOver(hands); }));
	refreshOnReplies<OpponentSought>();
	on("onBtnFingerGuess", [this](int finger) { submitHand(finger); });
	onButton("onBtnPlayAgain", [this] { requestOpponent(); });
	resetGame();
}

void FingerGuessUI::finishAnimation()
{
	requestOpponent();
}

void FingerGuessUI::refresh()
{
	node<Label>("labelRemainTimes")
		.setText(text("show_activity.finger_guess_remain_times", event().remain_times, GAMES));
}

void FingerGuessUI::destroy(bool)
{
	the<GameSocket>().send(LeaveFingerGuess{});
	hold.unlockScreen();
}

// ---------------------------------------------------------------- the stage

void FingerGuessUI::buildStage()
{
	constexpr float DESIGN_HEIGHT = 640, WIDE = 700;
	Node &ground = node("nodeBg");
	const float floor = layMap(ground, "map/410002041.tmx").y;
	ground.setScale(the<Theatre>().visibleSize().height / DESIGN_HEIGHT);
	stage = &node("nodeObject").addNew<ShowStage>(WIDE);
	stage->setY(floor / node("nodeObject").scaleY());
	const auto &role = the<RoleController>();
	placePlayer(me, role.get_career(), role.get_gender(), role.get_name());
	dress(*fighters[me], getHeroEquipment(false));
}

void FingerGuessUI::placePlayer(Side side, int career, int gender, const std::string &name)
{
	constexpr int HP = 999;
	const float place = node(side == me ? "nodeMooncake1" : "nodeMooncake2").position().x;
	Node &floor = node("nodeObject");
	fighters[side] =
		&stage->addCharacter(career, gender, {(place - floor.position().x) / floor.scaleX(), 0}, side == foe);
	fighters[side]->attr.hp = HP;
	node<Label>(side == me ? "labelName1" : "labelName2").setText(name);
}

void FingerGuessUI::animateUndecidedHands()
{
	constexpr int FRAME = 35;
	for(const char *place : {"nodeFingerGuess1", "nodeFingerGuess2"})
		node(place).add(SceneEffect::create(FRAME, {.removes = false}));
	keepChanging(node("nodeFingerIdle2").requireChild<Sprite>(HAND));
}

// ---------------------------------------------------------------- the search for an opponent

void FingerGuessUI::resetGame()
{
	for(const char *name :
		{"nodeFingerIdle1", "nodeFingerIdle2", "nodeFingerGuess1", "nodeFingerGuess2", "sprFingerGuess1",
		 "sprFingerGuess2", "nodeMooncake2", "nodeMenu", "nodeMsg", "nodeResult", "labelName2"})
		node(name).setVisible(false);
	setCountdownVisible(false);
	if(fighters[foe])
		stage->removeCharacter(*std::exchange(fighters[foe], nullptr));
	const auto lying = node("nodeRewardMooncake").children();
	for(size_t i = 0; i < lying.size(); i++) {
		lying[i]->stopActions();
		lying[i]->setPosition(cakePositions[i]);
		lying[i]->setVisible(true);
	}
	setCakeCount(me, 0);
	setCakeCount(foe, 0);
	m_gameInfo.reset();
}

void FingerGuessUI::requestOpponent()
{
	resetGame();
	hold.lockScreenUntilReply();
	the<GameSocket>().send(FindOpponent{});
}

void FingerGuessUI::enterPreparePhase(const OpponentSought &reply)
{
	hold.unlockScreen();
	if(reply.res == 0 && !m_gameInfo)
		setSearchMessageVisible(true);
}

// Shows or hides the message that the server looks for an opponent. Its dots come and go, and the text stays centred.
void FingerGuessUI::setSearchMessageVisible(bool visible)
{
	constexpr int DOTS = 3;
	node("nodeMsg").setVisible(visible);
	node("nodeMatching").setVisible(visible);
	Node &words = node("nodeWords"), &dots = node("nodeDots");
	dots.stopActions();
	if(!visible)
		return;
	const auto step = [&words, &dots, now = 0]() mutable {
		float wide = 0;
		const auto all = dots.children();
		for(int i = 0; i < std::ssize(all); i++) {
			all[i]->setVisible(i < now);
			wide += i < now ? all[i]->size().width : 0;
		}
		words.setX(-wide / 4);
		now = (now + 1) % (DOTS + 1);
	};
	dots.run(forever(sequence(call(step), wait(1))));
}

void FingerGuessUI::startFingerGuessGame(const OpponentFound &found)
{
	m_gameInfo = found;
	const auto &other =
		found.away_player.player_id == the<RoleController>().getRoleID() ? found.home_player : found.away_player;
	if(fighters[foe])
		stage->removeCharacter(*fighters[foe]);
	placePlayer(foe, other.player_career, other.player_career == Career::eSword ? GenderType::Female : GenderType::Male,
				other.player_name);
	setSearchMessageVisible(false);
	for(const char *name : {"nodeMooncake2", "labelName2", "nodeFingerGuess1", "nodeFingerGuess2"})
		node(name).setVisible(true);
	the<SoundManager>().playEffect("sound/ui/battle_start.wav");
	setHandChoiceVisible(true);
	setCountdownVisible(true);
}

// ---------------------------------------------------------------- choosing and comparing hands

void FingerGuessUI::setHandChoiceVisible(bool enabled)
{
	for(const char *name : {"nodeFingerIdle1", "nodeFingerIdle2", "nodeMenu"})
		node(name).setVisible(enabled);
	for(const char *name : {"sprFingerGuess1", "sprFingerGuess2"})
		node(name).setVisible(!enabled);
	showChosenHand(0);
}

void FingerGuessUI::showChosenHand(int finger)
{
	auto &mine = node("nodeFingerIdle1").requireChild<Sprite>(HAND);
	mine.stopActions();
	if(!finger)
		keepChanging(mine);
	for(auto &it : HANDS) {
		node("nodeMenu").requireChild<MenuItem>(it.finger).setSelected(it.finger == finger);
		if(it.finger == finger)
			mine.setFrame(it.picture);
	}
}

// The countdown is only for information. If the player doesn't choose in time, the server chooses for him.
void FingerGuessUI::setCountdownVisible(bool visible)
{
	constexpr int SECONDS = 15;
	auto &label = node<Label>("labelAutoGuess");
	label.stopActions();
	label.setVisible(visible);
	if(!visible)
		return;
	const auto show = [&label, left = SECONDS]() mutable {
		label.setText(text("show_activity.auto_guess", std::max(left, 0)));
		label.setVisible(left-- >= 0);
	};
	label.run(repeat(SECONDS + 2, sequence(call(show), wait(1))));
}

void FingerGuessUI::submitHand(int finger)
{
	if(!m_gameInfo ||
	   !the<GameSocket>().sendUnlessReplyPending(ShowHand{m_gameInfo->game_id, m_gameInfo->token, uint8_t(finger)}))
		return;
	showChosenHand(finger);
	the<SoundManager>().playEffect("sound/ui/select_attack.wav");
}

void FingerGuessUI::onHandSubmitted(const HandShown &reply)
{
	if(reply.res == 0) {
		node("nodeMenu").setVisible(false);
		setCountdownVisible(false);
	} else
		showChosenHand(0);
}

void FingerGuessUI::bothGuessOver(const HandsCompared &hands)
{
	if(!m_gameInfo || m_gameInfo->game_id != hands.game_id)
		return; // a result of a game that the player has left
	setHandChoiceVisible(false);
	showHand(node<Sprite>("sprFingerGuess1"), hands.my_finger);
	showHand(node<Sprite>("sprFingerGuess2"), hands.peer_finger);
	const Side winner = hands.my_result == lost ? foe : me;
	const bool decided = hands.my_result != drawn;
	if(decided)
		playStrike(winner, hands.winner_skill);
	m_gameInfo->token = hands.new_token;
	setCountdownVisible(m_gameInfo->token > 0);
	constexpr float HIGH = 100;
	const Size screen = the<Theatre>().visibleSize();
	playResultWord(!decided		  ? "caiquan_dapingle.png"
				   : winner == me ? "caiquan_niyingle.png"
								  : "caiquan_nishule.png",
				   {screen.width / 2, screen.height / 2 + HIGH}, whileAlive(*this, [=, this] {
					   if(!isBuilt())
						   return;
					   if(decided)
						   moveCakeToWinner(winner);
					   else
						   setHandChoiceVisible(true);
				   }));
}

void FingerGuessUI::playStrike(Side winner, int skillId)
{
	static constexpr int USUAL = 30100, SPARKS = 10;
	constexpr double LANDS = 0.25; // seconds until the blow lands
	Role *striker = fighters[winner], *struck = fighters[winner == me ? foe : me];
	if(!striker || !struck)
		return;
	if(const auto *move = the<SkillCfg>().getSkillMoveLevel(skillId ? skillId : USUAL, 1, 1))
		stage->perform(*striker, *move);
	const auto land = [struck, light = striker->mRes.mAttackLightID] {
		struck->demoHurt();
		struck->attachedData<Marks>().playEffect(*struck, light, {.movement = SPARKS});
	};
	stage->run(sequence(wait(LANDS), call(whileAlive(*struck, land))));
}

void FingerGuessUI::moveCakeToWinner(Side winner)
{
	constexpr double FLIGHT = 0.5;
	constexpr float FASTER = 5;
	const auto lying = node("nodeRewardMooncake").children();
	const auto next = std::ranges::find_if(lying, [](Node *cake) { return cake->visible(); });
	if(next == lying.end())
		return;
	Node &cake = **next, &place = node(winner == me ? "nodeMooncake1" : "nodeMooncake2");
	const Vec2 to = cake.parent()->worldToLocal(place.localToWorld({}));
	cake.run(sequence(ease(Ease::in, moveTo(FLIGHT, to), FASTER), call([=, this, &cake] {
						  cake.setVisible(false);
						  the<SoundManager>().playEffect("sound/ui/star1.wav");
						  setCakeCount(winner, cakes[winner] + 1);
						  if(m_gameInfo->token == 0)
							  showFinalResult();
						  else
							  setHandChoiceVisible(true);
					  })));
}

void FingerGuessUI::setCakeCount(Side side, int to)
{
	cakes[side] = to;
	auto &number = node<Sprite>(side == me ? "sprMooncakeNum1" : "sprMooncakeNum2");
	number.setFrame("common_phb_" + std::to_string(to) + ".png");
}

void FingerGuessUI::showFinalResult()
{
	node<Sprite>("sprTotalReward").setFrame("common_phb_" + std::to_string(cakes[me]) + ".png");
	for(const char *name : {"nodeMsg", "nodeResult"})
		node(name).setVisible(true);
	node("nodeBtnPlayAgain").setVisible(event().remain_times > 0);
	the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
}
