/*
 * Plays a game of hands against another player, with the server deciding each round.
 * finishAnimation() starts the search for an opponent; when one is found, m_gameInfo is set and
 * the hand buttons appear. Each comparison of hands then leads through a strike and a result word
 * to a cake that flies to the winner, or straight to a new choice after a draw. The token in
 * m_gameInfo belongs to the current round, and a token of 0 means that the game is over.
 * resetGame() brings the screen back to the state before a search.
 */
#include "features/revels/FingerGuessUI.h"
#include "app/GameMgr.h"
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
#include "features/revels/RevelsController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"
#include "scene/ShowStage.h"
#include "scene/actors/Role.h"
#include "scene/map/Scenery.h"

namespace {
// Compared with my_result of the server. bothGuessOver() tests for `lost` and `drawn`; any other
// value counts as a win.
enum Result { lost, drawn, won = 3 };

constexpr struct {
	int finger; // as numbered by the server; also the tag of its button
	const char *picture;
} HANDS[] = {{1, "caiquan_bu.png"}, {2, "caiquan_jiandao.png"}, {4, "caiquan_shitou.png"}};

// The sprite with this tag exists in both nodeFingerIdle1 and nodeFingerIdle2.
constexpr int CHANGING_HAND_TAG = 1;

void keepChanging(Sprite &hand)
{
	constexpr double SECONDS_PER_PICTURE = 0.2;
	// The index lives in the callback and goes 0, 1, 2, 0, so the three pictures repeat every 0.6
	// seconds.
	const auto showNextPicture = [&hand, index = 0]() mutable {
		hand.setFrame(HANDS[index].picture);
		index = (index + 1) % std::size(HANDS);
	};
	hand.run(forever(sequence(call(showNextPicture), wait(SECONDS_PER_PICTURE))));
}

const char *getHandPicture(int finger)
{
	for(auto &hand : HANDS)
		if(hand.finger == finger)
			return hand.picture;
	// For a number that isn't in HANDS, such as 0 or 3, showHand() keeps the picture that the
	// sprite already has.
	return nullptr;
}

void showHand(Sprite &hand, int finger)
{
	constexpr float FIRST_SCALE = 1.2f, FINAL_SCALE = 0.8f;
	if(const char *picture = getHandPicture(finger))
		hand.setFrame(picture);
	// A scaling left over from the previous round would otherwise compete with the new one.
	hand.stopActions();
	hand.setScale(FIRST_SCALE);
	hand.run(scaleTo(0.2, FINAL_SCALE));
}

const char *getResultPicture(bool isDecided, bool hasWon)
{
	if(!isDecided)
		return "caiquan_dapingle.png";
	return hasWon ? "caiquan_niyingle.png" : "caiquan_nishule.png";
}

// Creates a node for each object of the group.
template <class Create>
void addMapObjects(Node &ground, const TileMap &map, const char *groupName, const Create &createNode)
{
	const auto *group = map.findGroup(groupName);
	if(!group)
		return;
	// The name of an object tells `createNode` what to create. If it returns null, the object is
	// left out.
	for(auto &object : group->objects)
		if(const auto objectNode = createNode(object.name)) {
			objectNode->setPosition(object.at);
			ground.add(objectNode);
		}
}

// Adds a map's layers and objects to the node. Returns the point where the players stand.
Vec2 addMap(Node &parent, const std::string &file)
{
	const auto map = the<TileMaps>().load(file);
	if(!map)
		return {};

	auto &ground = parent.addNew<Node>();
	// The groups are numbered without gaps: with "bg1", "bg2" and "bg4" in the map, the loop ends
	// after "bg2".
	for(int i = 1; i <= Scenery::BACKGROUNDS && map->findGroup("bg" + std::to_string(i)); i++)
		for(auto &picture : Scenery::createPictures(*map, i))
			ground.add(std::move(picture));
	for(auto &name : map->layerNames())
		ground.add(map->createLayerNode(name));
	// In this group the names are the numbers of effects, in the next one the names of particle
	// files.
	addMapObjects(ground, *map, "objs",
				  [](auto &name) { return SceneEffect::create(std::atoi(name.c_str()), {.removes = false}); });
	addMapObjects(ground, *map, "particles",
				  [](auto &name) { return Particles::load("particles/" + name + ".plist"); });

	const auto *people = map->findGroup("objInUI");
	if(!people)
		return {};
	for(auto &object : people->objects)
		if(object.name == "positionObj") {
			// Shifts the whole map so that the players' point is at x 0 of the parent: a point at
			// 500 moves the ground to -500. The returned point is not shifted, and the caller uses
			// just its y.
			ground.setX(-object.at.x);
			return object.at;
		}
	return {};
}

const FingerGuessEntered &event()
{
	return the<RevelsController>().getFingerGuess();
}
}

std::vector<int> FingerGuessUI::onPullData()
{
	the<GameSocket>().send(EnterFingerGuess{});
	return replyCommandNumbers<FingerGuessEntered>();
}

void FingerGuessUI::initUI()
{
	buildStage();
	// The cakes' places in the layout are remembered before the first resetGame(), which puts the
	// cakes back there.
	for(Node *cake : node("nodeRewardMooncake").children())
		cakePositions.push_back(cake->position());
	animateUndecidedHands();

	subscribeToMessages();
	// The handler receives the tag of the tapped button, which is the number of the hand.
	on("onBtnFingerGuess", [this](int finger) { submitHand(finger); });
	onButton("onBtnPlayAgain", [this] { requestOpponent(); });
	resetGame();
}

void FingerGuessUI::subscribeToMessages()
{
	auto &socket = the<GameSocket>();
	keepSubscription(socket.subscribeTo<FingerGuessOpponentSought>([this](auto &reply) { enterPreparePhase(reply); }));
	keepSubscription(
		socket.subscribeTo<FingerGuessOpponentFound>([this](auto &found) { startFingerGuessGame(found); }));
	keepSubscription(socket.subscribeTo<HandShown>([this](auto &reply) { onHandSubmitted(reply); }));
	keepSubscription(socket.subscribeTo<HandsCompared>([this](auto &hands) { bothGuessOver(hands); }));
	refreshOnReplies<FingerGuessOpponentSought>();
}

void FingerGuessUI::finishAnimation()
{
	requestOpponent();
}

void FingerGuessUI::refresh()
{
	constexpr int GAMES_PER_DAY = 5;
	node<Label>("labelRemainTimes")
		.setText(text("show_activity.finger_guess_remain_times", event().remain_times, GAMES_PER_DAY));
}

void FingerGuessUI::destroy(bool)
{
	the<GameSocket>().send(LeaveFingerGuess{});
	// The screen may be closed while the search request is still unanswered; its lock must not
	// stay behind.
	hold.unlockScreen();
}

// ---------------------------------------------------------------- the stage

void FingerGuessUI::buildStage()
{
	constexpr float DESIGN_HEIGHT = 640, STAGE_WIDTH = 700;
	Node &background = node("nodeBg");
	const float floorY = addMap(background, "map/410002041.tmx").y;
	// The map is scaled to fill the height: a visible height of 720 gives 1.125.
	background.setScale(the<Theatre>().visibleSize().height / DESIGN_HEIGHT);
	stage = &node("nodeObject").addNew<ShowStage>(STAGE_WIDTH);
	// Dividing cancels the scale of nodeObject: a floor at 120 and a scale of 1.2 give 100, which
	// appears at 120 again.
	stage->setY(floorY / node("nodeObject").scaleY());

	const auto &role = the<RoleController>();
	placePlayer(me, role.get_career(), role.get_gender(), role.get_name());
	dress(*fighters[me], getHeroEquipment(false));
}

void FingerGuessUI::placePlayer(Side side, int career, int gender, const std::string &name)
{
	constexpr int HP = 999;
	const float cakesX = node(side == me ? "nodeMooncake1" : "nodeMooncake2").position().x;
	const Node &stageNode = node("nodeObject");
	// Converts the x of the player's cakes to the stage, so that the fighter stands in line with
	// them. With cakes at 300, the node at 500 and a scale of 2, x is -100.
	const float x = (cakesX - stageNode.position().x) / stageNode.scaleX();
	const bool facesLeft = side == foe;
	fighters[side] = &stage->addCharacter(career, gender, {x, 0}, facesLeft);
	fighters[side]->attr.hp = HP;
	node<Label>(side == me ? "labelName1" : "labelName2").setText(name);
}

void FingerGuessUI::animateUndecidedHands()
{
	constexpr int FRAME_EFFECT = 35;
	for(const char *name : {"nodeFingerGuess1", "nodeFingerGuess2"})
		node(name).add(SceneEffect::create(FRAME_EFFECT, {.removes = false}));
	// The opponent's hand starts here and is just hidden and shown afterwards. The player's own
	// hand is started by showChosenHand().
	keepChanging(node("nodeFingerIdle2").requireChild<Sprite>(CHANGING_HAND_TAG));
}

// ---------------------------------------------------------------- the search for an opponent

void FingerGuessUI::resetGame()
{
	for(const char *name :
		{"nodeFingerIdle1", "nodeFingerIdle2", "nodeFingerGuess1", "nodeFingerGuess2", "sprFingerGuess1",
		 "sprFingerGuess2", "nodeMooncake2", "nodeMenu", "nodeMsg", "nodeResult", "labelName2"})
		node(name).setVisible(false);
	setCountdownVisible(false);
	// The pointer is cleared together with the removal, because playStrike() and
	// startFingerGuessGame() take a set pointer for a living fighter. The player's own fighter
	// stays for the next game.
	if(fighters[foe])
		stage->removeCharacter(*std::exchange(fighters[foe], nullptr));
	resetCakes();
	m_gameInfo.reset();
}

// Puts all cakes back on the table.
void FingerGuessUI::resetCakes()
{
	const auto cakeNodes = node("nodeRewardMooncake").children();
	for(size_t i = 0; i < cakeNodes.size(); i++) {
		// A cake that is still flying would leave its place again and be counted on arrival.
		cakeNodes[i]->stopActions();
		// The positions were stored in the order of the children, so that order must not change
		// while the screen exists.
		cakeNodes[i]->setPosition(cakePositions[i]);
		cakeNodes[i]->setVisible(true);
	}
	setCakeCount(me, 0);
	setCakeCount(foe, 0);
}

void FingerGuessUI::requestOpponent()
{
	resetGame();
	// enterPreparePhase() releases the lock when the server has answered the request.
	hold.lockScreenUntilReply();
	the<GameSocket>().send(FindFingerGuessOpponent{});
}

void FingerGuessUI::enterPreparePhase(const FingerGuessOpponentSought &reply)
{
	hold.unlockScreen();
	// If the opponent was found before this reply arrived, the game is already running and the
	// search message must stay hidden.
	if(reply.res == 0 && !m_gameInfo)
		setSearchMessageVisible(true);
}

// Shows or hides the message that the server looks for an opponent. Its dots come and go, and the text stays centred.
void FingerGuessUI::setSearchMessageVisible(bool visible)
{
	constexpr int DOTS = 3;
	node("nodeMsg").setVisible(visible);
	node("nodeMatching").setVisible(visible);
	Node &message = node("nodeWords"), &dots = node("nodeDots");
	// Also needed when showing the message, so that two loops never change the dots at once.
	dots.stopActions();
	if(!visible)
		return;

	const auto showNextDots = [&message, &dots, visibleDots = 0]() mutable {
		float dotsWidth = 0;
		const auto dotNodes = dots.children();
		for(int i = 0; i < std::ssize(dotNodes); i++) {
			const bool isDotVisible = i < visibleDots;
			dotNodes[i]->setVisible(isDotVisible);
			if(isDotVisible)
				dotsWidth += dotNodes[i]->size().width;
		}
		// Three dots with a width of 8 each move the text to -6; without visible dots it is at 0.
		message.setX(-dotsWidth / 4);
		// There are four steps, from no dot to three dots, and then it starts again.
		visibleDots = (visibleDots + 1) % (DOTS + 1);
	};
	dots.run(forever(sequence(call(showNextDots), wait(1))));
}

void FingerGuessUI::startFingerGuessGame(const FingerGuessOpponentFound &found)
{
	// A copy is kept, because the id and the token are needed for each hand that is submitted.
	m_gameInfo = found;
	// The message describes both players, and the opponent is the one who doesn't have the
	// player's own id.
	const bool isAwayPlayer = found.away_player.player_id == the<RoleController>().getRoleID();
	const auto &opponent = isAwayPlayer ? found.home_player : found.away_player;
	// The opponent's gender is derived from the career.
	const auto gender = opponent.player_career == Career::eSword ? GenderType::Female : GenderType::Male;
	// placePlayer() overwrites the pointer, so a previous opponent has to leave the stage first.
	if(fighters[foe])
		stage->removeCharacter(*fighters[foe]);
	placePlayer(foe, opponent.player_career, gender, opponent.player_name);

	setSearchMessageVisible(false);
	for(const char *name : {"nodeMooncake2", "labelName2", "nodeFingerGuess1", "nodeFingerGuess2"})
		node(name).setVisible(true);
	the<SoundManager>().playEffect("sound/ui/battle_start.wav");
	setHandChoiceVisible(true);
	setCountdownVisible(true);
}

// ---------------------------------------------------------------- choosing and comparing hands

void FingerGuessUI::setHandChoiceVisible(bool visible)
{
	for(const char *name : {"nodeFingerIdle1", "nodeFingerIdle2", "nodeMenu"})
		node(name).setVisible(visible);
	// The compared hands take the place of the changing ones, so exactly one of the two pairs is
	// switched on.
	for(const char *name : {"sprFingerGuess1", "sprFingerGuess2"})
		node(name).setVisible(!visible);
	// Clears the choice of the last round in both cases. When the hands are hidden, the own hand
	// is thus already changing again for the next round.
	showChosenHand(NO_HAND);
}

void FingerGuessUI::showChosenHand(int finger)
{
	auto &ownHand = node("nodeFingerIdle1").requireChild<Sprite>(CHANGING_HAND_TAG);
	ownHand.stopActions();
	if(finger == NO_HAND)
		keepChanging(ownHand);
	// Goes through all hands, since the button chosen before must also be deselected.
	for(auto &hand : HANDS) {
		const bool isChosen = hand.finger == finger;
		node("nodeMenu").requireChild<MenuItem>(hand.finger).setSelected(isChosen);
		if(isChosen)
			ownHand.setFrame(hand.picture);
	}
}

// The countdown is only for information. If the player doesn't choose in time, the server chooses for him.
void FingerGuessUI::setCountdownVisible(bool visible)
{
	constexpr int SECONDS = 15;
	auto &label = node<Label>("labelAutoGuess");
	// An earlier countdown would go on writing to the label and would hide it too soon.
	label.stopActions();
	label.setVisible(visible);
	if(!visible)
		return;

	const auto showNextSecond = [&label, secondsLeft = SECONDS]() mutable {
		label.setText(text("show_activity.auto_guess", std::max(secondsLeft, 0)));
		label.setVisible(secondsLeft >= 0);
		secondsLeft--;
	};
	// Showing 15 down to 0 takes 16 calls; in the 17th, secondsLeft is -1.
	constexpr int CALLS = SECONDS + 2; // the last call hides the label
	label.run(repeat(CALLS, sequence(call(showNextSecond), wait(1))));
}

void FingerGuessUI::submitHand(int finger)
{
	if(!m_gameInfo)
		return;
	const ShowHand request{m_gameInfo->game_id, m_gameInfo->token, uint8_t(finger)};
	// While a reply is pending, another tap changes nothing, so the marked hand remains the one
	// that was sent.
	if(!the<GameSocket>().sendUnlessReplyPending(request))
		return;
	showChosenHand(finger);
	the<SoundManager>().playEffect("sound/ui/select_attack.wav");
}

void FingerGuessUI::onHandSubmitted(const HandShown &reply)
{
	// Once the hand is accepted, the buttons disappear and it can't be changed. Otherwise the
	// buttons and the countdown stay, and the player can choose again.
	if(reply.res == 0) {
		node("nodeMenu").setVisible(false);
		setCountdownVisible(false);
	} else
		showChosenHand(NO_HAND);
}

void FingerGuessUI::bothGuessOver(const HandsCompared &hands)
{
	constexpr float RESULT_Y = 100; // above the middle of the screen
	if(!m_gameInfo || m_gameInfo->game_id != hands.game_id)
		return; // a result of a game that the player has left

	// Makes the sprites visible that showHand() fills next.
	setHandChoiceVisible(false);
	showHand(node<Sprite>("sprFingerGuess1"), hands.my_finger);
	showHand(node<Sprite>("sprFingerGuess2"), hands.peer_finger);

	const bool isDecided = hands.my_result != drawn;
	// After a draw this is `me`, but then neither a strike nor a cake follows, and
	// getResultPicture() ignores the winner.
	const Side winner = hands.my_result == lost ? foe : me;
	if(isDecided)
		playStrike(winner, hands.winner_skill);
	// Stored before the cake flies, because onCakeArrived() reads it to see whether the game is
	// over.
	m_gameInfo->token = hands.new_token;
	// The time for the next round already runs while the result of this one is shown.
	setCountdownVisible(m_gameInfo->token > 0);

	// Captures copies, because it runs when the result word has ended and `hands` may no longer
	// exist.
	const auto continueGame = [=, this] {
		if(!isBuilt())
			return;
		if(isDecided)
			moveCakeToWinner(winner);
		else
			setHandChoiceVisible(true);
	};
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 wordPosition{screen.width / 2, screen.height / 2 + RESULT_Y * the<GameMgr>().getScaleFactor()};
	playResultWord(getResultPicture(isDecided, winner == me), wordPosition, whileAlive(*this, continueGame));
}

void FingerGuessUI::playStrike(Side winner, int skillId)
{
	static constexpr int DEFAULT_SKILL = 30100, SPARKS = 10;
	constexpr double SECONDS_UNTIL_HIT = 0.25;
	Role *attacker = fighters[winner], *victim = fighters[winner == me ? foe : me];
	if(!attacker || !victim)
		return;

	// A skill id of 0 selects the default skill. If the skill has no such move, the attacker
	// stands still, but the victim is still hit.
	if(const auto *move = the<SkillCfg>().getSkillMoveLevel(skillId ? skillId : DEFAULT_SKILL, 1, 1))
		stage->perform(*attacker, *move);
	const auto hit = [victim, light = attacker->mRes.mAttackLightID] {
		victim->demoHurt();
		victim->attachedData<Marks>().playEffect(*victim, light, {.movement = SPARKS});
	};
	// The opponent may be removed by resetGame() before the hit, so the callback depends on the
	// victim being alive.
	stage->run(sequence(wait(SECONDS_UNTIL_HIT), call(whileAlive(*victim, hit))));
}

void FingerGuessUI::moveCakeToWinner(Side winner)
{
	constexpr double FLIGHT_SECONDS = 0.5;
	constexpr float ACCELERATION = 5;
	const auto cakeNodes = node("nodeRewardMooncake").children();
	// Cakes that have been won are invisible, so the first visible one is the next to be taken.
	const auto nextCake = std::ranges::find_if(cakeNodes, [](Node *cake) { return cake->visible(); });
	if(nextCake == cakeNodes.end())
		return;

	Node &cake = **nextCake, &winnersCakes = node(winner == me ? "nodeMooncake1" : "nodeMooncake2");
	// The cake moves in the coordinates of its own parent, so the winner's place is converted from
	// its node to the screen and from there to that parent.
	const Vec2 destination = cake.parent()->worldToLocal(winnersCakes.localToWorld({}));
	cake.run(sequence(ease(Ease::in, moveTo(FLIGHT_SECONDS, destination), ACCELERATION),
					  call([=, this, &cake] { onCakeArrived(winner, cake); })));
}

// The game still exists here, because resetGame() stops all flights of cakes.
void FingerGuessUI::onCakeArrived(Side winner, Node &cake)
{
	cake.setVisible(false);
	the<SoundManager>().playEffect("sound/ui/star1.wav");
	// The cake counts on arrival, so the number changes when the cake disappears.
	setCakeCount(winner, cakes[winner] + 1);
	const bool isGameOver = m_gameInfo->token == 0;
	if(isGameOver)
		showFinalResult();
	else
		setHandChoiceVisible(true);
}

void FingerGuessUI::setCakeCount(Side side, int count)
{
	// The count and its picture are changed together; a count of 2 shows "common_phb_2.png".
	cakes[side] = count;
	auto &number = node<Sprite>(side == me ? "sprMooncakeNum1" : "sprMooncakeNum2");
	number.setFrame("common_phb_" + std::to_string(count) + ".png");
}

void FingerGuessUI::showFinalResult()
{
	// The total is the number of cakes the player has won, whoever won the last round.
	node<Sprite>("sprTotalReward").setFrame("common_phb_" + std::to_string(cakes[me]) + ".png");
	for(const char *name : {"nodeMsg", "nodeResult"})
		node(name).setVisible(true);
	node("nodeBtnPlayAgain").setVisible(event().remain_times > 0);
	the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
}
