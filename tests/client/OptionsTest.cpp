/*
 * Checks that readOptions() turns command-line words into values, and that it sets an error for
 * --windowed and for --size without a value.
 */
#include "client/Options.h"

TEST(OptionsTest, ReadsOptionsAndReportsInvalidOnes)
{
	const char *good[] = {"client", "--offscreen", "--seconds", "2.5", "--shots", "out", "--size", "800x480"};
	const Options options = readOptions(std::size(good), good);
	EXPECT_TRUE(options.offscreen && options.error.empty());
	EXPECT_EQ(options.seconds, 2.5);
	EXPECT_EQ(options.shots, "out");
	EXPECT_EQ(options.width, 800);
	EXPECT_EQ(options.height, 480);
	for(const char *bad : {"--windowed", "--size"}) {
		const char *words[] = {"client", bad};
		EXPECT_NE(readOptions(2, words).error, "") << bad;
	}
}
