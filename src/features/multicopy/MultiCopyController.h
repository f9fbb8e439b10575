#pragma once

// Dungeons that a team goes through. There are no teams yet.
class MultiCopyController {
public:
	bool getIsInRoom() const { return false; } // where a team gathers
};
