/*
 * Pushes synthetic SDL events into the queue of an offscreen window and checks what reaches
 * touches, buttons and text boxes. A tick first hands the queued events to the input and then
 * advances the stage, so several events pushed before one tick belong to the same frame. Many
 * tests depend on that grouping, for example to press and release a key within a frame.
 */
#include "engine/Window.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include <SDL.h>

namespace {
class WindowTest : public testing::Test {
protected:
	// The window has 480 by 320 pixels and the stage shows 960 by 640 units, so one pixel is two
	// units. Both members exist before this body runs, and run is destroyed before window.
	WindowTest()
	{
		the<Theatre>().setWindowSize(window.sizeInPixels());
		the<Theatre>().showStage(std::make_shared<Stage>());
	}
	void SetUp() override
	{
		// SDL_GetVersion tells the version of the library that is loaded at run time, not of the
		// headers. The check can't move to the constructor, because GTEST_SKIP returns from a void
		// function.
		SDL_version version;
		SDL_GetVersion(&version);
		if(version.patch >= 50)
			GTEST_SKIP() << "this SDL 2 is a wrapper around SDL 3, which changes the text and gamepad events of tests";
	}
	// Takes the event by value so that tests can pass temporaries. SDL_PushEvent copies it into
	// the queue.
	void pushEvent(SDL_Event event) { SDL_PushEvent(&event); }
	void tick()
	{
		window.passEventsToInput();
		the<Theatre>().tick(0.1);
	}

	Window window{{.width = 480, .height = 320, .offscreen = true}};
	Runtime run;
};

// Fills in both the position of the key (scancode) and its meaning (sym), since the tests need to
// change one without the other.
SDL_Event keyEvent(uint32_t type, SDL_Keycode code)
{
	SDL_Event event{};
	event.type = type;
	event.key.keysym = {.scancode = SDL_GetScancodeFromKey(code), .sym = code};
	return event;
}
}

TEST_F(WindowTest, MouseAndFingerPositionsAreConvertedToDesignUnits)
{
	EXPECT_EQ(the<Theatre>().visibleSize(), (Size{960, 640}));
	std::string events;
	// The listeners copy this lambda, but the copies still refer to the same string, so the order
	// of events across both nodes is kept.
	const auto record = [&](char kind, const Touch &touch) {
		events += kind + std::to_string(touch.finger) + " " + std::to_string(int(std::lround(touch.at.x))) + "," +
				  std::to_string(int(std::lround(touch.at.y))) + "; ";
	};
	for(int i = 0; i < 2; i++) // two nodes, since a listener only follows one finger
		the<Theatre>().stage()->addNew<Node>().addTouchListener(
			{.began =
				 [=](const Touch &touch) {
					 record('b', touch);
					 return true;
				 },
			 .moved = [=](const Touch &touch) { record('m', touch); },
			 .ended = [=](const Touch &touch) { record('e', touch); }});

	SDL_Event mouse{};
	mouse.type = SDL_MOUSEBUTTONDOWN;
	mouse.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 120, .y = 80};
	pushEvent(mouse);

	SDL_Event finger{};
	// SDL gives finger positions as fractions of the window: 0.5 * 960 = 480 and 640 - 0.25 * 640
	// = 480. The long SDL id has to become the small finger number 1, as the mouse is already 0.
	finger.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 123456789012, .x = 0.5f, .y = 0.25f};
	pushEvent(finger);

	mouse.motion = {.type = SDL_MOUSEMOTION, .state = SDL_BUTTON_LMASK, .x = 121, .y = 80};
	pushEvent(mouse);

	finger.type = SDL_FINGERUP;
	pushEvent(finger);

	mouse.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 121, .y = 80};
	pushEvent(mouse);

	tick();
	// The mouse at 120,80 is at 240 and 640 - 160 = 480, since y points upwards on the stage. Each
	// touch appears once, so a node doesn't get the touch that the other one holds.
	EXPECT_EQ(events, "b0 240,480; b1 480,480; m0 242,480; e1 480,480; e0 242,480; ");
}

TEST_F(WindowTest, LosingTheFocusCancelsTouches)
{
	std::string events;
	the<Theatre>().stage()->addNew<Node>().addTouchListener(
		{.began =
			 [&](const Touch &) {
				 events += "held ";
				 return true;
			 },
		 .ended = [&](const Touch &touch) { events += touch.cancelled ? "lost " : "pressed "; }});
	pushEvent({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 120, .y = 80}});
	// No button-up event follows, so the touch has to be ended by the window itself and marked as
	// cancelled. Otherwise the node would hold it on and on, or take it for a tap.
	pushEvent({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
	tick();
	EXPECT_EQ(events, "held lost ");
}

TEST_F(WindowTest, KeysAndTheGamepadPressTheSameButtons)
{
	auto &input = the<Input>();
	std::string released;
	const auto subscription = input.onKeyReleased.connect([&](const std::string &name) { released += name; });

	pushEvent(keyEvent(SDL_KEYDOWN, SDLK_d));
	SDL_Event stick{};
	// Negative values of the vertical axis mean up in SDL.
	stick.caxis = {.type = SDL_CONTROLLERAXISMOTION, .axis = SDL_CONTROLLER_AXIS_LEFTY, .value = -30000};
	pushEvent(stick);
	tick();
	EXPECT_EQ(input.pressedButtons(), (std::set<std::string>{"right", "up"}));

	SDL_Event idleStick = stick; // noise from the stick of another gamepad
	idleStick.caxis.which = 1;
	idleStick.caxis.value = 90;
	// The small value comes from gamepad 1 and must not release the direction that gamepad 0 still
	// holds.
	pushEvent(idleStick);
	tick();
	EXPECT_EQ(input.pressedButtons(), (std::set<std::string>{"right", "up"}));

	stick.caxis.value = 0;
	pushEvent(stick);
	// The D key still holds "right", so a press caused by this noise would only be noticed after
	// the key is released, when no button may be left.
	stick.caxis = {.type = SDL_CONTROLLERAXISMOTION, .axis = SDL_CONTROLLER_AXIS_LEFTX, .value = 90};
	pushEvent(stick); // noise near the centre
	tick();
	EXPECT_EQ(input.pressedButtons(), std::set<std::string>{"right"});

	pushEvent(keyEvent(SDL_KEYUP, SDLK_d));
	// This key was never pressed in the test and stands for no button, but its release is still
	// reported by name.
	pushEvent(keyEvent(SDL_KEYUP, SDLK_BACKQUOTE));
	tick();
	EXPECT_TRUE(input.pressedButtons().empty());
	EXPECT_EQ(released, "d`");

	pushEvent(keyEvent(SDL_KEYDOWN, SDLK_j));
	pushEvent(keyEvent(SDL_KEYUP, SDLK_j));
	tick();
	EXPECT_EQ(input.pressedButtons(), std::set<std::string>{"buttonB"}); // pressed and released within one frame
	tick();
	EXPECT_TRUE(input.pressedButtons().empty());

	input.beginTyping({{}, [] {}});
	pushEvent(keyEvent(SDL_KEYDOWN, SDLK_d));
	tick();
	EXPECT_TRUE(input.pressedButtons().empty()); // the letter goes into the text
}

TEST_F(WindowTest, KeysWorkByTheirPositionOnAnyKeyboardLayout)
{
	// keyEvent looks up the position of W. Replacing only the sym imitates a layout that has
	// another letter at this position, and the button has to stay "up".
	SDL_Event event = keyEvent(SDL_KEYDOWN, SDLK_w);
	event.key.keysym.sym = SDLK_z; // on a French keyboard
	pushEvent(event);
	event = keyEvent(SDL_KEYDOWN, SDLK_j);
	event.key.keysym.sym = 0x43E; // on a Russian keyboard
	pushEvent(event);
	tick();
	EXPECT_EQ(the<Input>().pressedButtons(), (std::set<std::string>{"up", "buttonB"}));
}

TEST_F(WindowTest, PressesInConsecutiveFramesStaySeparate)
{
	// The key is tapped in each of the four frames, but the button is only seen in the first and
	// third. Without the gap between them, code that looks once per frame would take two taps for
	// one long press.
	for(const bool isSeen : {true, false, true, false}) {
		pushEvent(keyEvent(SDL_KEYDOWN, SDLK_j));
		pushEvent(keyEvent(SDL_KEYUP, SDLK_j));
		tick();
		EXPECT_EQ(the<Input>().pressedButtons().contains("buttonB"), isSeen);
	}
}

TEST_F(WindowTest, ChineseIsTypedThroughTheSystemsInputMethod)
{
	auto &box = the<Theatre>().stage()->addNew<EditBox>();
	tick();
	EXPECT_FALSE(SDL_IsTextInputActive());

	// Focusing the box isn't enough by itself: the tick turns on SDL's text input, which is needed
	// for the input method.
	box.focus();
	tick();
	EXPECT_TRUE(SDL_IsTextInputActive());

	SDL_Event composing{.edit = {.type = SDL_TEXTEDITING, .text = "ying zhan"}};
	pushEvent(composing);
	// While a word is being composed, Return belongs to the input method. It must neither end the
	// editing nor put the unfinished letters into the text.
	pushEvent(keyEvent(SDL_KEYDOWN, SDLK_RETURN)); // confirms a word in the input method
	tick();
	EXPECT_TRUE(box.isFocused());
	EXPECT_EQ(box.text(), "");

	SDL_Event confirmed{.text = {.type = SDL_TEXTINPUT, .text = "影战"}};
	pushEvent(confirmed);
	// The confirmed text ends the composition, so this Return, although in the same frame, belongs
	// to the box again and finishes the editing.
	pushEvent(keyEvent(SDL_KEYDOWN, SDLK_RETURN));
	tick();
	EXPECT_EQ(box.text(), "影战");
	tick();
	EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST_F(WindowTest, ComposedTextStaysInItsBoxWhenTheFocusMoves)
{
	auto &title = the<Theatre>().stage()->addNew<EditBox>(), &message = the<Theatre>().stage()->addNew<EditBox>();
	message.setPosition(300, 200);
	title.focus();
	tick();

	const SDL_Event composing{.edit = {.type = SDL_TEXTEDITING, .text = "你好"}};
	pushEvent(composing);
	tick();

	message.focus();
	// The repeated event arrives when the other box has the focus already. It must be ignored
	// there, or the text would appear in both boxes.
	pushEvent(composing); // the input method repeats the text until it notices the change
	tick();
	// A box that loses the focus keeps its unfinished composition as text, so this step would
	// reveal letters that went into the wrong box.
	message.loseFocus();

	EXPECT_EQ(title.text(), "你好");
	EXPECT_EQ(message.text(), "");
}

TEST_F(WindowTest, LongTextFromTheInputMethodIsNotCutOff)
{
	// Otherwise the text arrives in pieces of 31 bytes.
	EXPECT_TRUE(SDL_GetHintBoolean(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, SDL_FALSE));
	auto &box = the<Theatre>().stage()->addNew<EditBox>();
	box.focus();
	tick();
	// These are 33 bytes, just more than the 31 that fit into an ordinary editing event.
	const std::string sentence = "wo men jin tian wan shang da boss";
	// The text of an extended event belongs to its receiver, who releases it with SDL_free. That
	// is why it is allocated with SDL_strdup.
	pushEvent({.editExt = {.type = SDL_TEXTEDITING_EXT, .text = SDL_strdup(sentence.c_str())}});
	tick();
	box.loseFocus();
	EXPECT_EQ(box.text(), sentence);
}

TEST_F(WindowTest, UsualWindowFitsOnASmallDisplay)
{
	// The window is at most 640 high and leaves 80 of the display's height free. 680 - 80 = 600
	// gives a width of 600 * 1136 / 640 = 1065, and 540 - 80 = 460 gives 816.5.
	EXPECT_EQ(defaultWindowSize({1366, 768}), (Size{1136, 640}));
	EXPECT_EQ(defaultWindowSize({1280, 680}), (Size{1065, 600}));
	EXPECT_EQ(defaultWindowSize({960, 540}), (Size{816.5f, 460})); // a laptop with a display scale of 200%
}

TEST_F(WindowTest, TheCloseButtonEndsTheGame)
{
	EXPECT_FALSE(window.isCloseRequested());
	SDL_Event event{};
	event.type = SDL_QUIT;
	pushEvent(event);
	// The event only sets a flag. The window stays usable until its owner reacts.
	tick();
	EXPECT_TRUE(window.isCloseRequested());
}
