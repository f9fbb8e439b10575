#include "engine/EditBox.h"
#include "engine/Action.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Touch.h"
#include <utility>

EditBox::EditBox(Size size, TextStyle style)
{
	setSize(size);
	setAnchor({0.5f, 0.5f});
	auto &clip = addNew<ClipBox>(size);
	clip.passOpacityToChildren(true);
	label = std::make_shared<Label>("", style);
	label->setAnchor({0, 0.5f});
	label->setPosition(0, size.height / 2);
	clip.add(label);
	caret = std::make_shared<Fill>(Size{2, style.size * 1.1f}, textColor);
	caret->setAnchor({0, 0.5f});
	caret->setVisible(false);
	clip.add(caret);
	addTouchListener({.began = [this](const Touch &touch) { return canBeTouchedAt(touch.at); },
					  .ended =
						  [this](const Touch &touch) {
							  if(containsPoint(touch.at) && !touch.cancelled && !ScrollView::isInDraggedView(*this))
								  focus();
						  }});
}

void EditBox::setPlaceholder(const std::string &text)
{
	placeholder = text;
	updateLabel();
}

void EditBox::setText(const std::string &text)
{
	typed = text;
	updateLabel();
}

void EditBox::setColors(Rgb newTextColor, Rgb newPlaceholderColor)
{
	textColor = newTextColor;
	placeholderColor = newPlaceholderColor;
	caret->setColor(newTextColor);
	updateLabel();
}

void EditBox::focus()
{
	if(hasFocus)
		return;
	auto &input = the<Input>();
	input.beginTyping({transformToWorld().apply(bounds()), whileAlive(*this, [this] { loseFocus(); })});
	hasFocus = true;
	subscriptions.push_back(input.onTouch.connect([this](Vec2 at) {
		if(!canBeTouchedAt(at))
			loseFocus();
	}));
	subscriptions.push_back(input.onText.connect([this](const std::string &text) { appendText(text); }));
	subscriptions.push_back(input.onComposing.connect([this](const std::string &text) {
		composing = text;
		updateLabel();
	}));
	subscriptions.push_back(input.onKeyPressed.connect([this](const std::string &key) {
		if(key == "backspace" && composing.empty())
			deleteLastCharacter();
		if((key == "return" || key == "keypad enter") && composing.empty()) {
			callIfSet(onEvent, Event::returned);
			loseFocus();
		}
	}));
	caret->run(forever(sequence(::show(), wait(0.5), hide(), wait(0.5))));
	updateLabel();
	callIfSet(onEvent, Event::began);
}

void EditBox::loseFocus()
{
	if(!hasFocus)
		return;
	hasFocus = false;
	the<Input>().endTyping();
	subscriptions.clear();
	caret->stopActions();
	appendText(std::exchange(composing, {})); // an unfinished composition looks like the rest of the text, so keep it
	callIfSet(onEvent, Event::ended);
}

void EditBox::appendText(const std::string &text)
{
	composing.clear();
	std::u32string fitting = decodeUtf8(text);
	std::erase_if(fitting, [&](char32_t c) {
		const bool digit = c >= '0' && c <= '9';
		return kind == Kind::any ? c < ' ' : !digit && !(kind == Kind::phone && (c == '+' || c == '-'));
	});
	if(maxLength > 0)
		fitting.resize(std::clamp<int>(maxLength - int(decodeUtf8(typed).size()), 0, fitting.size()));
	typed += encodeUtf8(fitting);
	updateLabel();
	if(!fitting.empty())
		callIfSet(onEvent, Event::changed);
}

void EditBox::deleteLastCharacter()
{
	std::u32string left = decodeUtf8(typed);
	if(left.empty())
		return;
	left.pop_back();
	typed = encodeUtf8(left);
	updateLabel();
	callIfSet(onEvent, Event::changed);
}

void EditBox::updateLabel()
{
	const bool empty = typed.empty() && composing.empty();
	label->setText(empty && !hasFocus ? placeholder : typed + composing);
	label->setColor(empty ? placeholderColor : textColor);
	const float width = label->size().width;
	const float room = size().width - caret->size().width;
	label->setPosition(hasFocus && width > room ? room - width : 0, size().height / 2); // keeps the text's end visible
	caret->setPosition(label->position().x + (empty ? 0 : width), size().height / 2);
	caret->setVisible(hasFocus);
}
