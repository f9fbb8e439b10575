/*
 * Looks up in one table which posts may take an action, and adds a comparison of posts for actions
 * aimed at another member.
 */
#include "features/guild/GuildPosts.h"
#include "core/Enums.h"

namespace {
using enum GUILD_POSITION::Value;

constexpr struct {
	GuildAction action;
	int lowestPost; // the lowest post that may do it, which has the highest number
} RIGHTS[] = {
	{GuildAction::transfer, CHIEF},		  {GuildAction::dismiss, CHIEF},		   {GuildAction::rename, CHIEF},
	{GuildAction::editBulletin, CHIEF},	  {GuildAction::upgradeTech, CHIEF},	   {GuildAction::setBossCall, CHIEF},
	{GuildAction::approve, VICE_CHIEF},	  {GuildAction::appoint, VICE_CHIEF},	   {GuildAction::kickOut, VICE_CHIEF},
	{GuildAction::writeMail, VICE_CHIEF}, {GuildAction::upgradeGuild, VICE_CHIEF},
};
}

bool isGuildActionAllowed(int post, GuildAction action)
{
	for(auto &right : RIGHTS) {
		// A smaller number is a higher post: `approve` allows 1 and 2, so post 3 fails. Post 0
		// fails the lower bound.
		if(right.action == action)
			return post >= CHIEF && post <= right.lowestPost;
	}
	return false;
}

bool isGuildActionAllowedOn(int post, int targetPost, GuildAction action)
{
	// Strict, so a deputy can't act on another deputy.
	return isGuildActionAllowed(post, action) && post < targetPost;
}
