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
		std::map<float, std::string> digits;
		const std::function<void(Node &)> walk = [&](Node &in) {
			for(Node *child : in.children()) {
				const auto *digit = dynamic_cast<Sprite *>(child);
				if(!child->visible())
					continue;
				for(char letter = '0'; digit && letter <= '9'; letter++)
					for(const char *color : {"White", "Gray", "Green"})
						if(digit->frame() ==
						   the<Frames>().find(std::string(color) + "/" + color + "_" + letter + ".png"))
							digits[child->position().x] = std::string(1, color[0]) + letter;
				walk(*child);
			}
		};
		walk(number);
		std::string text;
		for(auto &[x, digit] : digits)
			text += digit;
		return text;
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
	constexpr Vec2 OVER_HIM{200, 100};
	std::vector<std::shared_ptr<BattleNumNew>> numbers;
	for(int blow = 0; blow < 5; blow++) {
		numbers.push_back(BattleNumNew::create(114, true));
		stage().add(numbers.back());
		numbers.back()->setPosition(OVER_HIM);
		numbers.back()->setBattleNumber(100, "White");
		numbers.back()->start();
	}
	tick(0.5);
	std::set<std::string> ways;
	for(auto &number : numbers) {
		ways.insert(number->currentAnimation());
		EXPECT_EQ(number->position(), OVER_HIM);
	}
	EXPECT_EQ(ways.size(), numbers.size());
}

TEST_F(BattleNumTest, CounterShowsAtMostTheLastThreeDigits)
{
	auto &counter = stage().addNew<BattleNumFast>(101, 3, "White");
	for(auto [number, shown] : {std::pair(105, "W1W0W5"), std::pair(7, "W7"), std::pair(1234, "W2W3W4")}) {
		counter.setBattleNumber(number);
		EXPECT_EQ(visibleDigits(counter), shown);
	}
}

TEST_F(BattleNumTest, ComboEndsWhenNoHitFollowsInTime)
{
	auto &hits = stage().addNew<HitsShow>(101, 121);
	const auto pass = [&](double seconds) {
		for(; seconds > 0; seconds -= 0.1) {
			hits.updateView(0.1);
			tick(0.1);
		}
	};
	for(int i = 0; i < 10; i++)
		hits.inc();
	pass(3.9);
	hits.inc();
	EXPECT_EQ(visibleDigits(hits), "G1G1");
	pass(4.5);
	EXPECT_FALSE(hits.visible());
	hits.inc();
	EXPECT_EQ(visibleDigits(hits), "G1");
	EXPECT_EQ(hits.getMaxCombo(), 11);
	EXPECT_EQ(hits.getTotalHits(), 12);
	EXPECT_NEAR(hits.getBattleUsedTime(), 8.4, 0.3);
}
