/*
 * Feeds a small map in the TMX format to the map loader and compares the result with values that
 * can be worked out by hand. The files are written first, because the map refers to a tile picture
 * beside it. The first test follows the map from its properties and objects to the sprites of its
 * layers, and the second one checks that unusable files give a null pointer.
 */
#include "engine/TileMap.h"
#include "engine/EngineTest.h"
#include "engine/Sprite.h"

namespace {
// In the TMX format the highest bits of a tile number are flip flags. 2147483652 is 2^31 + 4, so
// it means tile 4, and 1610612738 is 2^30 + 2^29 + 2, so it means tile 2.
constexpr const char *MAP = R"(<map width="4" height="16" tilewidth="32" tileheight="32">
	<properties><property name="weather">rain</property></properties>
	<tileset firstgid="1" tilewidth="32" tileheight="32" tilecount="4" columns="2"><image source="tiles.png"/></tileset>
	<layer name="Foreground1"><data encoding="csv">
		0, 1,
		2147483652, 99,
		1610612738</data></layer>
	<layer name="Foreground2"><data><tile gid="0"/><tile gid="2"/></data></layer>
	<objectgroup name="monster">
		<object name="7" x="64" y="100" width="10" height="200"><properties>
			<property name="inWave" value="2"/><property name="note" value="12 men"/></properties></object>
		<object name="5" x="3" y="12"><point/></object></objectgroup>
	<objectgroup name="area"/></map>)";
}

TEST_F(EngineTest, AMapIsReadWithItsObjectsAndTiles)
{
	const TestFiles files;
	files.write("map/1.tmx", MAP);
	std::string png(24, 0); // the header of a picture with 64 by 64 pixels
	png.replace(0, 4, "\x89PNG");
	png[19] = png[23] = 64;
	files.write("map/tiles.png", png);
	const auto map = the<TileMaps>().load("map/1.tmx");
	ASSERT_TRUE(map);
	EXPECT_EQ(map, the<TileMaps>().load("map/1.tmx"));
	EXPECT_EQ(map->size(), (Size{128, 512}));
	EXPECT_EQ(map->properties.at("weather"), "rain");
	ASSERT_EQ(map->groups.size(), 2u);
	EXPECT_EQ(map->findGroup("npc"), nullptr);
	const auto &monsters = map->findGroup("monster")->objects;
	ASSERT_EQ(monsters.size(), 2u);
	// TMX measures y downwards from the top, the engine upwards from the bottom: 512 - 100 - 200 =
	// 212. The point below has no height: 512 - 12 = 500.
	EXPECT_EQ(monsters[0].at, (Vec2{64, 212})); // the object's lower left corner
	EXPECT_EQ(monsters[0].numberProperty("inWave"), 2);
	EXPECT_EQ(monsters[0].numberProperty("mountId", -1), -1);
	EXPECT_EQ(monsters[0].property("note"), "12 men");
	EXPECT_EQ(monsters[1].at, (Vec2{3, 500}));

	EXPECT_EQ(map->createLayerNode("ship1"), nullptr);
	const auto layer = map->createLayerNode("Foreground1");
	const auto tiles = layer->children();
	ASSERT_EQ(tiles.size(), 3u); // tile 99 belongs to no tile set
	// Positions are tile centres. The second cell of the top row is at x = 32 + 16 and y = 512 -
	// 16. The number after 99 is the fifth, so with four columns it starts the second row, at {16,
	// 464}.
	const std::pair<Vec2, Rect> places[] = {
		{{48, 496}, {0, 0, 32, 32}}, {{80, 496}, {32, 32, 32, 32}}, {{16, 464}, {32, 0, 32, 32}}};
	for(int i = 0; i < 3; i++) {
		const auto &tile = dynamic_cast<Sprite &>(*tiles[i]);
		EXPECT_EQ(tile.position(), places[i].first) << i;
		EXPECT_EQ(tile.frame()->part, places[i].second) << i;
	}
	EXPECT_EQ(map->createLayerNode("Foreground2")->children().size(), 1u);
}

TEST_F(EngineTest, InvalidMapsAreRejected)
{
	const TestFiles files;
	files.write("broken.tmx", "<map width='3'");
	files.write("huge.tmx", "<map width='100000' height='1' tilewidth='1' tileheight='1'/>");
	for(const char *file : {"absent.tmx", "broken.tmx", "huge.tmx", "../huge.tmx"})
		EXPECT_EQ(the<TileMaps>().load(file), nullptr) << file;
}
