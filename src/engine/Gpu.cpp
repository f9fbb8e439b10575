#include "engine/Gpu.h"
#include "engine/Painter.h"
#include "engine/Textures.h"
#include <cstddef>
#include <epoxy/gl.h>
#include <stdexcept>

namespace {
enum Attribute { AT, ON, COLOUR, KIND };

const char *VERTEX = R"(
attribute vec2 at;
attribute vec2 on;
attribute vec4 colour;
attribute vec4 kind;
uniform vec2 scale;
varying vec2 spot;
varying vec4 dye;
varying vec4 how;
void main() {
	gl_Position = vec4(at * scale - 1.0, 0.0, 1.0);
	spot = on;
	dye = colour;
	// The last value shifts the choice of mipmaps. Half a level sharper than usual doesn't flicker yet.
	how = vec4(kind.x * 255.0, kind.y, kind.z, kind.w * -16.0 - 0.5);
}
)";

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
varying vec2 spot;
varying vec4 dye;
varying vec4 how;
void main() {
	vec4 seen = texture2D(page0, spot, how.w);
#if PAGES > 1
	if(how.x > 0.5) seen = texture2D(page1, spot, how.w);
#endif
#if PAGES > 2
	if(how.x > 1.5) seen = texture2D(page2, spot, how.w);
#endif
#if PAGES > 3
	if(how.x > 2.5) seen = texture2D(page3, spot, how.w);
#endif
	seen = max(seen, vec4(how.z)) * dye;
#if STENCIL
	if(seen.a <= 0.0) discard;
#endif
	float light = dot(seen.rgb, vec3(0.299, 0.587, 0.114));
	gl_FragColor = vec4(mix(seen.rgb, vec3(light), how.y), seen.a);
}
)";

unsigned compile(unsigned kind, const std::string &text)
{
	const unsigned shader = glCreateShader(kind);
	const char *source = text.c_str();
	glShaderSource(shader, 1, &source, nullptr);
	glCompileShader(shader);
	int good = 0;
	glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
	if(good)
		return shader;
	char log[1024] = "";
	glGetShaderInfoLog(shader, sizeof log, nullptr, log);
	throw std::runtime_error(std::string("can't compile a shader: ") + log);
}

unsigned link(int pages, bool stencil)
{
	const unsigned made = glCreateProgram();
	const std::string head = "#define PAGES " + std::to_string(pages) + "\n#define STENCIL " + (stencil ? "1" : "0");
	const unsigned parts[] = {compile(GL_VERTEX_SHADER, VERTEX), compile(GL_FRAGMENT_SHADER, head + FRAGMENT)};
	for(unsigned part : parts) {
		glAttachShader(made, part);
		glDeleteShader(part); // takes effect when the program is deleted
	}
	const char *names[] = {"at", "on", "colour", "kind"};
	for(unsigned i = 0; i < std::size(names); i++)
		glBindAttribLocation(made, i, names[i]);
	glLinkProgram(made);
	int good = 0;
	glGetProgramiv(made, GL_LINK_STATUS, &good);
	if(!good)
		throw std::runtime_error("can't link the shaders");
	return made;
}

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

void setVertexAttributes(size_t firstVertex)
{
	using Vertex = Painter::Vertex;
	const auto from = [&](size_t offset) { return reinterpret_cast<void *>(firstVertex * sizeof(Vertex) + offset); };
	glVertexAttribPointer(AT, 2, GL_FLOAT, false, sizeof(Vertex), from(offsetof(Vertex, at)));
	glVertexAttribPointer(ON, 2, GL_FLOAT, false, sizeof(Vertex), from(offsetof(Vertex, on)));
	glVertexAttribPointer(COLOUR, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), from(offsetof(Vertex, rgba)));
	glVertexAttribPointer(KIND, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), from(offsetof(Vertex, slot)));
}
}

Gpu::Gpu()
{
	glGenBuffers(1, &vertices);
	glGenBuffers(1, &indices);
	glDisable(GL_DEPTH_TEST);
	glEnable(GL_STENCIL_TEST);
	glEnable(GL_BLEND);
	glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
	glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
	mipmapsForAnySize = epoxy_gl_version() >= 30 || epoxy_has_gl_extension("GL_OES_texture_npot");
}

Gpu::~Gpu()
{
	for(auto &[page, texture] : textures)
		glDeleteTextures(1, &texture.id);
	for(auto &[kind, made] : programs)
		glDeleteProgram(made.id);
	glDeleteBuffers(1, &vertices);
	glDeleteBuffers(1, &indices);
}

const Gpu::Program &Gpu::shaderProgramFor(int pages, bool writesStencil)
{
	Program &known = programs[{pages, writesStencil}];
	if(known.id)
		return known;
	known.id = link(pages, writesStencil);
	known.scale = glGetUniformLocation(known.id, "scale");
	glUseProgram(known.id);
	for(int i = 0; i < pages; i++)
		glUniform1i(glGetUniformLocation(known.id, ("page" + std::to_string(i)).c_str()), i);
	return known;
}

const Gpu::Texture &Gpu::textureFor(const std::shared_ptr<TexturePage> &page)
{
	Texture &known = textures[page.get()];
	if(known.id) {
		glBindTexture(GL_TEXTURE_2D, known.id);
		return known;
	}
	known.page = page;
	known.hasMipmaps = page->shared || mipmapsForAnySize;
	glGenTextures(1, &known.id);
	glBindTexture(GL_TEXTURE_2D, known.id);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, known.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
	for(unsigned way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
		glTexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
	// OpenGL needs all mipmap levels, down to a single pixel. Levels that have no pictures are transparent.
	std::vector<uint32_t> clear;
	for(int level = 0, largest = std::max(page->width, page->height); largest >> level; level++) {
		const int width = std::max(1, page->width >> level), height = std::max(1, page->height >> level);
		if(level == TexturePage::LEVELS)
			clear.resize(size_t(width) * height);
		glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
					 clear.empty() ? nullptr : clear.data());
		if(!known.hasMipmaps)
			break;
	}
	return known;
}

void Gpu::uploadPages(const std::vector<std::shared_ptr<TexturePage>> &pages)
{
	deleteUnusedTextures();
	for(auto &page : pages) {
		if(page->uploads.empty())
			continue;
		const bool reduces = textureFor(page).hasMipmaps;
		for(auto &[x, y, pixels, top, rows, level] : page->uploads)
			if(level == 0 || reduces)
				glTexSubImage2D(GL_TEXTURE_2D, level, x, y, pixels->width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
								&pixels->rgba[size_t(top) * pixels->width]);
		page->uploads.clear();
	}
}

void Gpu::deleteUnusedTextures()
{
	std::erase_if(textures, [](auto &entry) {
		const bool gone = entry.second.page.expired();
		if(gone)
			glDeleteTextures(1, &entry.second.id);
		return gone;
	});
}

void Gpu::draw(const Painter &painter, int width, int height)
{
	glViewport(0, 0, width, height);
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
	for(unsigned attribute : {AT, ON, COLOUR, KIND})
		glEnableVertexAttribArray(attribute);

	for(const auto &batch : painter.batches()) {
		const Program &used = shaderProgramFor(std::max(1, batch.pageCount), batch.pass != Painter::Pass::show);
		glUseProgram(used.id);
		glUniform2f(used.scale, 2 / painter.visibleSize().width, 2 / painter.visibleSize().height);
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
	for(int y = 0; y < height / 2; y++) // OpenGL returns the lowest row first
		std::swap_ranges(&pixels.at(0, y), &pixels.at(0, y) + width, &pixels.at(0, height - 1 - y));
	return pixels;
}
