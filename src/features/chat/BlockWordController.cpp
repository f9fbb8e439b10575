/*
 * Fills two separate filters, one for chat and one for names, each from its own list and a shared
 * one.
 */
#include "features/chat/BlockWordController.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

namespace {
std::vector<std::string> readWords(const std::string &file) // the file has one word per line
{
	// A file that can't be read adds no words.
	return split(the<Files>().read(file).value_or(""), "\r\n");
}
}

void BlockWordController::start()
{
	const auto commonWords = readWords("text/blocked.txt");
	chat_dfa = BlockWordDFA(readWords("text/blocked_chat.txt"));
	name_dfa = BlockWordDFA(readWords("text/blocked_names.txt"));
	chat_dfa.addBlockWords(commonWords);
	name_dfa.addBlockWords(commonWords);
}
