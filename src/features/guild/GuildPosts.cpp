#include "features/guild/GuildPosts.h"
#include "core/Enums.h"

namespace {
using enum GUILD_POSITION::Value;

constexpr struct {
	GuildDeed deed;
	int lowest; // lowest post with this right
} RIGHTS[] = {
	{GuildDeed::transfer, CHIEF},		{GuildDeed::dismiss, CHIEF},		   {GuildDeed::rename, CHIEF},
	{GuildDeed::editBulletin, CHIEF},	{GuildDeed::upgradeTech, CHIEF},	   {GuildDeed::setBossCall, CHIEF},
	{GuildDeed::approve, VICE_CHIEF},	{GuildDeed::appoint, VICE_CHIEF},	   {GuildDeed::kickOut, VICE_CHIEF},
	{GuildDeed::writeMail, VICE_CHIEF}, {GuildDeed::upgradeGuild, VICE_CHIEF},
};
}

bool mayDo(int post, GuildDeed deed)
{
	for(auto &right : RIGHTS)
		if(right.deed == deed)
			return post >= CHIEF && post <= right.lowest;
	return false;
}

bool mayDoTo(int post, int othersPost, GuildDeed deed)
{
	return mayDo(post, deed) && post < othersPost;
}
