#pragma once

// The abyss. Nobody goes there yet.
class AbyssController {
public:
	bool is_skill_used(int /*skillId*/) const { return false; } // a sacred weapon strikes once a run
};
