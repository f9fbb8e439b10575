/*
 * Sends text commands to the skill preview and looks for their effect in the returned value, in
 * the nodes on the stage or in the console lines. Figures and panels are found by their type, so a
 * test gets the first such node in the tree.
 */
#include "GameTest.h"
#include "core/Log.h"
#include "engine/Armature.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "harness/SkillPlayerUI.h"
#include "harness/TestController.h"

// Opens the skill preview after a normal login, but without the loading screen.
class SkillPreviewTest : public GameTest {
protected:
	SkillPreviewTest()
	{
		enterGame();
		the<Theatre>().showStage(SkillPlayerUI::create());
	}
	static std::optional<double> runCommand(const std::string &line)
	{
		return the<TestController>().handleTestCmd(line);
	}
	// Searches depth first and leaves out `in` itself. The result is null if there is no such
	// node.
	template <class T> static T *findFirst(const Node &in)
	{
		for(Node *child : in.children()) {
			if(auto *found = dynamic_cast<T *>(child))
				return found;
			if(auto *found = findFirst<T>(*child))
				return found;
		}
		return nullptr;
	}
	static const Node &stage() { return *the<Theatre>().stage(); }
};

TEST_F(SkillPreviewTest, CommandsAreSplitAtCommasAndBlanks)
{
	// `test` adds its numbers: 1.5 and 2 give 3.5. Repeated separators don't create empty
	// arguments.
	for(auto &[line, result] : std::map<std::string, double>{
			{"", 0}, {" , ", 0}, {"dance", 0}, {"test 1,2", 3}, {" test,\t1.5 , 2", 3.5}, {"test 4", 4}})
		EXPECT_EQ(runCommand(line), result) << line;
	EXPECT_EQ(runCommand("pause"), std::nullopt);
}

TEST_F(SkillPreviewTest, CommandsPlayAndFreezeAnAnimation)
{
	runCommand("play hit1");
	// The first command may return before the figure exists, so the test waits for it and then
	// plays the movement again.
	wait([&] { return findFirst<Armature>(stage()); });
	Armature &hero = *findFirst<Armature>(stage());
	runCommand("play hit1");
	tick(5);
	EXPECT_EQ(hero.currentMovement(), "hit1"); // the movement repeats
	runCommand("progress 6");
	const Vec2 hand = hero.bonePosition("wuqi_effect");
	tick(0.5);
	EXPECT_EQ(hero.bonePosition("wuqi_effect"), hand);
}

TEST_F(SkillPreviewTest, NewAttackRangeReplacesThePreviousOne)
{
	runCommand("draw_rect 1,x,0,0,100,50");
	EXPECT_EQ(findFirst<Panel>(stage())->opacity(), 150);
	runCommand("draw_rect 0,x,-20,-10,200,60");
	tick();
	const Panel &range = *findFirst<Panel>(stage());
	EXPECT_EQ(range.opacity(), 50);
	// The last four numbers are the edges: x from -20 to 200 has its middle at 90 and a width of
	// 220, and y from -10 to 60 has its middle at 25.
	EXPECT_EQ(range.position(), Vec2(90, 25));
	EXPECT_EQ(range.size().width, 220);
	EXPECT_EQ(range.parent()->children().size(), 1u);
}

TEST_F(SkillPreviewTest, FunctionMonitorTracksOneFunctionAtATime)
{
	std::vector<std::string> console;
	// Cuts off a number that starts with 0 after a colon, such as a measured time. A line without
	// one stays whole.
	the<Log>().onConsoleLine = [&](const std::string &line) { console.push_back(line.substr(0, line.find(":0"))); };
	for(const char *line :
		{"funcMon start", "funcMon start nobody", "funcMon start Scene", "funcMon start Scene fly",
		 "funcMon start Scene step", "funcMon start handleTestCmd", "funcMon stop", "funcMon start handleTestCmd"})
		runCommand(line); // the last command watches the function that runs it
	// `Scene:step` is still being watched when the next start arrives, so that one is refused
	// until `stop`.
	EXPECT_EQ(console,
			  (std::vector<std::string>{"please specify module name or global function name",
										"please specifiy method name for module Scene", "tracking function Scene:fly",
										"tracking function Scene:step", "function monitor in progress", "totalMonTime",
										"tracking function handleTestCmd", "warning: return without call"}));
}
