#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Finds any of many words in a text. The words lie in a tree, byte by byte, so a search takes as long as the text is,
// however many they are. Only ASCII letters match in either case.
class BlockWordDFA {
public:
	explicit BlockWordDFA(const std::vector<std::string> &words = {}) : nodes(1) { addBlockWords(words); }
	void addBlockWords(const std::vector<std::string> &words);

	// As they stand in the text, by where they begin: the shortest word from each place. They may overlap.
	std::vector<std::string_view> search(std::string_view text) const;
	std::string replace(const std::string &text, std::string_view mask) const; // each found word by one mask

private:
	struct TrieNode {
		uint8_t c = 0;
		bool ends = false; // a word does so here; a longer one may go on
		uint32_t first = 0, next = 0; // child and sibling; 0 for none, since that is the root
	};
	void insertNode(std::string_view word);
	const TrieNode *findNode(const TrieNode &parent, uint8_t c) const;

	std::vector<TrieNode> nodes;
};
