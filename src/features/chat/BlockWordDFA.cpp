#include "features/chat/BlockWordDFA.h"
#include <algorithm>

namespace {
uint8_t upperCase(char c)
{
	return static_cast<uint8_t>(c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c);
}

void replaceAll(std::string &text, std::string_view word, std::string_view mask)
{
	std::string out;
	size_t from = 0;
	for(size_t at; (at = text.find(word, from)) != std::string::npos; from = at + word.size())
		out.append(text, from, at - from).append(mask);
	if(from)
		text = out.append(text, from);
}
}

void BlockWordDFA::addBlockWords(const std::vector<std::string> &words)
{
	for(auto &word : words)
		if(!word.empty())
			insertNode(word);
}

void BlockWordDFA::insertNode(std::string_view word)
{
	uint32_t at = 0;
	for(const char c : word) {
		const uint8_t byte = upperCase(c);
		uint32_t child = nodes[at].first, last = 0;
		while(child && nodes[child].c != byte)
			child = nodes[last = child].next;
		if(!child) {
			child = static_cast<uint32_t>(nodes.size());
			nodes.push_back({byte});
			(last ? nodes[last].next : nodes[at].first) = child;
		}
		at = child;
	}
	nodes[at].ends = true;
}

const BlockWordDFA::TrieNode *BlockWordDFA::findNode(const TrieNode &parent, uint8_t c) const
{
	for(uint32_t child = parent.first; child; child = nodes[child].next)
		if(nodes[child].c == c)
			return &nodes[child];
	return nullptr;
}

std::vector<std::string_view> BlockWordDFA::search(std::string_view text) const
{
	std::vector<std::string_view> found;
	for(size_t start = 0; start < text.size(); start++) {
		const TrieNode *node = &nodes.front();
		for(size_t at = start; at < text.size() && (node = findNode(*node, upperCase(text[at]))); at++)
			if(node->ends) {
				found.push_back(text.substr(start, at + 1 - start));
				break;
			}
	}
	return found;
}

std::string BlockWordDFA::replace(const std::string &text, std::string_view mask) const
{
	auto found = search(text);
	std::string masked = text;
	for(auto word = found.begin(); word != found.end(); ++word)
		if(std::find(found.begin(), word, *word) == word) // replaceAll has already replaced repeated words
			replaceAll(masked, *word, mask);
	return masked;
}
