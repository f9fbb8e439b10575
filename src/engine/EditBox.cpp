#include "engine/EditBox.h"
#include "engine/Action.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Touch.h"

namespace {
bool continues(char c)
{
	return (c & 0xC0) == 0x80; // a later byte of a character
}

int length(const std::string &text)
{
	return std::count_if(text.begin(), text.end(), [](char c) { return !continues(c); });
}
}

EditBox::EditBox(Size size, TextStyle style)
{
	setSize(size);
	setAnchor({0.5f, 0.5f});
	auto &clip = make<ClipBox>(size);
	label = std::make_shared<Label>("", style);
	label->setAnchor({0, 0.5f});
	label->setPosition(0, size.height / 2);
	clip.add(label);
	caret = std::make_shared<Fill>(Size{2, style.size * 1.1f}, textColor);
	caret->setAnchor({0, 0.5f});
	caret->setVisible(false);
	clip.add(caret);
	listen({.began = [this](const Touch &touch) { return touchedAt(touch.at); },
			.ended =
				[this](const Touch &touch) {
					if(holds(touch.at) && !touch.lost && !ScrollView::drags(*this))
						focus();
				}});
}

void EditBox::setPlaceholder(const std::string &text)
{
	placeholder = text;
	show();
}

void EditBox::setText(const std::string &text)
{
	typed = text;
	show();
}

void EditBox::setColors(Rgb ofText, Rgb ofPlaceholder)
{
	textColor = ofText;
	placeholderColor = ofPlaceholder;
	caret->setColor(ofText);
	show();
}

void EditBox::focus()
{
	if(hasFocus)
		return;
	auto &input = the<Input>();
	input.beginTyping({toWorld().apply(bounds()), whileAlive(*this, [this] { blur(); })});
	hasFocus = true;
	hears[3] = input.onTouch.connect([this](Vec2 at) {
		if(!touchedAt(at))
			blur();
	});
	hears[0] = input.onText.connect([this](const std::string &text) { type(text); });
	hears[1] = input.onComposing.connect([this](const std::string &text) {
		composing = text;
		show();
	});
	hears[2] = input.onKeyPressed.connect([this](const std::string &key) {
		if(key == "backspace" && composing.empty())
			erase();
		if((key == "return" || key == "keypad enter") && composing.empty()) {
			tell(Event::returned);
			blur();
		}
	});
	caret->run(forever(sequence(::show(), wait(0.5), hide(), wait(0.5))));
	show();
	tell(Event::began);
}

void EditBox::blur()
{
	if(!hasFocus)
		return;
	hasFocus = false;
	the<Input>().endTyping();
	for(auto &it : hears)
		it.end();
	composing.clear();
	caret->stopActions();
	show();
	tell(Event::ended);
}

void EditBox::type(const std::string &text)
{
	composing.clear();
	std::string kept;
	for(const char c : text) {
		const bool digit = c >= '0' && c <= '9';
		if(kind == Kind::any ? static_cast<unsigned char>(c) >= 32
							 : digit || (kind == Kind::phone && (c == '+' || c == '-')))
			kept += c;
	}
	while(longest > 0 && !kept.empty() && length(typed) + length(kept) > longest) {
		while(kept.size() > 1 && continues(kept.back()))
			kept.pop_back();
		kept.pop_back();
	}
	typed += kept;
	show();
	if(!kept.empty())
		tell(Event::changed);
}

void EditBox::erase()
{
	if(typed.empty())
		return;
	while(typed.size() > 1 && continues(typed.back()))
		typed.pop_back();
	typed.pop_back();
	show();
	tell(Event::changed);
}

void EditBox::tell(Event what)
{
	if(!on)
		return;
	const auto call = on; // may replace itself
	call(what);
}

void EditBox::show()
{
	const bool empty = typed.empty() && composing.empty();
	label->setText(empty && !hasFocus ? placeholder : typed + composing);
	label->setColor(empty ? placeholderColor : textColor);
	const float width = label->size().width;
	const float room = size().width - caret->size().width;
	label->setPosition(hasFocus && width > room ? room - width : 0, size().height / 2); // the end stays in sight
	caret->setPosition(label->position().x + (empty ? 0 : width), size().height / 2);
	caret->setVisible(hasFocus);
}
