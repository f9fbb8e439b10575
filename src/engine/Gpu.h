#pragma once
#include "engine/Pixels.h"
#include <map>
#include <memory>

class Painter;
struct TexturePage;

// Draws what a Painter collected with the OpenGL context that is current. It knows the pages only as long as somebody
// else holds them, so a run may end, or this, in any order.
class Gpu {
public:
	Gpu();
	~Gpu();
	Gpu(const Gpu &) = delete;
	Gpu &operator=(const Gpu &) = delete;

	void take(const std::vector<std::shared_ptr<TexturePage>> &pages); // what waits on them
	void draw(const Painter &painter, int width, int height); // in pixels of the window
	Pixels read(int width, int height) const; // what was drawn last
	int longestTexture() const;

private:
	struct Program {
		unsigned id = 0;
		int scale = -1;
	};
	struct Texture {
		std::weak_ptr<TexturePage> page;
		unsigned id = 0;
		bool reduces = false; // has levels of smaller pictures
	};
	const Program &program(int pages, bool stencil);
	const Texture &textureFor(const std::shared_ptr<TexturePage> &page);
	void dropUnused();

	std::map<std::pair<int, bool>, Program> programs;
	std::map<TexturePage *, Texture> textures;
	unsigned vertices = 0, indices = 0;
	bool anySizeReduces = false; // not only squares of a power of two
};
