#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "gameserver/Guilds.h"

namespace {
class GuildTest : public Grown<GameTest> {
protected:
	static GuildController &guild() { return the<GuildController>(); }
	static const GuildRecord &record() { return guild().guild_data; }
	void know()
	{
		guild().query_basic_info();
		guild().query_members();
		guild().query_guild_skill();
		tick(0.2);
	}
	void found()
	{
		guild().create_guild("长明盟");
		tick(0.5);
		know();
	}
};
}

TEST_F(GuildTest, WhoFoundsAGuildLeadsIt)
{
	found();
	EXPECT_TRUE(the<RoleController>().get_guild_id());
	EXPECT_EQ(record().guild_name, "长明盟");
	EXPECT_EQ(guild().ownPost(), GUILD_POSITION::CHIEF);
	EXPECT_TRUE(guild().isNamedChief());
	EXPECT_EQ(record().guild_skills.size(), 4u);
}
