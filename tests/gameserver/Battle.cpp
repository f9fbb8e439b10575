/*
 * Runs battles that the server decides, each in a host of its own. Requests of the players are
 * looked up with Battle::of() and passed to the host; what the host answers piles up as encoded
 * frames in pendingFrames. The tick of each player calls update(), which advances the simulation
 * and then delivers these frames to the clients and to the listeners registered with on(). The
 * players in a battle share its ownership, so it ends with the last leave(). When a player without
 * such a battle has loaded a scene, the fight is left to the client.
 */
#include "gameserver/Battle.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "engine/Signal.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_24.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/DropItem.h"
#include "server/ServerLogic.h"
#include <filesystem>

namespace {
// The simulation runs in steps of FRAME_SECONDS. After a stall, it catches up at most MAX_CATCH_UP_SECONDS.
constexpr double FRAME_SECONDS = 1 / 30.0, MAX_CATCH_UP_SECONDS = 1;

// High byte first: 0x01 and 0x02 in bytes 2 and 3 give 258.
uint16_t frameCommand(std::string_view frame)
{
	return uint8_t(frame[2]) << 8 | uint8_t(frame[3]);
}

// Messages with the numbers from BattleSnapshot to the end of its thousand are reserved for battle hosts.
bool isInHostRange(uint16_t command)
{
	constexpr int FIRST = BattleSnapshot::command.number, RANGE = 1000;
	return command >= FIRST && command / RANGE == FIRST / RANGE;
}

// Some of the host's messages are only for the game server: reports of hits and deaths, results and errors.
bool isForPlayers(uint16_t command)
{
	return command != MonsterHurt::command.number && command != FighterDied::command.number &&
		   !isInHostRange(command) && command != BattleHostError::command.number &&
		   command != FlagBattleHostResult::command.number;
}

void updateBattle(Player &player)
{
	// Each player in a battle causes this call, but no step is simulated twice: the first call
	// moves simulatedUntil forward, and the next one finds less than a frame left.
	if(Battle *battle = Battle::of(player))
		battle->update();
}

void launchSkill(Player &player, const ReportSkillMoveLaunched &request)
{
	Battle *battle = Battle::of(player);
	if(!battle)
		return;

	callIfSet(battle->onSkillUsed, player, request.skill_id);
	battle->forwardAction(player, request,
						  SkillMoveLaunched{.scene_id = player.scene,
											.instance_id = player.id,
											.dir = request.dir,
											.skill_id = request.skill_id,
											.skill_lv = request.skill_lv,
											.posture_index = request.posture_index});
}

void changeTappedSkillLevel(Player &player, const ReportTappedSkillLevel &request)
{
	if(Battle *battle = Battle::of(player))
		battle->forwardAction(player, request, TappedSkillLevel{request.player_id, request.level});
}

void enterNextArea(Player &player, const EnterNextArea &)
{
	if(Battle *battle = Battle::of(player))
		battle->enterNextArea();
}

void pickUpItem(Player &player, const PickUpItem &request)
{
	if(Battle *battle = Battle::of(player))
		battle->sendToHost(request);
}

void onSceneLoaded(Player &player, const ReportSceneLoaded &)
{
	if(Battle *battle = Battle::of(player)) {
		battle->onPlayerLoaded(player);
		return;
	}

	player.push(FightReadiness{.flag = 1});
	callIfSet(player.data<ClientBattle>().onLoaded);
}

const Feature battles([](GameServer &server) {
	server.callOnPlayerTick(updateBattle);
	server.answer<ReportSkillMoveLaunched>(launchSkill);
	server.answer<ReportTappedSkillLevel>(changeTappedSkillLevel);
	server.answer<EnterNextArea>(enterNextArea);
	server.answer<PickUpItem>(pickUpItem);
	server.answer<ReportSceneLoaded>(onSceneLoaded);
});
}

Battle *Battle::of(Player &player)
{
	return player.data<std::shared_ptr<Battle>>().get();
}

Battle::Battle(GameServer &server, ObjId scene, FoeFactors foes) : scene(scene), simulatedUntil(now())
{
	std::error_code missing; // Battles write no files, so they can do without a temporary folder.
	// The host may send as long as it exists. pendingFrames is declared before it in the class, so
	// it is created earlier and destroyed later.
	host = std::make_unique<BattleHost>(
		BattleHost::Launch{.resources = {"res/", "res/ui/", "res/armature/"},
						   .data = std::filesystem::temp_directory_path(missing).string(),
						   .send = [this](const std::string &frame) { pendingFrames.push_back(frame); },
						   .log = [](const std::string &) {}});
	// The seed is the time on the wall clock. Tests set this clock, so their battles are repeatable.
	host->runInHostRuntime([this] { the<GameRandom>().seed(simulatedUntil); });

	on<HostedAreaCleared>([this](const HostedAreaCleared &) { areaCleared = true; });
	on<ItemDropped>([this](const ItemDropped &drop) { drops[drop.instance_id] = drop.reward_item; });
	on<ItemPickedUp>([this](const ItemPickedUp &pickUp) { onItemPickedUp(pickUp); });
	on<BattleHostError>([&server](const BattleHostError &error) {
		if(server.log)
			server.log("error in a battle: " + error.exception);
	});

	// The subscription has to exist before the scene is created, or monsters that join during its
	// creation would keep the values of the tables.
	applyFoeFactors(foes);
	sendToHost(CreateBattleScene{scene});
}

// The clients are told of a monster before its values are multiplied, so its new life is sent afterwards.
void Battle::applyFoeFactors(FoeFactors factors)
{
	if(factors.life == 1 && factors.attack == 1)
		return;
	host->runInHostRuntime([=, this] {
		monsterSubscription = the<Event>().Register(ON_SCENE_MON_ADDED, [factors](Obj &monster) {
			// The right assignment comes first: a limit of 1000 with factor 1.5 becomes 1500, and
			// the current life is then set to these 1500.
			monster.attr.hp = monster.attr.hpLim *= factors.life;
			monster.attr.total_attack *= factors.attack;
			the<Scene>().authority->onLifeChanged(monster);
		});
	});
}

void Battle::join(Player &player, Entry entry)
{
	leaveScene(player);

	DATA_SCENE_USER fighter = makeSceneUser(player);
	fighter.x = entry.x;
	fighter.y = entry.y;
	fighter.mount_id = 0;
	fighter.battle_attr = player.role.ba;
	// The limit is multiplied first, since it is the default for the current life: 2000 with
	// factor 1.5 gives 3000 of 3000, or 500 of 3000 if 500 remained from an earlier fight.
	fighter.battle_attr->hpLim *= entry.lifeFactor;
	fighter.battle_attr->hp = entry.remainingLife.value_or(fighter.battle_attr->hpLim);

	// Taken before the host knows the new player, so the lists show only the others; the player's
	// own position goes into `self`.
	const BattleSnapshot snapshot = requestSnapshot();
	player.scene = scene;
	player.x = entry.x;
	player.y = entry.y;
	player.push(SceneEntered{
		.scene = scene, .self = DATA_SCENE_SELF{entry.x, entry.y}, .roles = snapshot.roles, .mons = snapshot.mons});

	// Has to precede the insertion into `players`, or the player would be told of their own
	// arrival.
	showNewFighter(fighter);
	sendToHost(AddPlayerToScene{.player = fighter});
	players.push_back(&player);
	loadingPlayers.insert(&player);
	player.data<std::shared_ptr<Battle>>() = shared_from_this();
}

void Battle::join(const DATA_SCENE_USER &bot)
{
	sendToHost(AddPlayerToScene{.player = bot});
	showNewFighter(bot);
}

void Battle::showNewFighter(const DATA_SCENE_USER &fighter)
{
	for(Player *player : players)
		if(!playersHidingOthers.contains(player->id))
			player->push(PlayerEnteredScene{fighter});
}

std::vector<DATA_SCENE_USER> Battle::setOtherPlayersHidden(const Player &viewer, bool hidden)
{
	if(hidden) {
		playersHidingOthers.insert(viewer.id);
		return {};
	}

	playersHidingOthers.erase(viewer.id);
	auto otherPlayers = requestSnapshot().roles;
	std::erase_if(otherPlayers, [&](auto &it) { return it.player_id == viewer.id; });
	return otherPlayers;
}

void Battle::leave(Player &player)
{
	// Removed from the lists first, so that pushAll() below reaches only those who stay. The
	// player's own pointer to the battle is kept until the end, because it may be the last one.
	std::erase(players, &player);
	playersHidingOthers.erase(player.id);
	loadingPlayers.erase(&player);
	waitingPlayers.erase(&player);
	sendToHost(RemoveFromScene{player.id});
	pushAll(ObjectLeftScene{scene, player.id});

	callIfSet(onPlayerLeft, player); // this callback may end the fight for the other players
	notifyWhenAllLoaded(); // the other players may have waited only for this one

	// If this was the last player, the battle is destroyed at the end of this function.
	const auto releasedBattle = std::move(player.data<std::shared_ptr<Battle>>());
}

void Battle::onItemPickedUp(const ItemPickedUp &pickUp)
{
	// Extracting the drop makes sure that it is given only once; for an unknown id the result is
	// empty. If the receiver is no longer among the players, the drop is gone without a reward.
	const auto drop = drops.extract(pickUp.instance_id);
	const ObjId receiverId = pickUp.player_id ? pickUp.player_id : defaultDropReceiver;
	const auto receiver = std::ranges::find(players, receiverId, &Player::id);
	if(!drop || receiver == players.end())
		return;

	giveRewards(**receiver, {drop.mapped()});
	restoreFromDrop(receiverId, drop.mapped());
}

void Battle::giveRemainingDrops()
{
	const auto remainingDrops = std::exchange(drops, {});
	for(auto &[id, reward] : remainingDrops)
		for(Player *player : players)
			giveRewards(*player, {reward});
}

void Battle::dropReward(const DATA_REWARD_ITEM &reward, Vec2 position)
{
	host->runInHostRuntime([&] {
		const auto item = DropItem::create({reward});
		item->setInstID(the<Scene>().reserveId(ObjType::eDropItem));
		item->setPosition(position);
		the<Scene>().objJoinScene(item);
		the<Scene>().authority->onItemDropped(*item);
	});
}

void Battle::restoreFromDrop(ObjId fighterId, const DATA_REWARD_ITEM &drop)
{
	host->runInHostRuntime([&] {
		Obj *fighter = the<Scene>().findObj(fighterId);
		if(fighter && drop.type == RewardType::eInBattleHpUp)
			fighter->hpRecover(drop.num);
		if(fighter && drop.type == RewardType::eInBattleForceUp)
			fighter->forceRecover(drop.num);
	});
}

int64_t Battle::currentLife(ObjId fighterId)
{
	for(auto &fighter : requestSnapshot().roles)
		if(fighter.player_id == fighterId && fighter.battle_attr)
			return fighter.battle_attr->hp;
	return 0;
}

Battle::Entry Battle::shiftToCurrentArea(Entry entry)
{
	host->runInHostRuntime([&] {
		if(const auto &area = the<Scene>().areas.current)
			entry.x += area->x;
	});
	return entry;
}

void Battle::onPlayerLoaded(Player &player)
{
	// With two players, the first to load gets flag 0 and joins the waiting ones. The second gets
	// flag 1, and the first is then told by AllPlayersLoaded.
	loadingPlayers.erase(&player);
	player.push(FightReadiness{.flag = haveAllLoaded()});

	host->runInHostRuntime([&] {
		if(areaCleared && sceneKind(the<ServerLogic>().getSceneType()).serverClearsAreas)
			player.push(AreaCleared{scene}); // the other players were told before this one arrived
	});

	if(!haveAllLoaded())
		waitingPlayers.insert(&player);
	notifyWhenAllLoaded();
}

// Notifies only the waiting players, so that a player who joins late doesn't interrupt the others.
void Battle::notifyWhenAllLoaded()
{
	if(!haveAllLoaded())
		return;
	const auto notifiedPlayers = std::exchange(waitingPlayers, {});
	for(Player *player : notifiedPlayers)
		player->push(AllPlayersLoaded{});
}

void Battle::enterNextArea()
{
	// Each client may ask for the next area. The first request resets the flag, so the others are
	// ignored until the host reports another cleared area.
	if(!areaCleared)
		return;
	areaCleared = false;
	sendToHost(EnterNextArea{});
}

void Battle::update()
{
	const auto alive = shared_from_this(); // keeps the battle alive if the messages below make the last player leave

	const double currentTime = now();
	// After a stall of 5 seconds, the first 4 are dropped and about 30 steps are simulated. Time
	// shorter than a step is left for the next call.
	simulatedUntil = std::max(simulatedUntil, currentTime - MAX_CATCH_UP_SECONDS);
	while(simulatedUntil + FRAME_SECONDS <= currentTime) {
		host->tick(FRAME_SECONDS);
		simulatedUntil += FRAME_SECONDS;
	}

	// The listeners may send something to the host while the frames are delivered. Its answers go
	// into the emptied list and wait for the next update, instead of changing the list in this
	// loop.
	const auto frames = std::exchange(pendingFrames, {});
	for(auto &frame : frames)
		deliverFrame(frame);
	// Comes after all frames, because a FighterDied among them removes the fighter from
	// unreportedDeaths.
	reportDeathsByLastingDamage();
}

// The host doesn't report deaths by lasting damage such as burning, so the listeners are notified here.
void Battle::reportDeathsByLastingDamage()
{
	// Moved out first, since deliverFrame() erases entries from this map when it sees a
	// FighterDied. That message isn't for players, so only the listeners get it.
	const auto deaths = std::exchange(unreportedDeaths, {});
	for(auto &[id, death] : deaths) {
		std::string frame;
		encode(death, frame);
		deliverFrame(frame);
	}
}

void Battle::deliverFrame(const std::string &frame)
{
	const uint16_t command = frameCommand(frame);
	const auto body = std::string_view(frame).substr(FRAME_HEADER);

	if(command == FighterLifeChanged::command.number) {
		const auto life = decode<FighterLifeChanged>(body);
		if(life.hp <= 0)
			unreportedDeaths[life.instance_id] = {life.instance_type, life.instance_id};
	} else if(command == FighterDied::command.number)
		unreportedDeaths.erase(decode<FighterDied>(body).instance_id);

	if(isForPlayers(command))
		for(Player *player : players)
			if(player->line)
				player->line->sendBytes(frame);

	const auto listener = listeners.find(command);
	if(listener != listeners.end())
		listener->second(body);
}

void Battle::sendToHost(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	host->handleMessages({{int(frame.size()), frameCommand(frame), frame.substr(FRAME_HEADER)}});
}

// The host answers immediately, so its answer is the last frame.
BattleSnapshot Battle::requestSnapshot()
{
	sendToHost(RequestBattleSnapshot{});
	const std::string frame = pendingFrames.back();
	// Taken out again, so that update() doesn't deliver the snapshot. Older frames stay in the
	// list in their order.
	pendingFrames.pop_back();
	return decode<BattleSnapshot>(std::string_view(frame).substr(FRAME_HEADER));
}
