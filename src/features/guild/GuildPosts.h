#pragma once

// What the members of a guild may do by their post (GUILD_POSITION; 3 to 6 are further ones). The lower its number, the
// higher it stands.
enum class GuildDeed {
	transfer, // his own post to another
	dismiss,
	rename,
	editBulletin,
	upgradeTech,
	setBossCall,
	approve, // applications, and set who may join
	appoint,
	kickOut,
	writeMail,
	upgradeGuild,
};

inline constexpr int LAST_POST = 6; // of who has just joined

bool mayDo(int post, GuildDeed deed);
bool mayDoTo(int post, int othersPost, GuildDeed deed); // only to who stands lower
