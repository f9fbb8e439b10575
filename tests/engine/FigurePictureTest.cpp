#include "engine/Armature.h"
#include "engine/FileSystem.h"
#include "engine/OffscreenTest.h"
#include "engine/Shapes.h"
#include <filesystem>

namespace {
constexpr int SLICES = 16; // tests that can run in parallel
constexpr int MOMENTS = 5, CELL_WIDTH = 192, CELL_HEIGHT = 160;
constexpr Rgb PAPER{0xF4, 0xDF, 0xB4};

std::vector<std::string> figuresInSlice(int slice)
{
	std::vector<std::string> names;
	int index = 0;
	for(auto &file : listDirectory(SOURCE_ROOT "/res/armature")) {
		if(!file.ends_with(".ExportJson"))
			continue;
		if(index % SLICES == slice)
			names.push_back("armature/" + file.substr(0, file.rfind('.')));
		index++;
	}
	return names;
}

// The rectangle around everything that the figure shows in any of its movements, in its own coordinates.
Rect boundsOfAllMovements(const std::string &name)
{
	Armature figure(name);
	Rect bounds{-20, 0, 40, 60};
	for(auto &movement : figure.movementNames())
		for(int i = 0; i < MOMENTS; i++) {
			figure.play(movement);
			figure.jumpToTime(figure.movementSeconds(movement) * i / MOMENTS);
			bounds = bounds.unite(figure.visibleBounds());
		}
	return bounds;
}
}

class FigurePictureTest : public OffscreenTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Slices, FigurePictureTest, testing::Range(0, SLICES));

// All parts of each figure must exist. The test also saves a picture of each figure to the build folder, with a row of
// frames for each movement.
TEST_P(FigurePictureTest, AllPartsOfEachFigureExist)
{
	std::filesystem::create_directories(BINARY_ROOT "/figures");
	for(auto &name : figuresInSlice(GetParam())) {
		ASSERT_TRUE(the<Armatures>().load(name)) << name;
		const auto data = the<Armatures>().data(name);
		for(auto &bone : data->bones)
			for(auto &display : bone.displays)
				EXPECT_TRUE(display.frame || the<Armatures>().isLoaded(display.armature)) << name << " " << bone.name;

		const Rect bounds = boundsOfAllMovements(name);
		const float scale = std::min({1.0f, (CELL_WIDTH + 40) / bounds.width, CELL_HEIGHT / bounds.height});
		Pixels film(MOMENTS * CELL_WIDTH, std::max<size_t>(1, data->movements.size()) * CELL_HEIGHT);
		for(size_t row = 0; row < data->movements.size(); row++) {
			stage().removeChildren();
			addNode<Fill>({0, 0}, Size{960, 640}, PAPER).setDepth(-1);
			const auto &movement = data->movements[row];
			for(int i = 0; i < MOMENTS; i++) {
				auto &figure = addNode<Armature>({CELL_WIDTH * (i + 0.5f), -bounds.y * scale}, name);
				figure.setScale(scale);
				figure.play(movement.name);
				// The last picture shows the end of the movement. In a loop, that is the same as its beginning.
				const int intervals = movement.loop ? MOMENTS : MOMENTS - 1;
				figure.jumpToTime(movement.length * i / intervals);
			}
			drawStage();
			for(int y = 0; y < CELL_HEIGHT; y++)
				std::copy_n(&drawnPixels.at(0, drawnPixels.height - CELL_HEIGHT + y), film.width,
							&film.at(0, row * CELL_HEIGHT + y));
		}
		EXPECT_TRUE(savePixels(BINARY_ROOT "/figures/" + name.substr(name.find('/') + 1) + ".png", film));
	}
}
