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

	// Returns the blocked words in the text, in the spelling of the text and sorted by position. If several words begin
	// at the same position, only the shortest is returned. The results may overlap.
	std::vector<std::string_view> search(std::string_view text) const;
	std::string replace(const std::string &text, std::string_view mask) const; // replaces each match by one mask

private:
	struct TrieNode {
		uint8_t c = 0;
		bool ends = false; // a word ends here; a longer one may continue
		// Indices of the first child and of the next sibling in `nodes`. 0 means none, because node 0 is the root.
		uint32_t first = 0, next = 0;
	};
	void insertNode(std::string_view word);
	const TrieNode *findNode(const TrieNode &parent, uint8_t c) const;

	std::vector<TrieNode> nodes;
};
