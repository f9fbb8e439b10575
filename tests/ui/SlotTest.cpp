/*
 * Reads a slot's three digits back from where its strips stand, so the tests check what the player
 * would see and not a stored number. Time passes only through ticks. Whether a roll is running is
 * asked of the Slot class, not of one slot, so a roll that is neither finished, stopped nor
 * removed holds up other slots.
 */
#include "ui/widgets/Slot.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "ui/WidgetTest.h"

namespace {
class SlotTest : public WidgetTest {
protected:
	SlotTest() { the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/"}); }
	// The digit in the middle of each reel.
	static std::string shownDigits(Slot &slot)
	{
		std::string digits;
		const std::function<void(Node &)> collectDigits = [&](Node &node) {
			if(!dynamic_cast<SlotStrip *>(&node)) {
				for(Node *child : node.children())
					collectDigits(*child);
				return;
			}
			const float height = node.children().front()->size().height;
			for(Node *strip : node.children()) {
				const float top = strip->position().y;
				// The strip that covers the middle has its top above 0 and at most one height up.
				// A top at 0.75 of the height gives int(7.5) = 7.
				if(top > 0 && top <= height)
					digits += std::to_string(int(top / height * 10));
			}
		};
		collectDigits(slot);
		return digits;
	}
};
}

TEST_F(SlotTest, ShowsThreeDigitsOfANumber)
{
	auto &slot = stage().addNew<Slot>();
	const struct {
		int number;
		const char *digits;
	} cases[] = {{7, "007"}, {0, "000"}, {899, "899"}, {1234, "123"}};
	for(auto &expected : cases) {
		slot.setNumber(expected.number);
		EXPECT_EQ(shownDigits(slot), expected.digits);
	}
}

TEST_F(SlotTest, RollsToEachDigitAndCallsBackOnce)
{
	int endCount = 0;
	for(int digit = 0; digit < 10; digit++) {
		// Built without addNew, so that the callback is registered before the slot joins the
		// stage.
		const auto slotNode = std::make_shared<Slot>();
		Slot &slot = *slotNode;
		slot.registerCallBackFunc([&] { endCount++; });
		stage().add(slotNode); // adding the slot doesn't call back
		slot.rollResult(digit, 9 - digit, digit);
		slot.rollResult(1, 1, 1); // ignored while it rolls

		tick(2.5);
		EXPECT_TRUE(Slot::isRolling());
		tick(3);
		EXPECT_FALSE(Slot::isRolling());
		EXPECT_EQ(shownDigits(slot), std::to_string(digit) + std::to_string(9 - digit) + std::to_string(digit));
		EXPECT_EQ(endCount, digit + 1);

		slot.remove();
		tick();
	}
}

TEST_F(SlotTest, SpeedDoesNotDependOnTheFrameRate)
{
	auto &slot = stage().addNew<Slot>();
	slot.registerCallBackFunc([] {});
	slot.rollResult(1, 2, 3);
	// 720 frames of 1/240 s make 3 s, when the roll must still be running.
	for(int frame = 0; frame < 3 * 240; frame++)
		the<Theatre>().tick(1.0 / 240);
	EXPECT_TRUE(Slot::isRolling());
	tick(1);
	EXPECT_EQ(shownDigits(slot), "123");
}

TEST_F(SlotTest, RollingSlotWithoutACallbackBlocksOthersUntilStopped)
{
	auto &first = stage().addNew<Slot>(), &second = stage().addNew<Slot>();
	first.setNumber(555);
	first.rollResult(1, 2, 3);
	// Refused because first is rolling, so second keeps showing 000.
	second.rollResult(4, 5, 6);
	tick(6);
	EXPECT_EQ(shownDigits(first), "123");
	EXPECT_EQ(shownDigits(second), "000");
	EXPECT_TRUE(Slot::isRolling()) << "a slot without a callback counts as rolling until it is stopped";

	first.stopRoll();
	EXPECT_EQ(shownDigits(first), "000");
	second.rollResult(4, 5, 6);
	// Removing a slot in mid-roll must also end the shared rolling state, or no later slot could
	// roll.
	second.remove(); // as when its screen closes
	tick();
	EXPECT_FALSE(Slot::isRolling());
	EXPECT_FALSE(SlotStrip::create("", {}));
}
