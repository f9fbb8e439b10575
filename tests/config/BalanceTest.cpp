#include "GameTest.h"
#include "config/tables/SanityCfg.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/Screens.h"
#include <filesystem>

// Heroes of each career fight the barriers of the campaign automatically, in the same mode as the sanity runs.
class BalanceTest : public GameTest {
protected:
	static constexpr int FIRST_BARRIER = 41000201, NINTH_BARRIER = 41000209;

	struct Outcome {
		int career = 0;
		int life = 0; // the hero's remaining life, 0 after a defeat
		int seconds = 0;
	};

	BalanceTest() : GameTest(nullptr, {{"simulator_mode", "sanity"}, {"simulator_parameter", "1"}}) {}

	// Heroes with the strength that players have when they reach one barrier fight another one. Returns the outcome for
	// each career.
	std::vector<Outcome> fight(int barrier, int barrierOfHeroes)
	{
		constexpr size_t CAREERS = 3;
		constexpr double MAX_SECONDS = 1000;
		replaceCases(barrier, barrierOfHeroes);
		skipFirstCase();
		EXPECT_TRUE(wait([] { return readOutcomes().size() == CAREERS; }, MAX_SECONDS));
		return readOutcomes();
	}

private:
	static constexpr int FIRST_CASE = 1; // has already begun when a test replaces the cases

	// Replaces all cases but the first.
	void replaceCases(int barrier, int barrierOfHeroes)
	{
		const auto barrierLine = [](int id) { return "barrier_id=" + std::to_string(id); };
		int caseNumber = FIRST_CASE;
		std::string cases = "[1]\n";
		for(const std::string &section :
			split_2(readFile(SOURCE_ROOT "/res/ini/base_sanity_case.ini").value(), "\n\n")) {
			auto lines = split(section, "\n");
			const auto barrierOfCase = std::ranges::find(lines, barrierLine(barrierOfHeroes));
			if(barrierOfCase == lines.end())
				continue;

			caseNumber++;
			lines.front() = "[" + std::to_string(caseNumber) + "]";
			*barrierOfCase = barrierLine(barrier);
			for(const std::string &line : lines)
				cases += line + "\n";
		}
		files.write("ini/base_sanity_case.ini", cases);
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		the<SanityCfg>().load();
	}

	void skipFirstCase()
	{
		ASSERT_TRUE(wait(
			[] { return the<Game>().getSceneID() == FIRST_BARRIER && the<SceneEntry>().isEnterSceneCompleted(); }));
		the<Screens>().show("DungeonFailUI");
	}

	// The outcomes of all finished cases but the first.
	static std::vector<Outcome> readOutcomes()
	{
		std::vector<Outcome> outcomes;
		for(auto &entry : std::filesystem::directory_iterator(the<Files>().writablePath())) {
			if(!entry.path().filename().string().starts_with("sanity_result_"))
				continue;
			for(const std::string &line : split(readFile(entry.path()).value(), "\n")) {
				const auto columns = split(line, ","); // ID, RemainHp, Evaluation, UsedTime
				if(columns[0] == "ID" || columns[0] == std::to_string(FIRST_CASE))
					continue;
				const int career = the<SanityCfg>().get(std::stoi(columns[0]))->hero.career;
				outcomes.push_back({career, std::stoi(columns[1]), std::stoi(columns[3])});
			}
		}
		return outcomes;
	}
};

TEST_F(BalanceTest, NewHeroWinsTheFirstBarrierWithSomeLossOfLife)
{
	constexpr int FULL_LIFE = 1390, SOME_LOSS = 70;
	int lowestLife = FULL_LIFE;
	for(const Outcome &outcome : fight(FIRST_BARRIER, FIRST_BARRIER)) {
		SCOPED_TRACE("career " + std::to_string(outcome.career));
		EXPECT_GT(outcome.life, FULL_LIFE / 2);
		EXPECT_GT(outcome.seconds, 40);
		EXPECT_LT(outcome.seconds, 90);
		lowestLife = std::min(lowestLife, outcome.life);
	}
	EXPECT_LT(lowestLife, FULL_LIFE - SOME_LOSS) << "the barrier is too easy";
}

TEST_F(BalanceTest, NewHeroIsTooWeakForTheNinthBarrier)
{
	for(const Outcome &outcome : fight(NINTH_BARRIER, FIRST_BARRIER))
		EXPECT_EQ(outcome.life, 0) << "career " << outcome.career;
}

TEST_F(BalanceTest, HeroWhoReachesTheNinthBarrierWinsIt)
{
	for(const Outcome &outcome : fight(NINTH_BARRIER, NINTH_BARRIER))
		EXPECT_GT(outcome.life, 0) << "career " << outcome.career;
}
