#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Finds any of many words in a text. The words are stored in a trie of bytes, so the search time doesn't depend on
// their number. Only ASCII letters match in upper and lower case.
class BlockWordDFA {
public:
	explicit BlockWordDFA(const std::vector<std::string> &words = {}) : nodes(1) { addBlockWords(words); }
	void addBlockWords(const std::vector<std::string> &words);

	// The matches as they are written in the text, by position: the shortest one at each position. They may overlap.
	std::vector<std::string_view> search(std::string_view text) const;
	std::string replace(const std::string &text, std::string_view mask) const; // replaces each match by one mask

private:
	struct TrieNode {
		uint8_t c = 0;
		bool ends = false; // a word ends here; a longer one may continue
		uint32_t first = 0, next = 0; // child and sibling; 0 for none, since that is the root
	};
	void insertNode(std::string_view word);
	const TrieNode *findNode(const TrieNode &parent, uint8_t c) const;

	std::vector<TrieNode> nodes;
};
