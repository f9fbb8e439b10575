/*
 * Feeds damaged figures, layouts, maps, particles and sprite sheets to their loaders and draws
 * whatever they accept. Each test gives showDamagedFiles a file name, a sample that works and a
 * function that loads this file into a node. The file is rewritten for each round, so a loader
 * function must first drop what it has kept from the round before, or it would not read the new
 * damage.
 */
#include "engine/Armature.h"
#include "engine/EngineTest.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Layout.h"
#include "engine/Painter.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "engine/TileMap.h"
#include <random>

// Loads randomly damaged files of each type. They may be shown or rejected, but nothing must crash. After
// a crash, the damaged file is still in the temporary folder.
namespace {
class FileFuzzTest : public EngineTest {
protected:
	using Load = std::function<std::shared_ptr<Node>()>; // returns null for a file that it rejects

	FileFuzzTest()
	{
		const std::string root = SOURCE_ROOT "/res/";
		// The temporary folder comes first, so the damaged file is the one that is found. The
		// resource folders follow for the files that the samples refer to.
		the<Files>().setSearchPaths({files.path(""), root, root + "ui/", root + "armature/"});
		// Rejecting a file is an allowed result here, so error reports are dropped.
		the<Errors>().onError = [](const std::string &) {};
	}

	// A missing sample throws here and fails the test, instead of leaving it with nothing to
	// damage.
	static std::string readSample(const std::string &path) { return readFile(SOURCE_ROOT "/res/" + path).value(); }

	// Writes the sample as it is, and then damaged in many ways, and shows what `load` makes of it. The random numbers
	// are the same in each run.
	void showDamagedFiles(const std::string &name, const std::string &sample, const Load &load)
	{
		constexpr int ROUNDS = 30;
		files.write(name, sample);
		const auto undamaged = load();
		// Without this check, a loader that rejects everything would pass the test.
		ASSERT_TRUE(undamaged);
		show(undamaged);

		for(int round = 0; round < ROUNDS; round++) {
			// Each round starts from the intact sample, so damage does not pile up until every
			// file is rejected.
			files.write(name, damage(sample));
			if(const auto node = load())
				show(node);
			tick();
		}
	}
	// Both 0 and the maximum can come out.
	size_t randomUpTo(size_t maximum) { return std::uniform_int_distribution<size_t>(0, maximum)(random); }

private:
	// Draws the node once and lets two ticks pass, so that code for drawing and for movement both
	// meet the damaged data.
	void show(const std::shared_ptr<Node> &node)
	{
		stage().add(node);
		Painter painter;
		painter.beginFrame({960, 640});
		the<Theatre>().draw(painter);
		tick(0.1, 2);
		node->remove();
	}

	std::string damage(std::string text)
	{
		// Makes 1 to 5 changes. An erasure can empty a short text, and the loop then ends, because
		// damageOnce needs at least one character: size() - 1 would wrap around.
		const size_t changes = 1 + randomUpTo(4);
		for(size_t i = 0; i < changes && !text.empty(); i++)
			damageOnce(text);
		return text;
	}

	void damageOnce(std::string &text)
	{
		const size_t position = randomUpTo(text.size() - 1);
		// Cut off at the end of the text: at position 95 of 100, at most 5 characters.
		const size_t size = std::min(randomUpTo(20), text.size() - position);
		// The numbers 0 to 4 are equally likely, so the default case gets two of five changes.
		switch(randomUpTo(4)) {
		case 0: text[position] = randomUpTo(255); break;
		case 1: text.erase(position, size); break;
		case 2: text.insert(position, text.substr(randomUpTo(text.size() - 1), size)); break;
		default: replaceNextDigit(text, position); // the most frequent damage
		}
	}

	void replaceNextDigit(std::string &text, size_t position)
	{
		constexpr const char *REPLACEMENTS[] = {"0",		  "-1", "99999", "1e30", "-1e-30",
												"4294967296", ".5", "NaN",	 "[",	 "{}"};
		// Replaces a single digit and keeps its neighbours: "12" can become "999992". If no digit
		// follows the position, the text stays as it is.
		const size_t digit = text.find_first_of("0123456789", position);
		if(digit != text.npos)
			text.replace(digit, 1, REPLACEMENTS[randomUpTo(std::size(REPLACEMENTS) - 1)]);
	}

	const TestFiles files;
	// Starts with the default seed in each test, so a test damages its files in the same way
	// whether it runs alone or with others.
	std::minstd_rand random;
};
}

TEST_F(FileFuzzTest, DamagedFiguresDoNotCrash)
{
	showDamagedFiles("x.ExportJson", readSample("armature/1.ExportJson"), [this]() -> std::shared_ptr<Node> {
		the<Armatures>().unloadAll();
		if(!the<Armatures>().load("x"))
			return nullptr;
		const auto figure = std::make_shared<Armature>("x");
		// The number may be higher than the damaged file has movements, which play must endure.
		figure->play(randomUpTo(5));
		figure->pictureCorners();
		return figure;
	});
}

TEST_F(FileFuzzTest, DamagedLayoutsDoNotCrash)
{
	// The layout itself must exist even for a damaged file; a rejection shows as an empty root.
	showDamagedFiles("x.xml", readSample("ui/buy_ps.xml"), [] { return Layout::load("x")->root(); });
}

TEST_F(FileFuzzTest, DamagedMapsDoNotCrash)
{
	// The layer lists 8 numbers for 16 cells, and the loader must accept that, since this is the
	// undamaged sample.
	constexpr const char *MAP = R"(<map width="4" height="4" tilewidth="32" tileheight="32">
		<tileset firstgid="1" tilewidth="32" tileheight="32" tilecount="8" columns="2">
			<image source="hs.png"/>
		</tileset>
		<layer name="a"><data encoding="csv">1,2,3,4,1610612738,6,7,8</data></layer>
		<objectgroup name="b">
			<object x="5" y="6" width="7" height="8">
				<properties><property name="c" value="9"/></properties>
			</object>
		</objectgroup>
	</map>)";
	showDamagedFiles("x.tmx", MAP, []() -> std::shared_ptr<Node> {
		// A new TileMaps for each call keeps no map from the round before.
		const auto map = TileMaps().load("x.tmx");
		return map ? map->createLayerNode("a") : nullptr;
	});
}

TEST_F(FileFuzzTest, DamagedParticlesDoNotCrash)
{
	constexpr const char *PARTICLES = R"(<plist><dict>
		<key>rate</key><string>20</string>
		<key>life</key><string>1</string>
		<key>size</key><string>9</string>
		<key>opacity</key><string>9</string>
		<key>endOpacity</key><string>9</string>
		<key>picture</key><string>hs.png</string>
	</dict></plist>)";
	showDamagedFiles("x.plist", PARTICLES, [] { return Particles::load("x.plist"); });
}

TEST_F(FileFuzzTest, DamagedSheetsDoNotCrash)
{
	showDamagedFiles("x.plist", readSample("ui/jiazai.plist"), []() -> std::shared_ptr<Node> {
		the<Frames>().removeSheet("x");
		// A sheet without frames counts as rejected, as there would be nothing to draw.
		if(!the<Frames>().addSheet("x") || the<Frames>().frameNames("x").empty())
			return nullptr;
		const auto panels = std::make_shared<Node>();
		for(auto &name : the<Frames>().frameNames("x"))
			panels->addNew<Panel>(name, Size{50, 50});
		return panels;
	});
}
