#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"

// A button. It can have up to three pictures for its states, or a label, or be invisible. If the button reacts to a
// touch, the nodes behind it don't get the touch.
class MenuItem : public Node {
public:
	using Handler = std::function<void(int tag, MenuItem &item)>;

	MenuItem(); // invisible; can be tapped once it has a size
	explicit MenuItem(const std::string &frame, const std::string &selectedFrame = {},
					  const std::string &disabledFrame = {});
	explicit MenuItem(std::shared_ptr<Label> label);

	Handler onTap;

	bool isEnabled() const { return isInteractive; }
	void setEnabled(bool to);
	bool isPressed() const { return isTouched; }
	void setSelected(bool to); // shows the button as pressed, even if no finger presses it
	// The button gets the size of its new picture, unless setSize was called before.
	void setFrames(const std::string &frame, const std::string &selectedFrame = {},
				   const std::string &disabledFrame = {});
	// The colours of the button's title in each state of the button.
	struct TitleColors {
		Rgb normal, selected, disabled;
	};
	void setTitle(std::shared_ptr<Label> label, TitleColors colors); // in the middle of the button
	void setSize(Size to) override; // stretches the pictures

protected:
	void onLeaveStage() override;

private:
	void addTapListener();
	void arrangeParts();
	void updateAppearance();
	void updateTitle(bool looksPressed);

	std::shared_ptr<Sprite> normalPicture, pressedPicture, disabledPicture;
	std::shared_ptr<Label> caption; // the label of a button without pictures
	std::shared_ptr<Label> title; // the text on a button with pictures
	TitleColors titleColors;
	TextStyle titleStyle;
	bool isInteractive = true, isTouched = false, selected = false;
	bool hasFixedSize = false; // whether setSize was called
};

// Places nodes side by side with this padding between them. The middle of the row is at x = 0.
void alignInRow(const std::vector<Node *> &items, float padding);

// A button that reports each stage of a touch.
class PushButton : public MenuItem {
public:
	enum class TouchStage { down, movedIn, movedOut, upInside, upOutside };
	explicit PushButton(const std::string &frame = {}, const std::string &title = {}, TextStyle style = {});
	std::function<void(TouchStage)> onTouchStage;
};

// Lets the player choose a value by moving a thumb along a track.
class Slider : public Node {
public:
	explicit Slider(const std::string &track = {}, const std::string &fill = {}, const std::string &thumb = {});
	void setRange(float low, float high);
	void setValue(float to); // also calls onChange
	float value() const { return currentValue; }
	void setSize(Size to) override; // stretches the track
	std::function<void(float value)> onChange;

private:
	void moveThumbTo(Vec2 worldPoint);
	void updateThumb();

	std::shared_ptr<Sprite> track, thumb;
	std::shared_ptr<class Gauge> fill;
	float minValue = 0, maxValue = 1, currentValue = 0;
};
