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
// Seconds per simulated frame, and the longest time that the simulation catches up after a stall.
constexpr double FRAME = 1 / 30.0, LONGEST_WAIT = 1;

uint16_t commandOf(std::string_view frame)
{
	return uint8_t(frame[2]) << 8 | uint8_t(frame[3]);
}

// Messages about hits and deaths, and those in the number range of battle hosts, are only for the game server.
bool isForPlayers(uint16_t command)
{
	constexpr int KIND = 1000;
	return command != SCMD12010::command.number && command != SCMD12011::command.number &&
		   (command / KIND != SCMD12600::command.number / KIND || command < SCMD12600::command.number) &&
		   command != SCMD13023::command.number && command != SCMD24160::command.number;
}

const Feature battles([](GameServer &server) {
	server.go([](Player &player) {
		if(Battle *battle = Battle::of(player))
			battle->goOn();
	});
	server.answer<CCMD12009>([](Player &player, const CCMD12009 &skill) {
		if(Battle *battle = Battle::of(player)) {
			callIfSet(battle->struck, player, skill.skill_id);
			battle->passOn(player, skill,
						   SCMD12009{.scene_id = player.scene,
									 .instance_id = player.id,
									 .dir = skill.dir,
									 .skill_id = skill.skill_id,
									 .skill_lv = skill.skill_lv,
									 .posture_index = skill.posture_index});
		}
	});
	server.answer<CCMD12014>([](Player &player, const CCMD12014 &) {
		if(Battle *battle = Battle::of(player))
			battle->runOn();
	});
	server.answer<CCMD12020>([](Player &player, const CCMD12020 &tapped) {
		if(Battle *battle = Battle::of(player))
			battle->passOn(player, tapped, SCMD12020{tapped.player_id, tapped.level});
	});
	server.answer<CCMD12025>([](Player &player, const CCMD12025 &item) {
		if(Battle *battle = Battle::of(player))
			battle->tell(item);
	});
	server.answer<CCMD12021>([](Player &player, const CCMD12021 &) {
		if(Battle *battle = Battle::of(player))
			return battle->isReady(player);
		player.push(SCMD12021{.flag = 1});
		callIfSet(player.its<Alone>().ready);
	});
});
}

Battle *Battle::of(Player &player)
{
	return player.its<std::shared_ptr<Battle>>().get();
}

Battle::Battle(GameServer &server, ObjId scene, Foes foes) : scene(scene), time(the<WallClock>().now())
{
	host = std::make_unique<BattleHost>(
		BattleHost::Launch{.resources = {"res/", "res/ui/", "res/armature/"},
						   .data = std::filesystem::temp_directory_path().string(),
						   .send = [this](const std::string &frame) { said.push_back(frame); },
						   .log = [](const std::string &) {}});
	host->runInHostRuntime([this] { the<GameRandom>().seed(time); }); // repeatable in tests, which have their own clock
	on<SCMD12604>([this](const SCMD12604 &) { areaCleared = true; });
	on<SCMD12024>([this](const SCMD12024 &drop) { drops[drop.instance_id] = drop.reward_item; });
	on<SCMD12025>([this](const SCMD12025 &taken) {
		const auto drop = drops.extract(taken.instance_id);
		const auto by = std::ranges::find(players, taken.player_id ? taken.player_id : heir, &Player::id);
		if(!drop || by == players.end())
			return;
		give(**by, {drop.mapped()});
		refresh((*by)->id, drop.mapped());
	});
	on<SCMD13023>([&server](const SCMD13023 &error) {
		if(server.log)
			server.log("error in a battle: " + error.exception);
	});
	strengthen(foes);
	tell(CCMD12601{scene});
}

// The clients are told of a monster before its values are multiplied, so its new life is sent afterwards.
void Battle::strengthen(Foes foes)
{
	if(foes.life == 1 && foes.attack == 1)
		return;
	host->runInHostRuntime([=, this] {
		newcomers = the<Event>().Register(ON_SCENE_MON_ADDED, [foes](Obj &monster) {
			monster.attr.hp = monster.attr.hpLim *= foes.life;
			monster.attr.total_attack *= foes.attack;
			the<Scene>().authority->onLifeChanged(monster);
		});
	});
}

void Battle::join(Player &player, Entry at)
{
	leaveScene(player);
	DATA_SCENE_USER user = looksOf(player);
	user.x = at.x;
	user.y = at.y;
	user.mount_id = 0;
	user.battle_attr = player.role.ba;
	user.battle_attr->hpLim *= at.life;
	user.battle_attr->hp = at.hp.value_or(user.battle_attr->hpLim);
	const SCMD12600 seen = snapshot();
	player.scene = scene;
	player.x = at.x;
	player.y = at.y;
	player.push(SCMD12002{.scene = scene, .self = DATA_SCENE_SELF{at.x, at.y}, .roles = seen.roles, .mons = seen.mons});
	pushNewcomer(user);
	tell(CCMD12602{.player = user});
	players.push_back(&player);
	loading.insert(&player);
	player.its<std::shared_ptr<Battle>>() = shared_from_this();
}

void Battle::join(const DATA_SCENE_USER &robot)
{
	tell(CCMD12602{.player = robot});
	pushNewcomer(robot);
}

void Battle::pushNewcomer(const DATA_SCENE_USER &who)
{
	for(Player *player : players)
		if(!seeNobody.contains(player->id))
			player->push(SCMD12003{who});
}

std::vector<DATA_SCENE_USER> Battle::hideOthers(const Player &from, bool hide)
{
	if(hide) {
		seeNobody.insert(from.id);
		return {};
	}
	seeNobody.erase(from.id);
	auto others = snapshot().roles;
	std::erase_if(others, [&](auto &it) { return it.player_id == from.id; });
	return others;
}

void Battle::leave(Player &player)
{
	std::erase(players, &player);
	seeNobody.erase(player.id);
	loading.erase(&player);
	waiting.erase(&player);
	tell(CCMD12004{player.id});
	pushAll(SCMD12004{scene, player.id});
	callIfSet(left, player); // this callback may end the fight for the other players
	tellWhenComplete(); // the other players may have waited only for this one
	// The battle may be destroyed when this goes out of scope.
	const auto last = std::move(player.its<std::shared_ptr<Battle>>());
}

void Battle::shareOut()
{
	for(auto &[id, reward] : std::exchange(drops, {}))
		for(Player *player : players)
			give(*player, {reward});
}

void Battle::letFall(const DATA_REWARD_ITEM &what, Vec2 at)
{
	host->runInHostRuntime([&] {
		const auto item = DropItem::create({what});
		item->setInstID(the<Scene>().reserveId(ObjType::eDropItem));
		item->setPosition(at);
		the<Scene>().objJoinScene(item);
		the<Scene>().authority->onItemDropped(*item);
	});
}

void Battle::refresh(ObjId who, const DATA_REWARD_ITEM &by)
{
	host->runInHostRuntime([&] {
		Obj *role = the<Scene>().findObj(who);
		if(role && by.type == RewardType::eInBattleHpUp)
			role->hpRecover(by.num);
		if(role && by.type == RewardType::eInBattleForceUp)
			role->forceRecover(by.num);
	});
}

int64_t Battle::lifeOf(ObjId who)
{
	for(auto &it : snapshot().roles)
		if(it.player_id == who && it.battle_attr)
			return it.battle_attr->hp;
	return 0;
}

Battle::Entry Battle::whereTheyFight(Entry at)
{
	host->runInHostRuntime([&] {
		if(const auto &area = the<Scene>().areas.current)
			at.x += area->x;
	});
	return at;
}

void Battle::isReady(Player &player)
{
	loading.erase(&player);
	player.push(SCMD12021{.flag = isComplete()});
	host->runInHostRuntime([&] {
		if(areaCleared && sceneKind(the<ServerLogic>().getSceneType()).serverClearsAreas)
			player.push(SCMD12016{scene}); // the other players were told before this one arrived
	});
	if(!isComplete())
		waiting.insert(&player);
	tellWhenComplete();
}

// Notifies only the waiting players, so that a player who joins late doesn't interrupt the others.
void Battle::tellWhenComplete()
{
	if(isComplete())
		for(Player *player : std::exchange(waiting, {}))
			player->push(SCMD12022{});
}

void Battle::runOn()
{
	if(std::exchange(areaCleared, false))
		tell(CCMD12014{});
}

void Battle::goOn()
{
	const auto alive = shared_from_this(); // the last player may leave because of the messages below
	const double now = the<WallClock>().now();
	for(time = std::max(time, now - LONGEST_WAIT); time + FRAME <= now; time += FRAME)
		host->tick(FRAME);
	for(auto &frame : std::exchange(said, {}))
		deliver(frame);
	tellOfSlowDeaths();
}

// The host doesn't report deaths by lasting damage such as burning, so the listeners are notified here.
void Battle::tellOfSlowDeaths()
{
	for(auto &[id, death] : std::exchange(lifeless, {})) {
		std::string frame;
		encode(death, frame);
		deliver(frame);
	}
}

void Battle::deliver(const std::string &frame)
{
	const uint16_t command = commandOf(frame);
	const auto body = std::string_view(frame).substr(FRAME_HEADER);
	if(command == SCMD12012::command.number) {
		if(const auto life = decode<SCMD12012>(body); life.hp <= 0)
			lifeless[life.instance_id] = {life.instance_type, life.instance_id};
	} else if(command == SCMD12011::command.number)
		lifeless.erase(decode<SCMD12011>(body).instance_id);
	if(isForPlayers(command))
		for(Player *player : players)
			if(player->line)
				player->line->sendBytes(frame);
	if(const auto it = listeners.find(command); it != listeners.end())
		it->second(body);
}

void Battle::tell(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	host->handleMessages({{int(frame.size()), commandOf(frame), frame.substr(FRAME_HEADER)}});
}

// The host answers immediately, so its answer is the last frame.
SCMD12600 Battle::snapshot()
{
	tell(CCMD12600{});
	const std::string frame = said.back();
	said.pop_back();
	return decode<SCMD12600>(std::string_view(frame).substr(FRAME_HEADER));
}
