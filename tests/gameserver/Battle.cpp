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

uint16_t frameCommand(std::string_view frame)
{
	return uint8_t(frame[2]) << 8 | uint8_t(frame[3]);
}

// Messages about hits and deaths, and those in the number range of battle hosts, are only for the game server.
bool isForPlayers(uint16_t command)
{
	constexpr int KIND = 1000;
	return command != MonsterHurt::command.number && command != FighterDied::command.number &&
		   (command / KIND != BattleSnapshot::command.number / KIND || command < BattleSnapshot::command.number) &&
		   command != BattleHostError::command.number && command != FlagBattleHostResult::command.number;
}

const Feature battles([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		if(Battle *battle = Battle::of(player))
			battle->update();
	});
	server.answer<ReportSkillMoveLaunched>([](Player &player, const ReportSkillMoveLaunched &skill) {
		if(Battle *battle = Battle::of(player)) {
			callIfSet(battle->onSkillUsed, player, skill.skill_id);
			battle->forwardAction(player, skill,
								  SkillMoveLaunched{.scene_id = player.scene,
													.instance_id = player.id,
													.dir = skill.dir,
													.skill_id = skill.skill_id,
													.skill_lv = skill.skill_lv,
													.posture_index = skill.posture_index});
		}
	});
	server.answer<EnterNextArea>([](Player &player, const EnterNextArea &) {
		if(Battle *battle = Battle::of(player))
			battle->enterNextArea();
	});
	server.answer<ReportTappedSkillLevel>([](Player &player, const ReportTappedSkillLevel &tapped) {
		if(Battle *battle = Battle::of(player))
			battle->forwardAction(player, tapped, TappedSkillLevel{tapped.player_id, tapped.level});
	});
	server.answer<PickUpItem>([](Player &player, const PickUpItem &item) {
		if(Battle *battle = Battle::of(player))
			battle->sendToHost(item);
	});
	server.answer<ReportSceneLoaded>([](Player &player, const ReportSceneLoaded &) {
		if(Battle *battle = Battle::of(player))
			return battle->onPlayerLoaded(player);
		player.push(FightReadiness{.flag = 1});
		callIfSet(player.data<ClientBattle>().onLoaded);
	});
});
}

Battle *Battle::of(Player &player)
{
	return player.data<std::shared_ptr<Battle>>().get();
}

Battle::Battle(GameServer &server, ObjId scene, FoeFactors foes) : scene(scene), simulatedUntil(the<WallClock>().now())
{
	std::error_code missing; // Battles write no files, so they can do without a temporary folder.
	host = std::make_unique<BattleHost>(
		BattleHost::Launch{.resources = {"res/", "res/ui/", "res/armature/"},
						   .data = std::filesystem::temp_directory_path(missing).string(),
						   .send = [this](const std::string &frame) { pendingFrames.push_back(frame); },
						   .log = [](const std::string &) {}});
	// The seed is the time on the wall clock. Tests set this clock, so their battles are repeatable.
	host->runInHostRuntime([this] { the<GameRandom>().seed(simulatedUntil); });
	on<HostedAreaCleared>([this](const HostedAreaCleared &) { areaCleared = true; });
	on<ItemDropped>([this](const ItemDropped &drop) { drops[drop.instance_id] = drop.reward_item; });
	on<ItemPickedUp>([this](const ItemPickedUp &taken) {
		const auto drop = drops.extract(taken.instance_id);
		const auto by =
			std::ranges::find(players, taken.player_id ? taken.player_id : defaultDropReceiver, &Player::id);
		if(!drop || by == players.end())
			return;
		giveRewards(**by, {drop.mapped()});
		restoreFromDrop((*by)->id, drop.mapped());
	});
	on<BattleHostError>([&server](const BattleHostError &error) {
		if(server.log)
			server.log("error in a battle: " + error.exception);
	});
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
			monster.attr.hp = monster.attr.hpLim *= factors.life;
			monster.attr.total_attack *= factors.attack;
			the<Scene>().authority->onLifeChanged(monster);
		});
	});
}

void Battle::join(Player &player, Entry entry)
{
	leaveScene(player);
	DATA_SCENE_USER user = makeSceneUser(player);
	user.x = entry.x;
	user.y = entry.y;
	user.mount_id = 0;
	user.battle_attr = player.role.ba;
	user.battle_attr->hpLim *= entry.lifeFactor;
	user.battle_attr->hp = entry.remainingLife.value_or(user.battle_attr->hpLim);
	const BattleSnapshot seen = requestSnapshot();
	player.scene = scene;
	player.x = entry.x;
	player.y = entry.y;
	player.push(SceneEntered{
		.scene = scene, .self = DATA_SCENE_SELF{entry.x, entry.y}, .roles = seen.roles, .mons = seen.mons});
	showNewFighter(user);
	sendToHost(AddPlayerToScene{.player = user});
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
	auto others = requestSnapshot().roles;
	std::erase_if(others, [&](auto &it) { return it.player_id == viewer.id; });
	return others;
}

void Battle::leave(Player &player)
{
	std::erase(players, &player);
	playersHidingOthers.erase(player.id);
	loadingPlayers.erase(&player);
	waitingPlayers.erase(&player);
	sendToHost(RemoveFromScene{player.id});
	pushAll(ObjectLeftScene{scene, player.id});
	callIfSet(onPlayerLeft, player); // this callback may end the fight for the other players
	notifyWhenAllLoaded(); // the other players may have waited only for this one
	// The battle may be destroyed when this goes out of scope.
	const auto last = std::move(player.data<std::shared_ptr<Battle>>());
}

void Battle::giveRemainingDrops()
{
	for(auto &[id, reward] : std::exchange(drops, {}))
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
		Obj *role = the<Scene>().findObj(fighterId);
		if(role && drop.type == RewardType::eInBattleHpUp)
			role->hpRecover(drop.num);
		if(role && drop.type == RewardType::eInBattleForceUp)
			role->forceRecover(drop.num);
	});
}

int64_t Battle::currentLife(ObjId fighterId)
{
	for(auto &it : requestSnapshot().roles)
		if(it.player_id == fighterId && it.battle_attr)
			return it.battle_attr->hp;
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
	if(haveAllLoaded())
		for(Player *player : std::exchange(waitingPlayers, {}))
			player->push(AllPlayersLoaded{});
}

void Battle::enterNextArea()
{
	if(std::exchange(areaCleared, false))
		sendToHost(EnterNextArea{});
}

void Battle::update()
{
	const auto alive = shared_from_this(); // keeps the battle alive if the messages below make the last player leave
	const double now = the<WallClock>().now();
	for(simulatedUntil = std::max(simulatedUntil, now - MAX_CATCH_UP_SECONDS); simulatedUntil + FRAME_SECONDS <= now;
		simulatedUntil += FRAME_SECONDS)
		host->tick(FRAME_SECONDS);
	for(auto &frame : std::exchange(pendingFrames, {}))
		deliverFrame(frame);
	reportDeathsByLastingDamage();
}

// The host doesn't report deaths by lasting damage such as burning, so the listeners are notified here.
void Battle::reportDeathsByLastingDamage()
{
	for(auto &[id, death] : std::exchange(unreportedDeaths, {})) {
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
		if(const auto life = decode<FighterLifeChanged>(body); life.hp <= 0)
			unreportedDeaths[life.instance_id] = {life.instance_type, life.instance_id};
	} else if(command == FighterDied::command.number)
		unreportedDeaths.erase(decode<FighterDied>(body).instance_id);
	if(isForPlayers(command))
		for(Player *player : players)
			if(player->line)
				player->line->sendBytes(frame);
	if(const auto it = listeners.find(command); it != listeners.end())
		it->second(body);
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
	pendingFrames.pop_back();
	return decode<BattleSnapshot>(std::string_view(frame).substr(FRAME_HEADER));
}
