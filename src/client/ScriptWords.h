#pragma once
#include "engine/Script.h"

// Script commands for the game's own features, in addition to touches and keys. While `wait`, `press`, `fight` and
// `follow` wait, they tap to skip cutscenes.
//
//	wait town            wait until the hero is in town and can walk. Other names wait for a screen, or for a node with
//	                     this name or text
//	account 新来的       type this account name with a number added, so that the account is new
//	press btnEnter       press a button, given by its name or text, as soon as it stands still. "nodeList 2" is the
//	                     second row of a list. For the name of a character, the character is tapped
//	task                 walk to the current task
//	dress                put on all equipment that is better than what the hero wears
//	fight                let the hero fight automatically until he has won or a duel is over
//	follow 5             do only what the tutorial's finger shows, until the hero has this level
std::map<std::string, Script::Command> gameScriptCommands();
