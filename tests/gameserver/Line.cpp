/*
 * Outgoing bytes are encrypted before they join one buffer, and whatever the stream doesn't take
 * stays there until the next send or receive.
 */
#include "gameserver/Line.h"

void Line::send(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	sendBytes(std::move(frame));
}

void Line::sendBytes(std::string bytes)
{
	if(outgoing)
		outgoing->encryptOrDecrypt(bytes);
	unsent += bytes;
	flush();
}

void Line::flush()
{
	if(!unsent.empty())
		unsent.erase(0, stream->write(unsent));
}

void Line::disconnect()
{
	stream->shutDown();
	isOpen = false;
}

// Encrypted frames may have arrived together with the login. They are still in the buffer, and are decrypted here.
void Line::startEncryption(const std::string &key)
{
	incoming.emplace(key);
	outgoing.emplace(key);
	std::string rest = frames.takeUnreadBytes();
	incoming->encryptOrDecrypt(rest);
	frames.addData(rest);
}

bool Line::receiveFrames(const std::function<void(const NetFrame &)> &onFrame)
{
	flush();
	std::string chunk;
	while(isOpen && stream->read(chunk)) {
		if(chunk.empty())
			return true;
		if(incoming)
			incoming->encryptOrDecrypt(chunk);
		frames.addData(chunk);
		// Frames are taken one at a time because `onFrame` may disconnect, or start encryption,
		// which decrypts the bytes buffered behind the current frame.
		while(const auto frame = isOpen ? frames.nextFrame() : std::nullopt)
			onFrame(*frame);
	}
	return false;
}
