#pragma once


// The dungeon campaign. No dungeon can be entered yet, so there is none to leave.
class DungeonController {
public:
	void leaveDungeon() {}
};
