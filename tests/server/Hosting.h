/*
 * Runs a battle host inside the test process and plays the game server's part towards it. Messages
 * are encoded into records and handed to the host, and the frames it sends back pile up in one
 * list, from which tests decode those of one type. Code that touches the host's scene goes through
 * runInHostRuntime, and runHost lets the host's time pass.
 */
#pragma once
#include "GameTest.h"
#include "battle/fighter/Obj.h"
#include "core/Random.h"
#include "net/messages/pt_12.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "server/BattleHost.h"

template <ClientMessage M> HostRecord encodeForHost(const M &message)
{
	// The record's size covers the whole frame with its header, but its content is what follows
	// the header.
	std::string frame;
	encode(message, frame);
	return {int(frame.size()), M::command.number, frame.substr(FRAME_HEADER)};
}

inline uint16_t commandNumber(const std::string &frame)
{
	// The number is big-endian in bytes 2 and 3: 0x01 and 0x90 give 256 + 144 = 400. Without the
	// casts, a byte from 0x80 up would be negative where char is signed, and would set all the
	// upper bits.
	return uint8_t(frame[2]) << 8 | uint8_t(frame[3]);
}

// A battle host, and the game server's side of the connection to it.
struct Hosting {
	TestFiles files;
	std::vector<std::string> frames;
	std::string lastLine; // the last line of the host's log
	// Declared last and so destroyed first, while the members that its callbacks write to still
	// exist.
	std::unique_ptr<BattleHost> host;

	void start()
	{
		host = std::make_unique<BattleHost>(BattleHost::Launch{
			.resources = {files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"},
			.data = files.path(""),
			.send = [this](const std::string &frame) { frames.push_back(frame); },
			.log = [this](const std::string &line) { lastLine = line; }});
		// A fixed seed makes random decisions repeat from run to run.
		host->runInHostRuntime([] { the<GameRandom>().seed(1); });
	}
	template <ClientMessage M> void sendToHost(const M &message) { host->handleMessages({encodeForHost(message)}); }
	template <ServerMessage M> std::vector<M> messagesFromHost() const
	{
		std::vector<M> messages;
		for(auto &frame : frames)
			if(commandNumber(frame) == M::command.number)
				messages.push_back(decode<M>(std::string_view(frame).substr(FRAME_HEADER)));
		return messages;
	}
	void runHost(double seconds)
	{
		// A started step is run in full, so 0.05 seconds take two ticks.
		for(double passed = 0; passed < seconds; passed += 1 / 30.0)
			host->tick(1 / 30.0);
	}
	void hit(ObjId attackerId, ObjId victimId, double damage)
	{
		host->runInHostRuntime([&] {
			Obj *attacker = the<Scene>().findObj(attackerId), *victim = the<Scene>().findObj(victimId);
			// A failed assertion leaves just this lambda; the calling test goes on.
			ASSERT_TRUE(attacker && victim);
			victim->beAtk({*attacker, HitType::eNormal, damage});
		});
	}
	// Kills all monsters in the current area, waits until they are gone, and returns how many there were.
	size_t killAllMonsters(ObjId attackerId)
	{
		std::vector<ObjId> ids;
		host->runInHostRuntime([&] {
			for(Monster *monster : the<Scene>().getAreaMonsters(true))
				ids.push_back(monster->getInstID());
		});
		for(ObjId id : ids)
			hit(attackerId, id, 1e6);
		runHost(6);
		return ids.size();
	}
	void killAllWaves(ObjId attackerId)
	{
		// Stops at the first round that finds no monster, so a new wave must appear within the six
		// seconds that a round waits.
		while(killAllMonsters(attackerId) > 0) {
		}
	}
	void addPlayer(ObjId id, const std::string &name, int line = 1)
	{
		const DATA_BATTLE_ATTR strong{.hp = 1000, .hpLim = 1000, .total_attack = 101};
		sendToHost(AddPlayerToScene{{.player_id = id,
									 .name = name,
									 .career = 1,
									 .gender = 1,
									 .lv = 9,
									 .x = 300,
									 .y = 60,
									 .wing_id = 7,
									 .battle_attr = strong},
									int16_t(line)});
	}
};

class HostTest : public testing::Test, protected Hosting {
protected:
	HostTest() { start(); }
};
