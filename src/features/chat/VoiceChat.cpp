/*
 * Passes voice messages between the socket, two fixed files and the backend. Sending reads the
 * recorder's file as it is at that moment, so the recording has to be complete. Incoming messages
 * become chat lines without sound, which is requested by id later. start() registers the handlers
 * for everything that arrives.
 */
#include "features/chat/VoiceChat.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "ui/Replies.h"

namespace {
template <class Message> void addVoiceMessage(ChatChannelType::Value channel, const Message &voice)
{
	PlayerCard speaker;
	speaker.player_id = voice.player_id;
	speaker.name = voice.name;
	// Length 5, id 17 and the text "hi" give "5,17,hi". The text comes last, so its commas stand
	// behind both numbers.
	const std::string content = fillPlaceholders("%d,%d,%s", {voice.length, voice.voice_id, voice.content});
	the<ChatController>().addMessage({channel, ChatChannelContentType::VOICE, std::move(speaker), content});
}
}

void VoiceChat::start()
{
	auto &socket = the<GameSocket>();
	socket.on<WorldVoiceChat>(
		[](const WorldVoiceChat &voice) { addVoiceMessage(ChatChannelType::eChannelWorld, voice); });
	socket.on<GuildVoiceChat>(
		[](const GuildVoiceChat &voice) { addVoiceMessage(ChatChannelType::eChannelGuild, voice); });
	socket.on<VoiceRecording>([this](const VoiceRecording &voice) {
		// Triggered before the playback starts, and for failures too, so that a waiting
		// VoiceButton can leave its loading state and subscribe to the end of the playback in
		// time.
		the<Event>().Trigger(ON_RECEIVE_VOICE_DATA, voice.voice_id, voice.ret);
		if(reportResult(voice))
			playVoice(voice.data);
	});
}

VoiceBackend &VoiceChat::getBackend()
{
	if(!backend)
		backend = openVoiceBackend();
	return *backend;
}

int VoiceChat::startVoiceRecorder()
{
	getBackend().startRecording(getRecorderFileName());
	// The first recording gets number 1, so 0 means that there was none yet.
	return ++recordings;
}

void VoiceChat::stopVoiceRecorder()
{
	getBackend().stopRecording();
}

void VoiceChat::sendVoiceChat()
{
	if(const auto voice = readRecording())
		the<GameSocket>().auxSend(SendWorldVoiceChat{.content = *voice});
}

void VoiceChat::sendGuildVoiceChat()
{
	if(const auto voice = readRecording())
		the<GameSocket>().auxSend(SendGuildVoiceChat{.content = *voice});
}

std::optional<std::string> VoiceChat::readRecording() const
{
	auto voice = readFile(getRecorderFileName());
	if(!voice) {
		cclog("rec file open error");
		return {};
	}
	if(!checkMessageLength(voice->size(), MAX_BYTES))
		return {};
	return voice;
}

void VoiceChat::hear_voice(int id)
{
	the<GameSocket>().auxSend(RequestVoiceRecording{id});
}

void VoiceChat::playVoice(const std::string &data)
{
	// Each playback overwrites this file. The recorder has another one, so hearing a message
	// doesn't destroy an unsent recording.
	const std::string file = getPlaybackFileName();
	writeFile(file, data);
	cclog("playback file at %s", file);
	getBackend().play(file);
}

std::string VoiceChat::getRecorderFileName() const
{
	return the<Files>().writablePath() + "voice_recorder.tmp";
}

std::string VoiceChat::getPlaybackFileName() const
{
	return the<Files>().writablePath() + "voice_playback.tmp";
}
