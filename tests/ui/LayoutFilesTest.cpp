#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"
#include <filesystem>

// Every layout names frames, texts, styles and attributes that exist. Handlers are the screens' matter.
TEST(LayoutFilesTest, NothingThatALayoutNamesIsMissing)
{
	const std::filesystem::path root = SOURCE_ROOT "/res";
	int count = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(root / "ui")) {
		if(entry.path().extension() != ".xml" || entry.path().filename() == "styles.xml")
			continue;
		const Runtime run; // a sheet that another layout loads doesn't count
		useGameFiles();
		const std::string path = std::filesystem::relative(entry.path(), root).replace_extension().string();
		const auto layout = Layout::load(path);
		ASSERT_TRUE(layout) << path;
		for(auto &problem : layout->problems())
			if(!problem.starts_with("handler "))
				ADD_FAILURE() << path << " lacks " << problem;
		count++;
	}
	EXPECT_GT(count, 0);
}
