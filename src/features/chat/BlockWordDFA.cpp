/*
 * Stores blocked words as paths of bytes from a root node, and walks these paths from each byte of
 * a text to find matches. Words and text pass through the same upper-case conversion, so both
 * sides compare equal. Replacing builds on searching: the matches found in the unchanged text are
 * then masked one by one in a copy.
 */
#include "features/chat/BlockWordDFA.h"
#include <algorithm>

namespace {
uint8_t upperCase(char c)
{
	return static_cast<uint8_t>(c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c);
}

void replaceAll(std::string &text, std::string_view word, std::string_view mask)
{
	std::string result;
	size_t copiedBytes = 0; // how much of the text has been copied or replaced
	size_t position = text.find(word);
	while(position != std::string::npos) {
		result.append(text, copiedBytes, position - copiedBytes).append(mask);
		copiedBytes = position + word.size();
		// Continues behind the replaced word, so the mask is never searched: with the word "aa",
		// "aaa" becomes "*a".
		position = text.find(word, copiedBytes);
	}
	result.append(text, copiedBytes);
	text = std::move(result);
}
}

void BlockWordDFA::addBlockWords(const std::vector<std::string> &words)
{
	for(auto &word : words)
		if(!word.empty())
			insertWord(word);
}

void BlockWordDFA::insertWord(std::string_view word)
{
	uint32_t parent = 0;
	for(const char c : word) {
		const uint8_t byte = upperCase(c);
		uint32_t child = nodes[parent].firstChild, lastChild = 0;
		while(child && nodes[child].byte != byte) {
			lastChild = child;
			child = nodes[child].nextSibling;
		}

		if(!child) {
			child = static_cast<uint32_t>(nodes.size());
			// This may move all nodes in memory, so nodes are linked by index and no reference is
			// held across it.
			nodes.push_back({byte});
			if(lastChild)
				nodes[lastChild].nextSibling = child;
			else
				nodes[parent].firstChild = child;
		}
		parent = child;
	}
	nodes[parent].isWordEnd = true;
}

const BlockWordDFA::TrieNode *BlockWordDFA::findChild(const TrieNode &parent, uint8_t byte) const
{
	for(uint32_t child = parent.firstChild; child; child = nodes[child].nextSibling)
		if(nodes[child].byte == byte)
			return &nodes[child];
	return nullptr;
}

size_t BlockWordDFA::getMatchLength(std::string_view text) const
{
	const TrieNode *node = &nodes.front();
	for(size_t i = 0; i < text.size(); i++) {
		node = findChild(*node, upperCase(text[i]));
		if(!node)
			return 0;
		if(node->isWordEnd)
			return i + 1;
	}
	return 0;
}

std::vector<std::string_view> BlockWordDFA::search(std::string_view text) const
{
	std::vector<std::string_view> matches;
	for(size_t start = 0; start < text.size(); start++) {
		const size_t length = getMatchLength(text.substr(start));
		if(length > 0)
			matches.push_back(text.substr(start, length));
	}
	return matches;
}

std::string BlockWordDFA::replace(const std::string &text, std::string_view mask) const
{
	const auto matches = search(text);
	std::string masked = text;
	for(auto word = matches.begin(); word != matches.end(); ++word) {
		// Spellings count as different words here: "Bad bad" gives two matches, and each needs its
		// own pass.
		const bool isRepeated = std::find(matches.begin(), word, *word) != word;
		if(!isRepeated) // replaceAll has already replaced repeated words
			replaceAll(masked, *word, mask);
	}
	return masked;
}
