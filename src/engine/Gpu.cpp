/*
 * Turns a painter's batches into OpenGL calls. uploadPages drops the textures of destroyed pages
 * and sends queued pixels to the others; draw then loads the frame's vertices and indices into two
 * buffers and, for each batch, picks a program, binds its pages, sets the stencil test and draws.
 * Programs and textures are made at first use and kept in maps. OpenGL's state carries over from
 * call to call, so the order of steps matters.
 */
#include "engine/Gpu.h"
#include "engine/Painter.h"
#include "engine/Textures.h"
#include <cstddef>
#include <epoxy/gl.h>
#include <stdexcept>

namespace {
enum Attribute { POSITION, PAGE_POSITION, COLOUR, OPTIONS }; // of a vertex

// The option bytes arrive as 0 to 1, so the page number is multiplied by 255 to get it back. A
// last byte of 16 gives 16 / 255 * -16 - 0.5, about -1.5: 16 steps sharpen by roughly one level.
const char *VERTEX = R"(
attribute vec2 vertexPosition;
attribute vec2 vertexPagePosition;
attribute vec4 vertexColour;
attribute vec4 vertexOptions;
uniform vec2 scale;
varying vec2 pagePosition;
varying vec4 tint;
varying vec4 options; // number of the texture page, greyness, whiteness, shift of the mipmap level
void main() {
	gl_Position = vec4(vertexPosition * scale - 1.0, 0.0, 1.0);
	pagePosition = vertexPagePosition;
	tint = vertexColour;
	// Half a mipmap level sharper than usual doesn't flicker yet.
	options = vec4(vertexOptions.x * 255.0, vertexOptions.yz, vertexOptions.w * -16.0 - 0.5);
}
)";

// The page number is compared with halves, so small interpolation errors can't pick a wrong page.
// A whiteness of 1 turns the pixel white, which leaves just the tint. Stencil passes discard
// transparent pixels, which would otherwise change the stencil too.
const char *FRAGMENT = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D page0;
uniform sampler2D page1;
uniform sampler2D page2;
uniform sampler2D page3;
varying vec2 pagePosition;
varying vec4 tint;
varying vec4 options;
void main() {
	vec4 pixel = texture2D(page0, pagePosition, options.w);
#if PAGES > 1
	if(options.x > 0.5) pixel = texture2D(page1, pagePosition, options.w);
#endif
#if PAGES > 2
	if(options.x > 1.5) pixel = texture2D(page2, pagePosition, options.w);
#endif
#if PAGES > 3
	if(options.x > 2.5) pixel = texture2D(page3, pagePosition, options.w);
#endif
	pixel = max(pixel, vec4(options.z)) * tint;
#if STENCIL
	if(pixel.a <= 0.0) discard;
#endif
	float brightness = dot(pixel.rgb, vec3(0.299, 0.587, 0.114));
	gl_FragColor = vec4(mix(pixel.rgb, vec3(brightness), options.y), pixel.a);
}
)";

unsigned compile(unsigned kind, const std::string &text)
{
	const unsigned shader = glCreateShader(kind);
	const char *source = text.c_str();
	glShaderSource(shader, 1, &source, nullptr);
	glCompileShader(shader);

	int succeeded = 0;
	glGetShaderiv(shader, GL_COMPILE_STATUS, &succeeded);
	if(!succeeded) {
		char log[1024] = "";
		glGetShaderInfoLog(shader, sizeof log, nullptr, log);
		throw std::runtime_error(std::string("can't compile a shader: ") + log);
	}
	return shader;
}

unsigned link(int pages, bool writesStencil)
{
	// The last definition has no line break; the one at the start of FRAGMENT ends it.
	const std::string definitions =
		"#define PAGES " + std::to_string(pages) + "\n#define STENCIL " + (writesStencil ? "1" : "0");
	const unsigned program = glCreateProgram();
	const unsigned shaders[] = {compile(GL_VERTEX_SHADER, VERTEX), compile(GL_FRAGMENT_SHADER, definitions + FRAGMENT)};
	for(unsigned shader : shaders) {
		glAttachShader(program, shader);
		glDeleteShader(shader); // takes effect when the program is deleted
	}

	// Locations take effect at the next link, so bind them before it. They are the same in each
	// program, so the vertex setup doesn't depend on the program.
	glBindAttribLocation(program, POSITION, "vertexPosition");
	glBindAttribLocation(program, PAGE_POSITION, "vertexPagePosition");
	glBindAttribLocation(program, COLOUR, "vertexColour");
	glBindAttribLocation(program, OPTIONS, "vertexOptions");

	glLinkProgram(program);
	int succeeded = 0;
	glGetProgramiv(program, GL_LINK_STATUS, &succeeded);
	if(!succeeded)
		throw std::runtime_error("can't link the shaders");
	return program;
}

// Masks nest by counting: raise turns the level into level + 1, show draws where the value equals
// its level, and lower turns level + 1 back into the level. Overlapping triangles of one mask
// count once, because a raised pixel no longer passes the test. Restore with level 1 turns a 3
// into 1 and leaves 0 and 1 alone.
void setStencil(const Painter::Batch &batch)
{
	using Pass = Painter::Pass;
	const bool writes = batch.pass != Pass::show;
	glColorMask(!writes, !writes, !writes, !writes);
	switch(batch.pass) {
	case Pass::show: glStencilFunc(GL_EQUAL, batch.level, 255); return glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
	case Pass::raise: glStencilFunc(GL_EQUAL, batch.level, 255); return glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
	case Pass::lower: glStencilFunc(GL_EQUAL, batch.level + 1, 255); return glStencilOp(GL_KEEP, GL_KEEP, GL_DECR);
	case Pass::restore:
		glStencilFunc(GL_LESS, batch.level, 255); // where the stencil's value is above the level
		return glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
	}
}

// The vertex buffer must be bound, as the pointers are byte offsets into it. They begin at the
// batch's first vertex because indices have just 16 bits: with firstVertex 70000, index 5 reads
// vertex 70005.
void setVertexAttributes(size_t firstVertex)
{
	using Vertex = Painter::Vertex;
	const auto setFloats = [&](Attribute attribute, size_t offset) {
		const auto *start = reinterpret_cast<void *>(firstVertex * sizeof(Vertex) + offset);
		glVertexAttribPointer(attribute, 2, GL_FLOAT, false, sizeof(Vertex), start);
	};
	const auto setBytes = [&](Attribute attribute, size_t offset) {
		const auto *start = reinterpret_cast<void *>(firstVertex * sizeof(Vertex) + offset);
		glVertexAttribPointer(attribute, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), start);
	};
	setFloats(POSITION, offsetof(Vertex, at));
	setFloats(PAGE_POSITION, offsetof(Vertex, onPage));
	setBytes(COLOUR, offsetof(Vertex, rgba));
	setBytes(OPTIONS, offsetof(Vertex, slot)); // and the three members behind it
}
}

Gpu::Gpu()
{
	glGenBuffers(1, &vertices);
	glGenBuffers(1, &indices);
	glDisable(GL_DEPTH_TEST);
	glEnable(GL_STENCIL_TEST);
	glEnable(GL_BLEND);
	// Expects colours that are already multiplied by their alpha.
	glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
	glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
	mipmapsForAnySize = epoxy_gl_version() >= 30 || epoxy_has_gl_extension("GL_OES_texture_npot");
}

Gpu::~Gpu()
{
	for(auto &[page, texture] : textures)
		glDeleteTextures(1, &texture.id);
	for(auto &[kind, program] : programs)
		glDeleteProgram(program.id);
	glDeleteBuffers(1, &vertices);
	glDeleteBuffers(1, &indices);
}

const Gpu::Program &Gpu::shaderProgramFor(int pages, bool writesStencil)
{
	// A new entry has the id 0. If linking throws, it stays 0 and the next call tries again.
	Program &program = programs[{pages, writesStencil}];
	if(program.id)
		return program;

	program.id = link(pages, writesStencil);
	program.scale = glGetUniformLocation(program.id, "scale");
	// glUniform1i changes the program in use, so select it first. Sampler i keeps reading texture
	// unit i, which matches the slots in draw.
	glUseProgram(program.id);
	for(int i = 0; i < pages; i++)
		glUniform1i(glGetUniformLocation(program.id, ("page" + std::to_string(i)).c_str()), i);
	return program;
}

// Also binds the texture to the active unit, whether it is new or not; both callers rely on this.
const Gpu::Texture &Gpu::textureFor(const std::shared_ptr<TexturePage> &page)
{
	Texture &texture = textures[page.get()];
	if(texture.id) {
		glBindTexture(GL_TEXTURE_2D, texture.id);
		return texture;
	}

	texture.page = page;
	texture.hasMipmaps = page->shared || mipmapsForAnySize;
	glGenTextures(1, &texture.id);
	glBindTexture(GL_TEXTURE_2D, texture.id);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
	for(unsigned direction : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
		glTexParameteri(GL_TEXTURE_2D, direction, GL_CLAMP_TO_EDGE);

	// OpenGL needs all mipmap levels, down to a single pixel. Levels that have no pictures are transparent.
	const int longerSide = std::max(page->width, page->height);
	// Stays empty below LEVELS, where null just reserves memory and the content is undefined until
	// an upload. From LEVELS on, one zeroed buffer is enough, since further levels are no larger.
	// A side of 2048 gives levels 0 to 11.
	std::vector<uint32_t> transparentPixels;
	for(int level = 0; longerSide >> level > 0; level++) {
		const int width = std::max(1, page->width >> level), height = std::max(1, page->height >> level);
		if(level == TexturePage::LEVELS)
			transparentPixels.resize(size_t(width) * height);
		glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
					 transparentPixels.empty() ? nullptr : transparentPixels.data());
		if(!texture.hasMipmaps)
			break;
	}
	return texture;
}

void Gpu::uploadPages(const std::vector<std::shared_ptr<TexturePage>> &pages)
{
	// Comes first because textures are found by the page's address: a new page may get the address
	// of a destroyed one and would inherit its texture.
	deleteUnusedTextures();
	for(auto &page : pages) {
		if(page->uploads.empty())
			continue;
		const bool hasMipmaps = textureFor(page).hasMipmaps;
		// Levels above 0 have no storage in a texture without mipmaps, so their uploads are
		// dropped. With top 10 and width 512, the source starts 5120 pixels in.
		for(auto &[x, y, pixels, top, rows, level] : page->uploads)
			if(level == 0 || hasMipmaps)
				glTexSubImage2D(GL_TEXTURE_2D, level, x, y, pixels->width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
								&pixels->rgba[size_t(top) * pixels->width]);
		page->uploads.clear();
	}
}

void Gpu::deleteUnusedTextures()
{
	std::erase_if(textures, [](auto &entry) {
		const Texture &texture = entry.second;
		const bool isUnused = texture.page.expired();
		if(isUnused)
			glDeleteTextures(1, &texture.id);
		return isUnused;
	});
}

void Gpu::draw(const Painter &painter, int width, int height)
{
	glViewport(0, 0, width, height);
	// glClear obeys the colour mask, which a stencil pass at the end of the last frame may have
	// left off.
	glColorMask(true, true, true, true);
	glClearColor(INK.r / 255.f, INK.g / 255.f, INK.b / 255.f, 1);
	glClearStencil(0);
	glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
	if(painter.batches().empty())
		return;

	const auto &points = painter.vertices();
	const auto &order = painter.indices();
	glBindBuffer(GL_ARRAY_BUFFER, vertices);
	glBufferData(GL_ARRAY_BUFFER, points.size() * sizeof points[0], points.data(), GL_STREAM_DRAW);
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
	glBufferData(GL_ELEMENT_ARRAY_BUFFER, order.size() * sizeof order[0], order.data(), GL_STREAM_DRAW);
	for(unsigned attribute : {POSITION, PAGE_POSITION, COLOUR, OPTIONS})
		glEnableVertexAttribArray(attribute);

	for(const auto &batch : painter.batches()) {
		const bool writesStencil = batch.pass != Painter::Pass::show;
		// The shader reads page0 in any case, so a batch without pages uses the program for one
		// page.
		const Program &program = shaderProgramFor(std::max(1, batch.pageCount), writesStencil);
		glUseProgram(program.id);
		glUniform2f(program.scale, 2 / painter.visibleSize().width, 2 / painter.visibleSize().height);
		for(int slot = 0; slot < batch.pageCount; slot++) {
			glActiveTexture(GL_TEXTURE0 + slot);
			textureFor(batch.pages[slot]);
		}

		setStencil(batch);
		setVertexAttributes(batch.firstVertex);
		glDrawElements(GL_TRIANGLES, int(batch.indexCount), GL_UNSIGNED_SHORT,
					   reinterpret_cast<void *>(batch.firstIndex * sizeof order[0]));
	}
}

int Gpu::maxTextureSize() const
{
	int side = 0;
	glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
	return side;
}

Pixels Gpu::readPixels(int width, int height) const
{
	Pixels pixels(width, height);
	glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
	for(uint32_t &pixel : pixels.rgba)
		pixel |= 0xFF000000;
	// With height 5, rows 0 and 4 and rows 1 and 3 change places; row 2 stays.
	for(int y = 0; y < height / 2; y++) // OpenGL returns the lowest row first
		std::swap_ranges(&pixels.at(0, y), &pixels.at(0, y) + width, &pixels.at(0, height - 1 - y));
	return pixels;
}
