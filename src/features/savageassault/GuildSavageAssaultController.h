#pragma once

// The savage assault that the guilds hold off together. It doesn't come yet.
class GuildSavageAssaultController {
public:
	bool isOpen() const { return false; }
	void enterSavageAssault() {}
};
