/*
 * Edits one line of text, kept in two parts: `typed` is final, while `composing` is what the input
 * method may still change. Gaining the focus subscribes to touches, text and keys from Input, and
 * losing it drops these subscriptions. Text from the player passes the filter and the length limit
 * in appendText, whereas setText stores its argument as it is. Changes to the text end in
 * updateLabel, which places the label and the caret.
 */
#include "engine/EditBox.h"
#include "engine/Action.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Touch.h"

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

	const auto onTouchEnded = [this](const Touch &touch) {
		const bool isTap = containsPoint(touch.at) && !touch.cancelled && !ScrollView::isInDraggedView(*this);
		if(isTap)
			focus();
	};
	addTouchListener({.began = [this](const Touch &touch) { return canBeTouchedAt(touch.at); }, .ended = onTouchEnded});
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

	subscriptions.push_back(input.onTouch.connect([this](Vec2 position) {
		if(!canBeTouchedAt(position))
			loseFocus();
	}));
	subscriptions.push_back(input.onText.connect([this](const std::string &text) { appendText(text); }));
	subscriptions.push_back(input.onComposing.connect([this](const std::string &text) {
		composing = text;
		updateLabel();
	}));
	subscriptions.push_back(input.onKeyPressed.connect([this](const std::string &key) { handleKey(key); }));

	caret->run(forever(sequence(::show(), wait(0.5), hide(), wait(0.5))));
	updateLabel();
	callIfSet(onEvent, Event::began);
}

void EditBox::handleKey(const std::string &key)
{
	if(!composing.empty())
		return; // the key belongs to the input method
	if(key == "backspace")
		deleteLastCharacter();
	if(key == "return" || key == "keypad enter") {
		// Reported while the box still has the focus. If the handler calls loseFocus itself, the
		// call below returns at once.
		callIfSet(onEvent, Event::returned);
		loseFocus();
	}
}

void EditBox::loseFocus()
{
	if(!hasFocus)
		return;
	// Cleared before anything else, so that a handler of the events below can call loseFocus again
	// without effect.
	hasFocus = false;
	the<Input>().endTyping();
	subscriptions.clear();
	caret->stopActions();

	// It has to be a copy, as appendText clears `composing` before it reads its argument.
	const std::string unfinishedText = composing; // it looks like the rest of the text, so keep it
	appendText(unfinishedText);
	callIfSet(onEvent, Event::ended);
}

bool EditBox::accepts(char32_t character) const
{
	const bool isDigit = character >= '0' && character <= '9';
	switch(kind) {
	// Leaves out control characters such as tabs and line breaks.
	case Kind::any: return character >= ' ';
	case Kind::number: return isDigit;
	case Kind::phone: return isDigit || character == '+' || character == '-';
	}
	return false;
}

void EditBox::appendText(const std::string &text)
{
	composing.clear();
	std::u32string newCharacters = decodeUtf8(text);
	std::erase_if(newCharacters, [&](char32_t character) { return !accepts(character); });
	if(maxLength > 0) {
		// The limit counts characters, not bytes: "käse" has 4 characters in 5 bytes, so a limit
		// of 6 leaves room for 2. The result is negative if setText stored a longer text, and then
		// nothing is added.
		const int freeLength = maxLength - int(decodeUtf8(typed).size());
		newCharacters.resize(std::clamp<int>(freeLength, 0, newCharacters.size()));
	}

	typed += encodeUtf8(newCharacters);
	updateLabel();
	if(!newCharacters.empty())
		callIfSet(onEvent, Event::changed);
}

void EditBox::deleteLastCharacter()
{
	// Decoded first, so that a character of several bytes is removed as a whole.
	std::u32string characters = decodeUtf8(typed);
	if(characters.empty())
		return;
	characters.pop_back();
	typed = encodeUtf8(characters);
	updateLabel();
	callIfSet(onEvent, Event::changed);
}

void EditBox::updateLabel()
{
	const bool isEmpty = typed.empty() && composing.empty();
	label->setText(isEmpty && !hasFocus ? placeholder : typed + composing);
	label->setColor(isEmpty ? placeholderColor : textColor);

	const float textWidth = label->size().width;
	// Keeps room for the caret behind the text. In a box of width 200 with a caret of 2, 198
	// remain; a text of width 250 is moved to x = -52, which puts the caret at 198.
	const float visibleWidth = size().width - caret->size().width;
	const bool showsOnlyEnd = hasFocus && textWidth > visibleWidth;
	label->setPosition(showsOnlyEnd ? visibleWidth - textWidth : 0, size().height / 2);
	caret->setPosition(label->position().x + (isEmpty ? 0 : textWidth), size().height / 2);
	caret->setVisible(hasFocus);
}
