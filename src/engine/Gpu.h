#pragma once
#include "engine/Pixels.h"
#include <map>
#include <memory>

class Painter;
struct TexturePage;

// Draws a Painter's frame with the current OpenGL context. It doesn't keep texture pages alive, so the Runtime that
// owns them may be destroyed before or after this object.
class Gpu {
public:
	Gpu();
	~Gpu();
	Gpu(const Gpu &) = delete;
	Gpu &operator=(const Gpu &) = delete;

	void uploadPages(const std::vector<std::shared_ptr<TexturePage>> &pages); // uploads the pages' new content
	void draw(const Painter &painter, int width, int height); // size of the window in pixels
	Pixels readPixels(int width, int height) const; // a screenshot of the last frame
	int maxTextureSize() const;

private:
	struct Program {
		unsigned id = 0;
		int scale = -1;
	};
	struct Texture {
		std::weak_ptr<TexturePage> page;
		unsigned id = 0;
		bool hasMipmaps = false;
	};
	const Program &shaderProgramFor(int pages, bool writesStencil);
	const Texture &textureFor(const std::shared_ptr<TexturePage> &page);
	void deleteUnusedTextures();

	std::map<std::pair<int, bool>, Program> programs;
	std::map<TexturePage *, Texture> textures;
	unsigned vertices = 0, indices = 0;
	bool mipmapsForAnySize = false; // whether mipmaps also work if width and height aren't powers of two
};
