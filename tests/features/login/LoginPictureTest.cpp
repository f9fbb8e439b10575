/*
 * Takes pictures of the login screens, from the account entry to the way into the game, and checks
 * a few texts and phases on the way. The steps come from LoginSteps. Each test runs once per
 * window size, 960x640 and 1024x768.
 */
#include "WindowPictureTest.h"
#include "features/login/LoginTest.h"

namespace {
class LoginPictureTest : public LoginSteps<WindowPictureTest> {
protected:
	void pictureLogin(const std::string &name) { savePictureWithWidth("login_" + name); }
};
INSTANTIATE_TEST_SUITE_P(Windows, LoginPictureTest, testing::ValuesIn(windowSizes({{960, 640}, {1024, 768}})));
}

TEST_P(LoginPictureTest, AccountAndServers)
{
	openLogin();
	typeText("灯影");
	EXPECT_TRUE(isShown("灯影"));
	pictureLogin("account");

	tap("ttfZoneInfo");
	tick(0.7);
	EXPECT_GT(findList("nodeAllServerGroup").get_total_cell(), 1);
	pictureLogin("servers");
}

TEST_P(LoginPictureTest, NewRoleOfEachCareer)
{
	openRoleCreation();
	pressKey("up");
	pressKey("up"); // the first career
	for(const int career : {1, 2, 3}) {
		tick(1);
		pictureLogin("make_" + std::to_string(career));
		pressKey("down");
	}
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

TEST_P(LoginPictureTest, ExistingRolesAndTheWayIntoTheGame)
{
	// The roles are created on the server before the client logs in, because the choice screen
	// shows what the server lists for the account.
	server().createRole(ACCOUNT, "凌霜", Career::eSpear, GenderType::Male)->role.ga.lv = 42;
	server().createRole(ACCOUNT, "燕小七", Career::eSword, GenderType::Female)->role.ga.lv = 18;
	openRoleChoice();
	tick(0.5);
	EXPECT_TRUE(isShown("凌霜"));
	pictureLogin("roles");

	pressKey("down");
	tick(1);
	EXPECT_TRUE(isShown("燕小七"));
	pictureLogin("roles_second");

	pressKey("return");
	tick(0.2);
	pictureLogin("enter");
}
