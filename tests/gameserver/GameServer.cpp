/*
 * Runs the server in ticks: a tick accepts waiting connections, reads messages from the lines,
 * takes closed lines out of the game and then runs the tick callbacks for the players online. A
 * message is decoded with the schema of its command, recorded, and passed to the handler for that
 * command; without a handler, the reply repeats fields of the request. Roles stay in `accounts`
 * when their line closes. A player is online only while the player and a line point at each other.
 */
#include "gameserver/GameServer.h"
#include "core/Enums.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Town.h"
#include <algorithm>
#include <cstring>
#include <set>

namespace {
// Only these four attributes count. Hit, dodge and the others don't change the result.
int calculatePower(const BattleAttr &hero)
{
	return count_ba_attr_power(BattleAttribute::hp, hero.hp) +
		   count_ba_attr_power(BattleAttribute::total_attack, hero.total_attack) +
		   count_ba_attr_power(BattleAttribute::total_defence, hero.total_defence) +
		   count_ba_attr_power(BattleAttribute::crit, hero.crit);
}

// Copies the fields that request and reply have in common. Many replies repeat which item, level or winner was meant.
void copyCommonFields(const Schema &requestSchema, const void *request, const Schema &replySchema, void *reply)
{
	for(const Field &from : requestSchema.fields)
		for(const Field &to : replySchema.fields) {
			const bool isSameField = from.name == to.name && from.kind == to.kind && from.presence == to.presence;
			const bool isList = from.values;
			if(!isSameField || isList)
				continue;

			// Text needs a real assignment, because copying the bytes of a string would leave two
			// strings that own the same buffer. Records aren't copied at all.
			const void *source = static_cast<const char *>(request) + from.offset;
			void *target = static_cast<char *>(reply) + to.offset;
			if(from.kind == Field::Kind::text)
				*static_cast<std::string *>(target) = *static_cast<const std::string *>(source);
			else if(from.kind != Field::Kind::record)
				std::memcpy(target, source, from.size);
		}
}
}

GameServer::GameServer(std::unique_ptr<TcpListener> listener, Setting trafficKeySuffix)
	: listener(std::move(listener)), trafficKeySuffix(std::move(trafficKeySuffix))
{
	for(const Feature *feature = Feature::first; feature; feature = feature->next)
		feature->add(*this);
}

void GameServer::tick()
{
	const bool isShutDown = !listener;
	if(isShutDown)
		return;

	while(auto stream = listener->accept())
		lines.push_back(std::make_unique<Line>(std::move(stream)));

	// Closed lines are only marked at first. Erasing them inside the loop would break the
	// iteration, and takeOffline() must clear the player's pointer to the line before the line is
	// destroyed.
	std::set<const Line *> closedLines;
	for(const auto &line : lines)
		if(!readMessages(*line))
			closedLines.insert(line.get());
	for(const auto &line : lines)
		if(closedLines.contains(line.get()))
			takeOffline(*line);
	std::erase_if(lines, [&](auto &line) { return closedLines.contains(line.get()); });

	for(const auto &player : onlinePlayers())
		for(const auto &callback : tickCallbacks)
			callback(*player);
}

void GameServer::setHandler(uint16_t command, Handler handler)
{
	handlers[command] = std::move(handler);
}

const GameServer::ReceivedMessages *GameServer::findReceived(uint16_t command) const
{
	const auto found = receivedMessages.find(command);
	return found == receivedMessages.end() ? nullptr : &found->second;
}

void GameServer::shutDown()
{
	// Without a listener, tick() returns at once. The roles stay in `accounts`, so they are still
	// there after restart().
	listener = nullptr;
	for(const auto &line : lines) {
		takeOffline(*line);
		line->disconnect();
	}
	lines.clear();
}

bool GameServer::readMessages(Line &line)
{
	try {
		// A false result makes tick() remove the line. Exceptions from decoding and from handlers
		// also end up in the catch block below.
		return line.receiveFrames([&](const NetFrame &frame) { onMessage(line, frame); });
	} catch(const std::exception &error) { // drops only this client's connection
		if(log)
			log(line.account + " dropped: " + error.what());
		line.disconnect();
		return false;
	}
}

void GameServer::onMessage(Line &line, const NetFrame &frame)
{
	const Schema *requestSchema = catalogue.findClientSchema(frame.command);
	if(!requestSchema)
		return;
	const auto request = requestSchema->make();
	decode(*requestSchema, frame.body, request.get());
	// Recorded after decoding, so a body that makes decode() throw isn't counted, but before the
	// handler runs, so a handler already finds its own request in lastReceived().
	receivedMessages[frame.command].lastBody = frame.body;
	receivedMessages[frame.command].count++;
	if(log)
		log(line.account + ": " + messageToText(*requestSchema, request.get()));

	// A handler suppresses the default reply even if it sends nothing, like the one from
	// ignoreMessage().
	if(const auto handler = handlers.find(frame.command); handler != handlers.end())
		return handler->second(line, request.get());

	// No feature answers this request, so send a successful reply.
	if(const Schema *replySchema = catalogue.findServerSchema(frame.command)) {
		const auto reply = replySchema->make();
		copyCommonFields(*requestSchema, request.get(), *replySchema, reply.get());
		line.send(*replySchema, reply.get());
	}
}

void GameServer::takeOffline(Line &line)
{
	// The line keeps its player after the same role has logged in elsewhere. That role must stay in the game.
	const bool playsOnThisLine = line.player && line.player->line == &line;
	if(!playsOnThisLine)
		return;
	// From here on, onlinePlayers() leaves this player out, even while leaveScene() runs.
	line.player->line = nullptr;
	leaveScene(*line.player);
}

std::vector<std::shared_ptr<Player>> GameServer::onlinePlayers() const
{
	std::vector<std::shared_ptr<Player>> players;
	// A role that logged in again can be on two lines, but only the line it points back to
	// matches, so it is listed once.
	for(const auto &line : lines)
		if(line->player && line->player->line == line.get())
			players.push_back(line->player);
	return players;
}

std::shared_ptr<Player> GameServer::findPlayerByName(const std::string &name) const
{
	// Searches offline roles too. If several have the same name, the first in the order of account
	// names is found.
	for(const auto &[account, roles] : accounts)
		for(const auto &player : roles)
			if(player->role.ga.name == name)
				return player;
	return nullptr;
}

std::shared_ptr<Player> GameServer::createRole(const std::string &account, const std::string &name, int career,
											   int gender)
{
	// addRole() raises `lastId` to the new id, so the next call gets another one. The first role
	// gets 1201001.
	return createRole(ObjId(lastId + 1), account, name, career, gender);
}

std::shared_ptr<Player> GameServer::createBot(int number, const std::string &account, const std::string &name,
											  int career, int gender)
{
	return createRole(ObjId(FIRST_BOT_ID + number), account, name, career, gender);
}

std::shared_ptr<Player> GameServer::createRole(ObjId id, const std::string &account, const std::string &name,
											   int career, int gender)
{
	constexpr int level = 1;
	const auto player = addRole(account, id);
	player->role.ga = {.name = name,
					   .career = static_cast<uint8_t>(career),
					   .gender = static_cast<uint8_t>(gender),
					   .coin = 10000,
					   .gold = 500,
					   .ps = 120,
					   .ps_lim = 120,
					   .lv = level,
					   .server_num = 1};
	fillAttributeRecord(player->role.ba, heroAttributesAtLevel(level));
	return player;
}

std::shared_ptr<Player> GameServer::addRole(const std::string &account, ObjId id)
{
	const bool isBot = id.value() >= FIRST_BOT_ID;
	// Loaded roles can come in any order: after 1201005 and 1201002, `lastId` is 1201005 and the
	// next new role gets 1201006. Bots are left out, or new players would get ids from the bots'
	// range.
	if(!isBot)
		lastId = std::max<int64_t>(lastId, id.value());
	return accounts[account].emplace_back(std::make_shared<Player>(*this, id));
}

void fillAttributeRecord(DATA_BATTLE_ATTR &target, const BattleAttr &hero)
{
	// The cast cuts off the fraction, so 99.9 becomes 99. The power is calculated from `hero`, not
	// from these shortened values.
	const auto whole = [](double value) { return static_cast<int>(value); };
	target = {.hp = whole(hero.hp),
			  .hpLim = whole(hero.hpLim),
			  .force = whole(hero.force),
			  .forceLim = whole(hero.forceLim),
			  .total_defence = whole(hero.total_defence),
			  .hit = whole(hero.hit),
			  .dodge = whole(hero.dodge),
			  .crit = whole(hero.crit),
			  .tenacity = whole(hero.tenacity),
			  .ap = whole(hero.ap),
			  .block = whole(hero.block),
			  .total_attack = whole(hero.total_attack),
			  .accuracy = whole(hero.accuracy),
			  .power = calculatePower(hero)};
}
