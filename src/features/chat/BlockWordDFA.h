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
		uint8_t byte = 0;
		bool isWordEnd = false; // a longer word may continue here
		// Indices in `nodes`. 0 means none, because node 0 is the root.
		uint32_t firstChild = 0, nextSibling = 0;
	};
	void insertWord(std::string_view word);
	const TrieNode *findChild(const TrieNode &parent, uint8_t byte) const;
	// Returns the length of the shortest blocked word at the beginning of the text, or 0.
	size_t getMatchLength(std::string_view text) const;

	std::vector<TrieNode> nodes;
};
