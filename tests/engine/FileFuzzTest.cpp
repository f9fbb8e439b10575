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

// Loads randomly damaged files of each type. They may be shown or rejected, but nothing must crash.
namespace {
struct FileFuzz : EngineTest {
	FileFuzz()
	{
		const std::string root = SOURCE_ROOT "/res/";
		the<Files>().setSearchPaths({files.path(""), root, root + "ui/", root + "armature/"});
		the<Errors>().onError = [](const std::string &) {};
	}
	size_t randomUpTo(size_t maximum) { return std::uniform_int_distribution<size_t>(0, maximum)(random); }

	std::string damage(std::string text)
	{
		const size_t changes = 1 + randomUpTo(4);
		for(size_t i = 0; i < changes && !text.empty(); i++) {
			const size_t position = randomUpTo(text.size() - 1);
			const size_t size = std::min(randomUpTo(20), text.size() - position);
			switch(randomUpTo(4)) {
			case 0: text[position] = randomUpTo(255); break;
			case 1: text.erase(position, size); break;
			case 2: text.insert(position, text.substr(randomUpTo(text.size() - 1), size)); break;
			default: // mostly change numbers
				const size_t digit = text.find_first_of("0123456789", position);
				if(digit != text.npos)
					text.replace(digit, 1, NUMBERS[randomUpTo(std::size(NUMBERS) - 1)]);
			}
		}
		return text;
	}

	template <class Show> void showDamagedFiles(const std::string &sample, const std::string &name, Show show)
	{
		const std::string text = readFile(SOURCE_ROOT "/res/" + sample).value_or(sample);
		for(int round = 0; round < ROUNDS; round++) {
			const bool isFirstRound = round == 0; // with the undamaged file
			files.write(name, isFirstRound ? text : damage(text));
			const std::shared_ptr<Node> node = show();
			EXPECT_TRUE(node || !isFirstRound) << sample;
			if(node) {
				stage().add(node);
				Painter painter;
				painter.beginFrame({960, 640});
				the<Theatre>().draw(painter);
				tick(0.1, 2);
				node->remove();
			}
			tick();
		}
	}

	static constexpr int ROUNDS = 30;
	static constexpr const char *NUMBERS[] = {"0",			"-1", "99999", "1e30", "-1e-30",
											  "4294967296", ".5", "NaN",   "[",	   "{}"};
	const TestFiles files;
	std::minstd_rand random;
};
}

TEST_F(FileFuzz, DamagedFiguresDoNotCrash)
{
	showDamagedFiles("armature/1.ExportJson", "x.ExportJson", [&]() -> std::shared_ptr<Node> {
		the<Armatures>().unloadAll();
		if(!the<Armatures>().load("x"))
			return nullptr;
		const auto figure = std::make_shared<Armature>("x");
		figure->play(randomUpTo(5));
		figure->pictureCorners();
		return figure;
	});
}

TEST_F(FileFuzz, DamagedLayoutsDoNotCrash)
{
	showDamagedFiles("ui/buy_ps.xml", "x.xml", [] { return Layout::load("x")->root(); });
}

TEST_F(FileFuzz, DamagedMapsDoNotCrash)
{
	showDamagedFiles(R"(<map width="4" height="4" tilewidth="32" tileheight="32">
		<tileset firstgid="1" tilewidth="32" tileheight="32" tilecount="8" columns="2"><image source="hs.png"/></tileset>
		<layer name="a"><data encoding="csv">1,2,3,4,1610612738,6,7,8</data></layer>
		<objectgroup name="b"><object x="5" y="6" width="7" height="8"><properties><property name="c" value="9"/>
		</properties></object></objectgroup></map>)",
					 "x.tmx", []() -> std::shared_ptr<Node> {
						 const auto map = TileMaps().load("x.tmx");
						 return map ? map->createLayerNode("a") : nullptr;
					 });
}

TEST_F(FileFuzz, DamagedParticlesDoNotCrash)
{
	showDamagedFiles("<plist><dict><key>rate</key><string>20</string><key>life</key><string>1</string><key>size</key>"
					 "<string>9</string><key>opacity</key><string>9</string><key>endOpacity</key><string>9</string>"
					 "<key>picture</key><string>hs.png</string></dict></plist>",
					 "x.plist", [] { return Particles::load("x.plist"); });
}

TEST_F(FileFuzz, DamagedSheetsDoNotCrash)
{
	showDamagedFiles("ui/jiazai.plist", "x.plist", []() -> std::shared_ptr<Node> {
		the<Frames>().removeSheet("x");
		if(!the<Frames>().addSheet("x") || the<Frames>().frameNames("x").empty())
			return nullptr;
		const auto panels = std::make_shared<Node>();
		for(auto &name : the<Frames>().frameNames("x"))
			panels->addNew<Panel>(name, Size{50, 50});
		return panels;
	});
}
