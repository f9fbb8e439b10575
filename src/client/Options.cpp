#include "client/Options.h"
#include <cstdio>
#include <cstdlib>

const char *const OPTIONS_HELP = R"(--offscreen      draw without a window
--seconds N      end after N seconds
--shots FOLDER   save a picture every second
--size WxH       size of the window in pixels
)";

Options readOptions(int argc, const char *const *argv)
{
	Options options;
	const auto wrong = [&](const std::string &what) { options.error = what + "\n" + OPTIONS_HELP; };
	for(int i = 1; i < argc; i++) {
		const std::string name = argv[i];
		if(name == "--help") {
			options.help = true;
			continue;
		}
		if(name == "--offscreen") {
			options.offscreen = true;
			continue;
		}
		const char *value = i + 1 < argc ? argv[++i] : "";
		if(name == "--seconds")
			options.seconds = std::atof(value);
		else if(name == "--shots")
			options.shots = value;
		else if(name != "--size")
			return wrong("unknown option " + name), options;
		else if(std::sscanf(value, "%dx%d", &options.width, &options.height) != 2 || options.width < 1 ||
				options.height < 1)
			return wrong("a size reads 1136x640"), options;
	}
	return options;
}
