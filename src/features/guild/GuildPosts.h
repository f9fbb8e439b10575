#pragma once

// The rights of each post in a guild (GUILD_POSITION, and further posts from 3 to 6). A lower number means a higher
// post.
enum class GuildAction {
	transfer, // make another member the chief
	dismiss,
	rename,
	editBulletin,
	upgradeTech,
	setBossCall,
	approve, // answer applications, and set who may join
	appoint,
	kickOut,
	writeMail,
	upgradeGuild,
};

inline constexpr int LAST_POST = 6; // the post of new members

bool isGuildActionAllowed(int post, GuildAction action);
// Only allows actions towards members with a lower post.
bool isGuildActionAllowedOn(int post, int targetPost, GuildAction action);
