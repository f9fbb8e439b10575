#pragma once
#include "features/chat/BlockWordDFA.h"

// Blocked words in chat messages and in names. The lists are in text/.
class BlockWordController {
public:
	void start(); // called once, after the tables have loaded

	std::string replace_chat_content(const std::string &text) const { return chat_dfa.replace(text, "*"); }
	bool check_name(const std::string &name) const { return name_dfa.search(name).empty(); }

private:
	BlockWordDFA chat_dfa, name_dfa;
};
