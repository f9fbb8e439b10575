/*
 * Checks how the client's role data behaves before and after messages from the server. The
 * controller is filled directly, without a server or a connection.
 */
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "features/role/RoleController.h"

TEST(Role, ReadsZeroUntilTheServerSpeaks)
{
	// Each test has a Runtime of its own, so it starts with a fresh controller.
	Runtime run;
	auto &role = the<RoleController>();
	EXPECT_EQ(role.get_name(), "0");
	EXPECT_EQ(role.get_gender(), GenderType::Unknown);
	EXPECT_FALSE(role.get_guild_id());

	SCMD13000 record;
	record.ga.name = "影";
	record.ga.shining_weapon = 7;
	// Too large for 32 bits, so a narrower type on the way would lose it.
	record.ba.hp = int64_t(1) << 40;
	record.ba.total_attack = 9;
	role.store(record);
	EXPECT_EQ(role.get_name(), "影");
	EXPECT_EQ(role.get_guild_name(), ""); // it came, and is empty
	EXPECT_EQ(role.get_shining_weapon_id(), 7);
	EXPECT_EQ(role.get_hp(), int64_t(1) << 40);
	EXPECT_EQ(role.get_attack(), 9);
}

TEST(Role, AFunctionCloses_ButStaysNewUntilSeen)
{
	Runtime run;
	auto &role = the<RoleController>();
	role.openNewFunction(FunctionIDS::Mount);
	EXPECT_TRUE(role.is_function_open(FunctionIDS::Mount));
	// This list replaces the open functions instead of adding to them, which closes Mount.
	role.openFunctions({FunctionIDS::Skill});
	EXPECT_FALSE(role.is_function_open(FunctionIDS::Mount));
	EXPECT_TRUE(role.is_function_open(FunctionIDS::Skill));
	EXPECT_TRUE(role.isNewOpenfunction(FunctionIDS::Mount));
	role.removeNewOpenfunction(FunctionIDS::Mount);
	EXPECT_FALSE(role.isNewOpenfunction(FunctionIDS::Mount));
}
