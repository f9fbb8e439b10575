/*
 * Checks the flying damage numbers, the three-digit counter and the combo display by what is
 * visible on the stage. The fixture loads the resource table and the real pictures, and
 * visibleDigits turns the nodes below a number back into text by comparing sprite frames with the
 * digit pictures. The tests set a number, let time pass and compare this text or the state of the
 * object.
 */
#include "battle/show/BattleNumNew.h"
#include "battle/show/HitsShow.h"
#include "config/tables/ResCfg.h"
#include "engine/Files.h"
#include "engine/Sprite.h"
#include "ui/WidgetTest.h"

// Uses the game's real digit pictures.
class BattleNumTest : public WidgetTest {
protected:
	BattleNumTest()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<ResCfg>().load();
	}
	// The visible digits from left to right, each after the initial of its colour: "W1W2".
	static std::string visibleDigits(Node &number)
	{
		// The map sorts by x, which gives the order from left to right. The x is relative to the
		// parent, so the order is right for digits under one parent, and two digits at the same x
		// would count as one.
		std::map<float, std::string> digitsByX;
		const std::function<void(Node &)> collectDigits = [&](Node &parent) {
			for(Node *child : parent.children()) {
				// A hidden node hides its children too, so the search doesn't go below it.
				if(!child->visible())
					continue;
				if(const auto *sprite = dynamic_cast<Sprite *>(child))
					if(const std::string digit = readDigit(*sprite); !digit.empty())
						digitsByX[child->position().x] = digit;
				collectDigits(*child);
			}
		};
		collectDigits(number);
		std::string text;
		for(auto &[x, digit] : digitsByX)
			text += digit;
		return text;
	}

private:
	static std::string readDigit(const Sprite &sprite) // "" if it shows no digit
	{
		// Compares with all 30 pictures. The frame of "White/White_1.png" gives "W1".
		for(const std::string color : {"White", "Gray", "Green"})
			for(char digit = '0'; digit <= '9'; digit++)
				if(sprite.frame() == the<Frames>().find(color + "/" + color + "_" + digit + ".png"))
					return {color[0], digit};
		return "";
	}
};

TEST_F(BattleNumTest, DamageNumberFliesUpAndDisappears)
{
	auto number = BattleNumNew::create(114, true);
	stage().add(number);
	number->setBattleNumber(1230, "White");
	number->start();
	tick(0.2);
	ASSERT_TRUE(number->isResLoaded());
	EXPECT_EQ(number->currentAnimation()[0], 'L');
	EXPECT_EQ(visibleDigits(*number->getArmature()->attachedNode("NumPos")), "W1W2W3W0");
	tick(4);
	EXPECT_FALSE(number->parent());
}

TEST_F(BattleNumTest, NumbersOfOneFighterFlyInDifferentDirections)
{
	constexpr Vec2 FIGHTER_HEAD{200, 100};
	std::vector<std::shared_ptr<BattleNumNew>> numbers;
	for(int i = 0; i < 5; i++) {
		const auto number = BattleNumNew::create(114, true);
		stage().add(number);
		number->setPosition(FIGHTER_HEAD);
		number->setBattleNumber(100, "White");
		number->start();
		numbers.push_back(number);
	}
	tick(0.5);

	std::set<std::string> animations; // one for each direction
	for(auto &number : numbers) {
		animations.insert(number->currentAnimation());
		EXPECT_EQ(number->position(), FIGHTER_HEAD);
	}
	// The set drops duplicates, so five entries mean that no two numbers share an animation.
	EXPECT_EQ(animations.size(), numbers.size());
}

TEST_F(BattleNumTest, CounterShowsAtMostTheLastThreeDigits)
{
	auto &counter = stage().addNew<BattleNumFast>(101, 3, "White");
	const struct {
		int number;
		const char *digits;
	} cases[] = {{105, "W1W0W5"}, {7, "W7"}, {1234, "W2W3W4"}};
	for(auto &expected : cases) {
		counter.setBattleNumber(expected.number);
		EXPECT_EQ(visibleDigits(counter), expected.digits);
	}
}

TEST_F(BattleNumTest, ComboEndsWhenNoHitFollowsInTime)
{
	auto &hits = stage().addNew<HitsShow>(101, 121);
	const auto update = [&](double seconds) {
		// Steps of 0.1 don't add up exactly, so there may be one step more than expected. The
		// tolerance of the used time below leaves room for it.
		for(double secondsLeft = seconds; secondsLeft > 0; secondsLeft -= 0.1) {
			hits.updateView(0.1);
			tick(0.1);
		}
	};

	for(int i = 0; i < 10; i++)
		hits.inc();
	// The 11th hit comes 3.9 s after the tenth and still continues the combo, while a pause of 4.5
	// s ends it.
	update(3.9);
	hits.inc();
	EXPECT_EQ(visibleDigits(hits), "G1G1");

	update(4.5);
	EXPECT_FALSE(hits.visible());

	hits.inc();
	EXPECT_EQ(visibleDigits(hits), "G1");

	// The new combo of 1 doesn't lower the maximum. The total counts both combos, 11 + 1, and the
	// time is 3.9 + 4.5 s.
	EXPECT_EQ(hits.getMaxCombo(), 11);
	EXPECT_EQ(hits.getTotalHits(), 12);
	EXPECT_NEAR(hits.getBattleUsedTime(), 8.4, 0.3);
}
