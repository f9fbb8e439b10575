/*
 * Checks how the hero meets others in town: the task mark above an NPC, the button that starts a
 * conversation, and the setting that hides other players. The tests change the town through server
 * messages, events and taps, then look at the objects of the scene or at the screens that open.
 */
#include "battle/fighter/Obj.h"
#include "gameserver/Town.h"
#include "hud/ObjTouch.h"
#include "hud/TownHudTest.h"
#include "net/messages/pt_30.h"
#include "scene/Scene.h"

// NPCs and other players in town.
class TownPeopleTest : public TownHudTest {
protected:
	static constexpr int TASK_GIVER = 44000003, TASK = 43000101;

	static Obj &taskGiver() { return *the<Scene>().findObj(ObjId(TASK_GIVER)); }
	static size_t countOtherPlayers() { return the<Scene>().findObjsByType(ObjType::eRole).size(); }
};

TEST_F(TownPeopleTest, TaskMarkAboveAnNpcCanBeTapped)
{
	// y grows upwards, so this point lies 210 above the position of the NPC.
	const Vec2 markPosition = taskGiver().position() + Vec2{0, 210};
	sendToClient(PlayerTasks{});
	EXPECT_FALSE(taskGiver().IsContainPoint(markPosition)) << "an NPC without a task has no mark";

	sendToClient(PlayerTasks{.acceptable_tasks = {{TASK, TaskStatus::eAcceptable}}});
	EXPECT_TRUE(taskGiver().IsContainPoint(markPosition));
}

// The dialog opens by itself only if a task has sent the hero to this NPC.
TEST_F(TownPeopleTest, TappedNpcOffersAConversationButton)
{
	// Triggers the touch directly, so the test doesn't depend on where the NPC appears on the
	// screen.
	the<Event>().Trigger(ON_OBJ_TOUCH, taskGiver(), Vec2{});
	const Node &buttonParent = townHud().node("nodeConversation");
	ASSERT_TRUE(wait([&] { return !buttonParent.children().empty(); }, 20)) << "the hero hasn't reached the NPC";
	EXPECT_FALSE(waitForScreen("NpcDialog", 2));

	tap(*buttonParent.children().front());
	EXPECT_TRUE(waitForScreen("NpcDialog"));
}

TEST_F(TownPeopleTest, SettingHidesOtherPlayers)
{
	enterScene(*server().createRole("passerby", "路人", Career::eSword, GenderType::Male), TOWN);
	// Without a visible passerby first, the count of 0 at the end would prove nothing.
	ASSERT_TRUE(wait([] { return countOtherPlayers() > 0; }));

	the<Screens>().show("SettingUI");
	ASSERT_TRUE(waitForScreen("SettingUI"));
	tick(0.5); // the new screen ignores taps for a moment
	tap("btnShowHide");
	EXPECT_TRUE(wait([] { return countOtherPlayers() == 0; }));
}
