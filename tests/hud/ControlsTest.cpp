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
	Subscription subscription;
};

TEST_F(ControlsTest, JoystickReportsItsDirection)
{
	Node &place = stage().addNew<Node>();
	place.setPosition(200, 200);
	auto &stick = place.addNew<Joystick>();
	recordEvents(stick);
	const auto frame = [&](const std::set<std::string> &keys = {}) {
		events.clear();
		stick.updateGamepadState(keys);
		return events.empty() ? std::optional<Vec2>() : events[0].stick;
	};
	pressAt({361, 200}); // outside the touch area
	EXPECT_FALSE(frame());
	liftFinger();
	pressAt({340, 200});
	EXPECT_EQ(frame(), (Vec2{-90, 0})); // points back to the centre, and is at most as long as the radius
	moveFinger({204, 200});
	EXPECT_FALSE(frame()); // in the dead zone
	moveFinger({200, 206});
	EXPECT_EQ(frame(), (Vec2{0, -6}));
	EXPECT_EQ(frame(), (Vec2{0, -6})); // repeated in every frame
	liftFinger();
	EXPECT_EQ(frame(), (Vec2{})); // reported only once
	EXPECT_FALSE(frame());

	frame({"right", "buttonA"});
	ASSERT_EQ(events.size(), 1);
	EXPECT_EQ(events[0].keys, (Vec2{-1, 0}));
	frame({"right"});
	EXPECT_TRUE(events.empty());
	frame();
	EXPECT_EQ(events.size(), 1);

	place.setVisible(false);
	pressAt({200, 260});
	EXPECT_FALSE(frame());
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
	std::string eventInFrame(const std::set<std::string> &pressedKeys = {}, double seconds = 0.1)
	{
		the<GameClock>().tick(seconds);
		events.clear();
		button.updateGamepadState(pressedKeys);
		return events.empty() ? "" : events[0].value > 0 ? "pressed" : "let go";
	}
	void startCooldown(double seconds, std::function<void()> onEnd = {})
	{
		js.post({.type = eAtkSkill2FB, .value = seconds, .onOver = onEnd});
	}

	Node &node = stage().addNew<Node>();
	Sprite &icon = node.addNew<Sprite>();
	JsEventIntf js;
	CDButton button{node, js, eAtkSkill2};
};

TEST_F(SkillButtonTest, FingerAndGamepadPressTheButton)
{
	pressAt({340, 305});
	EXPECT_EQ(eventInFrame(), "pressed");
	EXPECT_EQ(eventInFrame(), "");
	moveFinger({340, 340}); // outside the button
	EXPECT_EQ(eventInFrame(), "let go");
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
	int over = 0;
	pressAt({300, 300});
	EXPECT_EQ(eventInFrame(), "pressed");
	liftFinger();
	eventInFrame();
	startCooldown(2, [&] { over++; });
	startCooldown(9); // ignored: a cooldown is running
	pressAt({300, 300});
	EXPECT_EQ(eventInFrame({}, 1.9), "");
	EXPECT_TRUE(node.findChild(1)->visible());
	EXPECT_FALSE(node.findChild(5)->visible());
	EXPECT_EQ(eventInFrame({}, 0.2), "pressed");
	EXPECT_EQ(over, 1);
	EXPECT_FALSE(node.findChild(1)->visible());
	EXPECT_TRUE(node.findChild(5)->visible());
	startCooldown(0, [&] { over++; });
	EXPECT_EQ(over, 2);
	startCooldown(5, [&] { over += 10; });
	startCooldown(0, [&] { over++; }); // ends the running cooldown without its callback
	EXPECT_EQ(over, 3);
	EXPECT_EQ(eventInFrame(), "");
	liftFinger();
	EXPECT_EQ(eventInFrame(), "let go");
}

TEST_F(SkillButtonTest, CustomIconCanBeShownAndRemoved)
{
	const auto own = icon.frame();
	const auto other = the<Frames>().loadPicture("images/headandhalf/half_1.png");
	const auto shown = [&] { return dynamic_cast<Sprite *>(node.findChild(0))->frame(); };
	button.setCustomSprite(other);
	button.setCustomSprite(nullptr);
	EXPECT_EQ(shown(), other);
	button.setCustomSprite(other);
	button.restoreDefaultIcon();
	EXPECT_EQ(shown(), own);
	EXPECT_FALSE(node.findChild(10) || node.findChild(11));
	startCooldown(5);
	button.setCustomSprite(other);
	eventInFrame();
	EXPECT_TRUE(node.findChild(1)->visible()); // still cooling down
}
