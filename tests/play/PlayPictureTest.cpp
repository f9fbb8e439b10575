#include "GameTest.h"
#include "MemoryHttp.h"
#include "client/ScriptWords.h"
#include "engine/FileSystem.h"
#include "gameserver/Activities.h"
#include "gameserver/OperatorSite.h"
#include "gameserver/Passers.h"
#include "gameserver/Recharge.h"
#include <filesystem>

namespace {
constexpr const char *FOLDER = SOURCE_ROOT "/tests/play/";
// The second script continues where the first one ends.
constexpr const char *CHAPTER_1 = "first-half-hour", *CHAPTER_2 = "second-chapter";

std::vector<std::string> scripts()
{
	std::vector<std::string> names;
	for(auto &file : std::filesystem::directory_iterator(FOLDER))
		if(file.path().extension() == ".txt" && file.path().stem() != CHAPTER_1)
			names.push_back(file.path().stem());
	std::ranges::sort(names);
	return names;
}

std::string read(const std::string &script)
{
	return (script == CHAPTER_2 ? read(CHAPTER_1) : "") + *readFile(FOLDER + script + ".txt");
}
}

// Plays the scripts of this folder with the options from their first lines. The clock and the connection are those of
// the test, so that a script runs the same way every time.
class PlayPictureTest : public GamePictureTest, public testing::WithParamInterface<std::string> {
protected:
	PlayPictureTest()
		: GamePictureTest({{"tutorial", started("tutorial=false") ? "false" : "true"},
						   {"recharge_enabled", "true"},
						   {"purchaseNotificationURL", "http://operator/pay.php"}},
						  {142, 80})
	{
		the<ActivityCalendar>().allOpen = bool(started("--events all"));
		server().newRoleLevel = std::atoi(started("--level ").value_or("1").c_str());
		site.onPayment = [this](auto &order, int amount, bool card) {
			return creditOrder(server(), order, amount, card);
		};
		http->respond = [this](auto &request) {
			return HttpAnswer{.status = site.answer("/pay.php", request.post).status};
		};
		Runtime::current()->provide<Http>(http);
	}
	// If the command in the script's first line contains this option, the text behind it.
	static std::optional<std::string> started(const std::string &option)
	{
		const std::string text = read(GetParam()), command = text.substr(0, text.find('\n'));
		const size_t at = command.find(option);
		return at == command.npos ? std::nullopt : std::optional(command.substr(at + option.size()));
	}

	OperatorSite site{0};
	const std::shared_ptr<MemoryHttp> http = std::make_shared<MemoryHttp>();
};

TEST_P(PlayPictureTest, ScriptRunsToItsEnd)
{
	Passers passers(server());
	Script script(read(GetParam()), gameScriptCommands());
	for(script.onScreenshot = [](auto &) {}; !script.isFinished(); runFrame()) {
		passers.tick(FRAME);
		script.tick(FRAME);
	}
}

INSTANTIATE_TEST_SUITE_P(Scripts, PlayPictureTest, testing::ValuesIn(scripts()), [](auto &script) {
	std::string name = script.param;
	std::ranges::replace(name, '-', '_');
	return name;
});
