#pragma once
#include "engine/Frames.h"
#include "engine/Node.h"

struct Paint;

// A frame of a sheet or a whole picture file; empty at first and filled later, if you like. Its anchor is its centre.
class Sprite : public Node {
public:
	Sprite();
	explicit Sprite(const std::string &frameOrFile);

	// A name without a frame is looked for as a file. What is missing leaves the sprite as it was.
	bool setFrame(const std::string &frameOrFile);
	virtual void setFrame(FramePtr to);
	const FramePtr &frame() const { return shown; }

	void stretchTo(Size to); // draws the picture at this size; a new frame brings its own size again
	void mirror(bool x, bool y = false);
	void setGrey(bool on) { grey = on; } // this sprite alone, not its children
	void setAdditive(bool on) { additive = on; } // light: added to what lies behind

protected:
	void draw(Painter &painter, const Transform &world) override;
	Paint paint() const;
	Transform mirrored(const Transform &world) const;

	FramePtr shown;
	bool mirrorX = false, mirrorY = false, grey = false, additive = false;
};

// Scales a backdrop so that it fills an area, whatever their shapes. It keeps the place that its anchor names, such as
// the middle or the lower edge.
void cover(Sprite &backdrop, Size area);

// A frame that stretches but for its borders. Another frame takes over its size.
class Panel : public Sprite {
public:
	// Borders from the sheet, or those given.
	explicit Panel(const std::string &frame = {}, Size size = {}, Insets borders = {});
	using Sprite::setFrame;
	void setFrame(FramePtr to) override;

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	Insets borders;
};
