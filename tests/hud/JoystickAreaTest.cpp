#include "GameTest.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Theatre.h"

// The joystick's touch area is larger than its ring, and it grows with the window.
class JoystickAreaTest : public GameTest {
protected:
	JoystickAreaTest() : GameTest(nullptr, {}, {1920, 1080}) { enterGame(); }

	// Presses all buttons on the screen, which must react.
	void pressEachButton()
	{
		pressEachButtonBelow(*the<Theatre>().stage());
		EXPECT_GT(pressedButtonCount, 0);
	}

private:
	void pressEachButtonBelow(const Node &parent)
	{
		for(Node *child : parent.children()) {
			const auto *button = dynamic_cast<MenuItem *>(child);
			if(button && button->isEnabled() && button->visibleInTree())
				press(*button);
			pressEachButtonBelow(*child);
		}
	}
	void press(const MenuItem &button)
	{
		constexpr Vec2 OUTSIDE{-100, -100}; // the finger lifts here, so that nothing is tapped
		constexpr double REACTION_SECONDS = 0.3; // until everything that the press has shown is gone
		the<Input>().touchBegan(1, button.localToWorld({button.size().width / 2, button.size().height / 2}));
		tick();
		EXPECT_TRUE(button.isPressed()) << button.name;
		pressedButtonCount++;

		the<Input>().touchMoved(1, OUTSIDE);
		the<Input>().touchEnded(1, OUTSIDE);
		tick(REACTION_SECONDS);
	}

	int pressedButtonCount = 0;
};

TEST_F(JoystickAreaTest, NoButtonInTownLiesUnderTheJoystick)
{
	pressEachButton();
}

TEST_F(JoystickAreaTest, NoButtonInAFightLiesUnderTheJoystick)
{
	constexpr int BARRIER = 41000201;
	enterBarrier(BARRIER);
	pressEachButton();
}
