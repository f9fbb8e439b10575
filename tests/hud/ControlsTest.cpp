/*
 * Feeds touches, keys and clock time to the joystick and the skill button, and checks the events
 * they send. Both report through a `JsEventIntf`, and the fixture records what it passes on. The
 * helpers clear this record, call `updateGamepadState` for one frame and look at the first event,
 * so a check covers just what that frame has sent.
 */
#include "core/GameClock.h"
#include "engine/Files.h"
#include "hud/CDButton.h"
#include "hud/Joystick.h"
#include "ui/WidgetTest.h"

using enum EventType::Value;

// Records the events that a joystick or a button sends.
class ControlsTest : public WidgetTest {
protected:
	ControlsTest() { the<Files>().setSearchPaths({SOURCE_ROOT "/res/"}); }

	void recordEvents(JsEventIntf &js)
	{
		subscription = js.addListener([this](const JsEvent &event) { events.push_back(event); });
	}
	std::vector<JsEvent> events;
	// Declared after `events`, so it is destroyed before the list that its listener fills.
	Subscription subscription;
};

TEST_F(ControlsTest, JoystickReportsItsDirection)
{
	Node &parent = stage().addNew<Node>();
	parent.setPosition(200, 200);
	auto &stick = parent.addNew<Joystick>();
	recordEvents(stick);

	const auto reportedDirection = [&] { // in one frame, without pressed keys
		events.clear();
		stick.updateGamepadState({});
		return events.empty() ? std::optional<Vec2>() : events[0].stick;
	};
	const auto pressKeys = [&](const std::set<std::string> &keys) {
		events.clear();
		stick.updateGamepadState(keys);
	};

	pressAt({361, 200}); // outside the touch area
	EXPECT_FALSE(reportedDirection());
	liftFinger();

	pressAt({340, 200});
	EXPECT_EQ(reportedDirection(), (Vec2{-90, 0})); // points back to the centre, and is at most as long as the radius
	moveFinger({204, 200});
	EXPECT_FALSE(reportedDirection()); // in the dead zone
	// A distance of 6 counts, whereas 4 did not: the dead zone ends between them.
	moveFinger({200, 206});
	EXPECT_EQ(reportedDirection(), (Vec2{0, -6}));
	EXPECT_EQ(reportedDirection(), (Vec2{0, -6})); // repeated in every frame
	liftFinger();
	EXPECT_EQ(reportedDirection(), (Vec2{})); // reported only once
	EXPECT_FALSE(reportedDirection());

	pressKeys({"right", "buttonA"});
	ASSERT_EQ(events.size(), 1);
	EXPECT_EQ(events[0].keys, (Vec2{-1, 0}));
	// Without buttonA the direction is still the same, so there is no event. Releasing the last
	// direction key sends one.
	pressKeys({"right"});
	EXPECT_TRUE(events.empty());
	pressKeys({});
	EXPECT_EQ(events.size(), 1);

	parent.setVisible(false);
	pressAt({200, 260});
	EXPECT_FALSE(reportedDirection());
}

class SkillButtonTest : public ControlsTest {
protected:
	SkillButtonTest()
	{
		node.setPosition(300, 300);
		icon.setFrame(the<Frames>().loadPicture("hs.png")); // 96 by 26 pixels
		node.addNew<Sprite>().tag = 1;
		node.addNew<Node>().tag = 5;
		recordEvents(js);
	}
	// The clock moves first, so that a cooldown can end within this frame, before the keys are
	// handled.
	std::string eventInFrame(const std::set<std::string> &pressedKeys = {}, double seconds = 0.1)
	{
		the<GameClock>().tick(seconds);
		events.clear();
		button.updateGamepadState(pressedKeys);
		if(events.empty())
			return "";
		return events[0].value > 0 ? "pressed" : "let go";
	}
	void startCooldown(double seconds, std::function<void()> onEnd = {})
	{
		js.post({.type = eAtkSkill2FB, .value = seconds, .onOver = onEnd});
	}

	// The order matters: `button` needs `node` and `js`. It is built before the constructor body
	// adds the children with the tags 1 and 5, so it can't look them up while it is built.
	Node &node = stage().addNew<Node>();
	Sprite &icon = node.addNew<Sprite>();
	JsEventIntf js;
	CDButton button{node, js, eAtkSkill2};
};

TEST_F(SkillButtonTest, FingerAndGamepadPressTheButton)
{
	// With its centre at (300, 300), the icon reaches 48 pixels sideways and 13 up and down. So
	// (340, 305) is on it, and (340, 340) is not.
	pressAt({340, 305});
	EXPECT_EQ(eventInFrame(), "pressed");
	EXPECT_EQ(eventInFrame(), "");
	moveFinger({340, 340}); // outside the button
	EXPECT_EQ(eventInFrame(), "let go");
	// A finger that slides back doesn't press the button again.
	moveFinger({340, 305});
	EXPECT_EQ(eventInFrame(), "");
	liftFinger();

	EXPECT_EQ(eventInFrame({"buttonY"}), "pressed");
	EXPECT_EQ(eventInFrame({"buttonA"}), "let go");

	pressAt({340, 305});
	eventInFrame();
	node.setVisible(false);
	EXPECT_EQ(eventInFrame(), "let go");
}

TEST_F(SkillButtonTest, PressDuringCooldownTakesEffectAfterIt)
{
	int endedCooldowns = 0;

	pressAt({300, 300});
	EXPECT_EQ(eventInFrame(), "pressed");
	liftFinger();
	eventInFrame();

	startCooldown(2, [&] { endedCooldowns++; });
	startCooldown(9); // ignored: a cooldown is running

	pressAt({300, 300});
	// The finger stays down from here on. After 1.9 seconds the button is still cooling down; 0.2
	// more pass the end at 2, and the waiting press is sent.
	EXPECT_EQ(eventInFrame({}, 1.9), "");
	EXPECT_TRUE(node.findChild(1)->visible());
	EXPECT_FALSE(node.findChild(5)->visible());

	EXPECT_EQ(eventInFrame({}, 0.2), "pressed");
	EXPECT_EQ(endedCooldowns, 1);
	EXPECT_FALSE(node.findChild(1)->visible());
	EXPECT_TRUE(node.findChild(5)->visible());

	// With no cooldown running, 0 seconds calls back at once.
	startCooldown(0, [&] { endedCooldowns++; });
	EXPECT_EQ(endedCooldowns, 2);
	// If the callback of this cooldown ran as well, the count would be 13 and not 3.
	startCooldown(5, [&] { endedCooldowns += 10; });
	startCooldown(0, [&] { endedCooldowns++; }); // ends the running cooldown without its callback
	EXPECT_EQ(endedCooldowns, 3);

	EXPECT_EQ(eventInFrame(), "");
	liftFinger();
	EXPECT_EQ(eventInFrame(), "let go");
}

TEST_F(SkillButtonTest, CustomIconCanBeShownAndRemoved)
{
	const auto defaultIcon = icon.frame();
	const auto customIcon = the<Frames>().loadPicture("images/headandhalf/half_1.png");
	const auto shownIcon = [&] { return dynamic_cast<Sprite *>(node.findChild(0))->frame(); };

	button.setCustomSprite(customIcon);
	// Null leaves the custom icon in place; it takes `restoreDefaultIcon` to remove it.
	button.setCustomSprite(nullptr);
	EXPECT_EQ(shownIcon(), customIcon);

	button.setCustomSprite(customIcon);
	button.restoreDefaultIcon();
	EXPECT_EQ(shownIcon(), defaultIcon);
	EXPECT_FALSE(node.findChild(10) || node.findChild(11));

	startCooldown(5);
	button.setCustomSprite(customIcon);
	eventInFrame();
	EXPECT_TRUE(node.findChild(1)->visible()); // still cooling down
}
