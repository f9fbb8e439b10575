#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

// Plays the player's hands from a text, one action a line. The number before it counts seconds since the start, or
// since the last line that waited for something; without one it follows the line before.
//
//	2.5 tap 480 300          places in design units from the lower left corner
//	3 drag 480 500 480 200
//	key return
//	text 影战
//	shot mailbox             a picture of this name
//	wait MailUI              a word of the game: it is asked every frame until its answer is true
//
// The lines between "to win" and "end" are played wherever a line says "win".
class Script {
public:
	using Word = std::function<bool(const std::string &rest)>;
	// Throws std::runtime_error for a line that doesn't read.
	explicit Script(const std::string &text, std::map<std::string, Word> words = {});
	void read(const std::string &text); // more of it
	void skip() { next = steps.size(); } // what is left

	std::function<void(const std::string &name)> shot;
	double patience = 900; // seconds for a word: a fight may be lost twice

	// Before the engine's tick. Throws std::runtime_error for a word that isn't done after some minutes.
	void tick(double dt);
	bool over() const { return next == steps.size(); }

private:
	struct Step {
		double time;
		std::function<bool()> act; // true once it is done
		std::string line; // of one that may wait; time begins anew behind it
	};
	void readLine(const std::string &line);
	void add(double time, std::function<void()> act);
	void tap(Vec2 at);
	void drag(Vec2 from, Vec2 to);
	void endPart();

	std::map<std::string, Word> words;
	std::map<std::string, std::vector<std::string>> ways; // lines that have a name
	std::string described; // the one of them that is being read
	std::vector<Step> steps;
	size_t partBegins = 0; // while it is read
	double now = 0, ends = 0; // of the line that is read, and of the latest action before it
	size_t next = 0;
	double time = 0;
};
