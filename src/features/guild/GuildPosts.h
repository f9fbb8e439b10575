#pragma once

// The actions that a guild member's post may allow. Posts are numbered from 1 for the chief to 6 for new members;
// GUILD_POSITION names the first two.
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
