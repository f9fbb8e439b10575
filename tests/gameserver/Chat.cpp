#include "gameserver/Company.h"
#include "gameserver/Rooms.h"
#include "gameserver/Town.h"

namespace {
struct Voices {
	std::vector<std::string> recordings; // the id of a recording is its position, counted from 1
};

bool areInSameGuild(const Player &one, const Player &other)
{
	return one.role.ga.guild_id == other.role.ga.guild_id;
}

// The player who speaks on a connection that only carries voice messages.
std::shared_ptr<Player> findSpeaker(GameServer &server, const Line &line)
{
	return findPlayerById(server, line.voicePlayerId);
}

template <class Told>
void onVoiceMessage(GameServer &server, const Line &line, const std::string &recording, int length)
{
	const auto speaker = findSpeaker(server, line);
	if(!speaker)
		return;
	auto &all = bots(server).front()->data<Voices>().recordings;
	all.push_back(recording);
	const Told message{.player_id = speaker->id,
					   .name = speaker->role.ga.name,
					   .length = static_cast<uint8_t>(length),
					   .voice_id = static_cast<int>(all.size())};
	for(auto &other : server.onlinePlayers())
		if(std::is_same_v<Told, WorldVoiceChat> || areInSameGuild(*speaker, *other))
			other->push(message);
}

const Feature chat([](GameServer &server) {
	server.answer<SendWorldChat>([](Player &player, const SendWorldChat &said) {
		player.server.pushAll(makeChatMessage<WorldChat>(player, said.content));
	});
	server.answer<SendGuildChat>([](Player &player, const SendGuildChat &said) {
		for(auto &other : player.server.onlinePlayers())
			if(areInSameGuild(player, *other))
				other->push(makeChatMessage<GuildChat>(player, said.content));
	});
	server.answer<SendTeamChat>([](Player &player, const SendTeamChat &said) {
		const auto line = makeChatMessage<TeamChat>(player, said.content);
		if(const auto room = Room::of(player))
			room->sendToMembers(line);
		else
			player.push(line);
	});
	server.answer<SendWorldVoiceChat>([&server](Line &line, const SendWorldVoiceChat &voice) {
		onVoiceMessage<WorldVoiceChat>(server, line, voice.content, voice.length);
	});
	server.answer<SendGuildVoiceChat>([&server](Line &line, const SendGuildVoiceChat &voice) {
		onVoiceMessage<GuildVoiceChat>(server, line, voice.content, voice.length);
	});
	server.answer<RequestVoiceRecording>([&server](Line &, const RequestVoiceRecording &asked) {
		const auto &all = bots(server).front()->data<Voices>().recordings;
		const bool known = asked.voice_id > 0 && asked.voice_id <= int(all.size());
		return known ? VoiceRecording{0, asked.voice_id, all[asked.voice_id - 1]} : VoiceRecording{2, asked.voice_id};
	});
});
}
