#pragma once

// The player's guild. Nothing is known of it yet.
class GuildController {
public:
	int getCurTechPerByType(int /*UnionTechAddType*/) const { return 0; } // percent that its technology adds
};
