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

	void draw(const Painter &painter, int width, int height); // in pixels of the window
	Pixels read(int width, int height) const;				  // what was drawn last

private:
	struct Program {
		unsigned id = 0;
		int scale = -1;
	};
	struct Texture {
		std::weak_ptr<TexturePage> page;
		unsigned id = 0;
	};
	const Program &program(int pages, bool stencil);
	unsigned textureFor(const std::shared_ptr<TexturePage> &page);
	void dropUnused();

	std::map<std::pair<int, bool>, Program> programs;
	std::map<TexturePage *, Texture> textures;
	unsigned vertices = 0, indices = 0;
};
