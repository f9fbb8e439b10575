#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Rooms.h"
#include "gameserver/Town.h"

// Public chat, with texts and voice messages.
namespace {
struct VoiceRecordings {
	std::vector<std::string> data; // the id of a recording is its position, counted from 1
};

// The recordings of all players. They are stored with the first bot.
std::vector<std::string> &voiceRecordings(GameServer &server)
{
	return bots(server).front()->data<VoiceRecordings>().data;
}

// Clients don't send texts to a guild without having one, but they do send voice messages.
template <ServerMessage M> void pushToGuild(Player &speaker, const M &message)
{
	if(const auto guild = Guild::of(speaker))
		guild->sendToMembers(message);
	else
		speaker.push(GuildChat{.content = "您尚未加入联盟"});
}

void sendTeamChat(Player &player, const SendTeamChat &request)
{
	const auto message = makeChatMessage<TeamChat>(player, request.content);
	if(const auto room = Room::of(player))
		room->sendToMembers(message);
	else
		player.push(message);
}

// The player who speaks on a connection that only carries voice messages. Null if the player is unknown.
std::shared_ptr<Player> findSpeaker(GameServer &server, const Line &line)
{
	return findPlayerById(server, line.voicePlayerId);
}

// Stores a recording, and returns the message that announces it.
template <class Message, class Request> Message addRecording(const Player &speaker, const Request &request)
{
	auto &recordings = voiceRecordings(speaker.server);
	recordings.push_back(request.content);
	return {.player_id = speaker.id,
			.name = speaker.role.ga.name,
			.length = request.length,
			.voice_id = static_cast<int>(recordings.size())};
}

VoiceRecording findRecording(GameServer &server, int id)
{
	enum Refusal : uint8_t { UNKNOWN_RECORDING = 2 };

	const auto &recordings = voiceRecordings(server);
	if(id < 1 || id > std::ssize(recordings))
		return {UNKNOWN_RECORDING, id};
	return {0, id, recordings[id - 1]};
}

const Feature chat([](GameServer &server) {
	server.answer<SendWorldChat>([](Player &player, const SendWorldChat &request) {
		player.server.pushAll(makeChatMessage<WorldChat>(player, request.content));
	});
	server.answer<SendGuildChat>([](Player &player, const SendGuildChat &request) {
		pushToGuild(player, makeChatMessage<GuildChat>(player, request.content));
	});
	server.answer<SendTeamChat>(sendTeamChat);
	server.answer<SendWorldVoiceChat>([&server](Line &line, const SendWorldVoiceChat &request) {
		if(const auto speaker = findSpeaker(server, line))
			server.pushAll(addRecording<WorldVoiceChat>(*speaker, request));
	});
	server.answer<SendGuildVoiceChat>([&server](Line &line, const SendGuildVoiceChat &request) {
		if(const auto speaker = findSpeaker(server, line))
			pushToGuild(*speaker, addRecording<GuildVoiceChat>(*speaker, request));
	});
	server.answer<RequestVoiceRecording>(
		[&server](Line &, const RequestVoiceRecording &request) { return findRecording(server, request.voice_id); });
});
}
