#pragma once
#include "engine/Frames.h"
#include "engine/Node.h"

struct Paint;

// Shows a frame of a sprite sheet or a whole picture file. It may be created empty and get its frame later. The anchor
// is the centre.
class Sprite : public Node {
public:
	Sprite();
	explicit Sprite(const std::string &frameOrFile);

	// Looks for a frame with this name, then for a picture file. If neither exists, returns false and keeps the old
	// frame.
	bool setFrame(const std::string &frameOrFile);
	virtual void setFrame(FramePtr to);
	const FramePtr &frame() const { return shown; }

	void stretchTo(Size newSize); // draws the picture at this size until setFrame is called
	void setMirrored(bool x, bool y = false);
	void setGrey(bool on) { grey = on; } // only this sprite, not its children
	void setAdditive(bool on) { additive = on; } // adds the colours to the background, like light

protected:
	void draw(Painter &painter, const Transform &world) override;
	Paint currentPaint() const;
	Transform applyMirroring(const Transform &world) const;

	FramePtr shown;
	bool mirrorX = false, mirrorY = false, grey = false, additive = false;
};

// Scales a backdrop so that it fills an area completely, even if parts of it are cut off. Its anchor decides which part
// stays visible, such as the middle or the lower edge.
void scaleToCover(Sprite &backdrop, Size area);

// A frame that can be stretched while its borders keep their size. A new frame is stretched to the panel's current
// size.
class Panel : public Sprite {
public:
	// Without `borders`, the panel uses those from the sprite sheet.
	explicit Panel(const std::string &frame = {}, Size size = {}, Insets borders = {});
	using Sprite::setFrame;
	void setFrame(FramePtr to) override;

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	Insets borders;
};
