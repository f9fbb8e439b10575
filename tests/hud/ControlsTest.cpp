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

	void hear(JsEventIntf &js)
	{
		ear = js.addListener([this](const JsEvent &event) { heard.push_back(event); });
	}
	std::vector<JsEvent> heard;
	Subscription ear;
};

TEST_F(ControlsTest, JoystickReportsItsDirection)
{
	Node &place = stage().addNew<Node>();
	place.setPosition(200, 200);
	auto &stick = place.addNew<Joystick>();
	hear(stick);
	const auto frame = [&](const std::set<std::string> &keys = {}) {
		heard.clear();
		stick.updateGamepadState(keys);
		return heard.empty() ? std::optional<Vec2>() : heard[0].stick;
	};
	press({361, 200}); // outside the touch area
	EXPECT_FALSE(frame());
	lift();
	press({340, 200});
	EXPECT_EQ(frame(), (Vec2{-90, 0})); // points back to the centre, and is at most as long as the radius
	moveTo({204, 200});
	EXPECT_FALSE(frame()); // in the dead zone
	moveTo({200, 206});
	EXPECT_EQ(frame(), (Vec2{0, -6}));
	EXPECT_EQ(frame(), (Vec2{0, -6})); // repeated in every frame
	lift();
	EXPECT_EQ(frame(), (Vec2{})); // reported only once
	EXPECT_FALSE(frame());

	frame({"right", "buttonA"});
	ASSERT_EQ(heard.size(), 1);
	EXPECT_EQ(heard[0].keys, (Vec2{-1, 0}));
	frame({"right"});
	EXPECT_TRUE(heard.empty());
	frame();
	EXPECT_EQ(heard.size(), 1);

	place.setVisible(false);
	press({200, 260});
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
		hear(js);
	}
	std::string frame(const std::set<std::string> &keys = {}, double seconds = 0.1)
	{
		the<GameClock>().tick(seconds);
		heard.clear();
		button.updateGamepadState(keys);
		return heard.empty() ? "" : heard[0].value > 0 ? "pressed" : "let go";
	}
	void coolDown(double seconds, std::function<void()> over = {})
	{
		js.post({.type = eAtkSkill2FB, .value = seconds, .onOver = over});
	}

	Node &node = stage().addNew<Node>();
	Sprite &icon = node.addNew<Sprite>();
	JsEventIntf js;
	CDButton button{node, js, eAtkSkill2};
};

TEST_F(SkillButtonTest, FingerAndGamepadPressTheButton)
{
	press({340, 305});
	EXPECT_EQ(frame(), "pressed");
	EXPECT_EQ(frame(), "");
	moveTo({340, 340}); // outside the button
	EXPECT_EQ(frame(), "let go");
	moveTo({340, 305});
	EXPECT_EQ(frame(), "");
	lift();
	EXPECT_EQ(frame({"buttonY"}), "pressed");
	EXPECT_EQ(frame({"buttonA"}), "let go");
	press({340, 305});
	frame();
	node.setVisible(false);
	EXPECT_EQ(frame(), "let go");
}

TEST_F(SkillButtonTest, PressDuringCooldownTakesEffectAfterIt)
{
	int over = 0;
	press({300, 300});
	EXPECT_EQ(frame(), "pressed");
	lift();
	frame();
	coolDown(2, [&] { over++; });
	coolDown(9); // ignored: a cooldown is running
	press({300, 300});
	EXPECT_EQ(frame({}, 1.9), "");
	EXPECT_TRUE(node.findChild(1)->visible());
	EXPECT_FALSE(node.findChild(5)->visible());
	EXPECT_EQ(frame({}, 0.2), "pressed");
	EXPECT_EQ(over, 1);
	EXPECT_FALSE(node.findChild(1)->visible());
	EXPECT_TRUE(node.findChild(5)->visible());
	coolDown(0, [&] { over++; });
	EXPECT_EQ(over, 2);
	coolDown(5, [&] { over += 10; });
	coolDown(0, [&] { over++; }); // ends the running cooldown without its callback
	EXPECT_EQ(over, 3);
	EXPECT_EQ(frame(), "");
	lift();
	EXPECT_EQ(frame(), "let go");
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
	coolDown(5);
	button.setCustomSprite(other);
	frame();
	EXPECT_TRUE(node.findChild(1)->visible()); // still cooling down
}
