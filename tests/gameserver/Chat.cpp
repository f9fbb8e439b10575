#include "gameserver/Company.h"
#include "gameserver/Rooms.h"
#include "gameserver/Town.h"

namespace {
struct Voices {
	std::vector<std::string> recordings; // the id of a recording is its position, counted from 1
};

bool inOneGuild(const Player &one, const Player &other)
{
	return one.role.ga.guild_id == other.role.ga.guild_id;
}

// The player who speaks on a connection that only carries voice messages.
std::shared_ptr<Player> speakerOf(GameServer &server, const Line &line)
{
	return playerOf(server, line.speaker);
}

template <class Told> void hearVoice(GameServer &server, const Line &line, const std::string &recording, int length)
{
	const auto by = speakerOf(server, line);
	if(!by)
		return;
	auto &all = company(server).front()->its<Voices>().recordings;
	all.push_back(recording);
	const Told told{.player_id = by->id,
					.name = by->role.ga.name,
					.length = static_cast<uint8_t>(length),
					.voice_id = static_cast<int>(all.size())};
	for(auto &other : server.players())
		if(std::is_same_v<Told, SCMD11051> || inOneGuild(*by, *other))
			other->push(told);
}

const Feature chat([](GameServer &server) {
	server.answer<CCMD11001>(
		[](Player &player, const CCMD11001 &said) { player.server.pushAll(spoken<SCMD11001>(player, said.content)); });
	server.answer<CCMD11003>([](Player &player, const CCMD11003 &said) {
		for(auto &other : player.server.players())
			if(inOneGuild(player, *other))
				other->push(spoken<SCMD11003>(player, said.content));
	});
	server.answer<CCMD11004>([](Player &player, const CCMD11004 &said) {
		const auto line = spoken<SCMD11004>(player, said.content);
		if(const auto room = Room::of(player))
			room->tell(line);
		else
			player.push(line);
	});
	server.answer<CCMD11051>([&server](Line &line, const CCMD11051 &voice) {
		hearVoice<SCMD11051>(server, line, voice.content, voice.length);
	});
	server.answer<CCMD11053>([&server](Line &line, const CCMD11053 &voice) {
		hearVoice<SCMD11053>(server, line, voice.content, voice.length);
	});
	server.answer<CCMD11052>([&server](Line &, const CCMD11052 &asked) {
		const auto &all = company(server).front()->its<Voices>().recordings;
		const bool known = asked.voice_id > 0 && asked.voice_id <= int(all.size());
		return known ? SCMD11052{0, asked.voice_id, all[asked.voice_id - 1]} : SCMD11052{2, asked.voice_id};
	});
});
}
