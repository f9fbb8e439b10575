#include "features/chat/BlockWordController.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

namespace {
std::vector<std::string> wordsOf(const std::string &file) // the file has one word per line
{
	return split(the<Files>().read(file).value_or(""), "\r\n");
}
}

void BlockWordController::start()
{
	const auto everywhere = wordsOf("text/blocked.txt");
	chat_dfa = BlockWordDFA(wordsOf("text/blocked_chat.txt"));
	name_dfa = BlockWordDFA(wordsOf("text/blocked_names.txt"));
	chat_dfa.addBlockWords(everywhere);
	name_dfa.addBlockWords(everywhere);
}
