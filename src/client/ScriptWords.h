#pragma once
#include "engine/Script.h"

// What a script says beyond touches and keys: the words of a player who knows the game. Whoever speaks meanwhile, as a
// story does, is tapped through.
//
//	wait town            until the hero stands there and may walk, or something shows that has this name or reads so
//	account 新来的       is typed, with a number behind it, so that nobody has played it yet
//	press btnEnter       a button, by its name or by what it reads, once it stands still; "nodeList 2" is a row, and the
//	                     name of somebody is he himself
//	task                 the hero goes where his task leads him
//	dress                he puts on whatever he owns that is better than what he wears
//	fight                the hero fights by himself until he has won, or a duel is over
//	follow 5             does only what the tutorial's finger shows, until the hero has this level
std::map<std::string, Script::Word> scriptWords();
