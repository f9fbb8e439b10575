#pragma once
#include "features/chat/BlockWordDFA.h"

// The words that chat may not say, and those that no name may hold. The lists lie in text/.
class BlockWordController {
public:
	void start(); // once, when the tables are loaded

	std::string replace_chat_content(const std::string &text) const { return chat_dfa.replace(text, "*"); }
	bool check_name(const std::string &name) const { return name_dfa.search(name).empty(); }

private:
	BlockWordDFA chat_dfa, name_dfa;
};
