#pragma once
#include "engine/Label.h"
#include "engine/Signal.h"

// A text field with one line, which uses the system's input method. It gets the focus when it is tapped, and loses it
// by a tap elsewhere, by the return key or when it leaves the stage.
class EditBox : public Node {
public:
	enum class Kind { any, number, phone };
	enum class Event { began, changed, returned, ended };

	explicit EditBox(Size size = {200, 40}, TextStyle style = {});

	void setPlaceholder(const std::string &text);
	void setText(const std::string &text); // doesn't report an event
	const std::string &text() const { return typed; }
	void setMaxLength(int characters) { maxLength = characters; }
	void setInputKind(Kind to) { kind = to; }
	void setColors(Rgb newTextColor, Rgb newPlaceholderColor);
	bool isFocused() const { return hasFocus; }
	void focus();
	void loseFocus();

	std::function<void(Event)> onEvent;

protected:
	void onLeaveStage() override { loseFocus(); }

private:
	void handleKey(const std::string &key);
	bool accepts(char32_t character) const;
	void appendText(const std::string &text);
	void deleteLastCharacter();
	void updateLabel();

	std::string typed, composing, placeholder;
	int maxLength = 0; // in characters; 0 for no limit
	Kind kind = Kind::any;
	Rgb textColor, placeholderColor{0x99, 0x84, 0x68};
	bool hasFocus = false;
	std::shared_ptr<Label> label;
	std::shared_ptr<Node> caret;
	std::vector<Subscription> subscriptions;
};
