/*
 * Drives text boxes, menu items, buttons, sliders and scroll views with simulated touches and
 * keys, and checks what they report. Each control is added to the empty stage of EngineTest, and
 * input enters through the<Input>(). Callbacks collect letters, sums or values in the test, so
 * that one comparison covers both the order and the number of reports. Time stands still between
 * ticks, which makes the scrolling distances repeatable; the gauge needs no stage and is called
 * directly.
 */
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/EngineTest.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"

namespace {
struct EditBoxTest : EngineTest {
	EditBox &addEditBox(Vec2 at)
	{
		const char name = 'a' + count++;
		auto &box = stage().addNew<EditBox>(Size{200, 40});
		box.setPosition(at);
		// The number of the event picks its letter, so "bcre" must keep the order of
		// EditBox::Event. The name is captured by value because it is a local variable. When the
		// first box gains the focus, "ab " is added.
		box.onEvent = [this, name](EditBox::Event event) { events += std::string{name, "bcre"[int(event)]} + " "; };
		return box;
	}
	void typeText(const std::string &text)
	{
		the<Input>().typeText(text);
		tick();
	}
	void pressKey(const std::string &key)
	{
		the<Input>().keyDown(key);
		the<Input>().keyUp(key);
		tick();
	}
	// Empties the record as well, so that each check sees only what happened since the previous
	// one.
	std::string takeEvents() { return std::exchange(events, {}); }

	int count = 0;
	// Each event consists of the letter of its box and that of its kind: b(egan), c(hanged), r(eturned) or e(nded).
	std::string events;
};
}

TEST_F(EditBoxTest, TapFocusesABoxAndATapElsewhereRemovesTheFocus)
{
	auto &first = addEditBox({200, 100}), &second = addEditBox({200, 200});
	auto &send = stage().addNew<MenuItem>();
	send.setSize({50, 50});
	send.setPosition(500, 100);
	// Writes to the same record as the boxes, which shows that a box loses its focus before the
	// tapped item reacts.
	send.onTap = [&](int, MenuItem &) { events += "tap "; };

	// No box has the focus yet, so this text must vanish without an event.
	typeText("x");
	tap({200, 100});
	typeText("中文");
	tap({200, 200});
	EXPECT_FALSE(first.isFocused());
	typeText("b");
	tap({500, 100});
	typeText("c");
	EXPECT_EQ(takeEvents(), "ab ac ae bb bc be tap ");
	EXPECT_EQ(first.text() + second.text(), "中文b");

	// No tick follows: moving the focus by code must report the end of one box and the beginning
	// of the other at once.
	first.focus();
	second.focus();
	EXPECT_EQ(takeEvents(), "ab ae bb ");
	EXPECT_TRUE(the<Input>().isTyping());
	// Removing a focused box must also end typing; otherwise the input would stay in typing mode
	// without a box.
	second.remove();
	EXPECT_EQ(takeEvents(), "be ");
	EXPECT_FALSE(the<Input>().isTyping());
}

TEST_F(EditBoxTest, ReturnKeyEndsTypingUnlessAnInputMethodIsComposing)
{
	auto &box = addEditBox({200, 100});
	box.setText("影");
	box.focus();

	// While "zhan" is being composed, both keys belong to the input method. Neither may end typing
	// or delete the character that is already in the box.
	the<Input>().composeText("zhan");
	pressKey("return");
	pressKey("backspace");
	EXPECT_EQ(box.text(), "影");

	the<Input>().composeText("");
	typeText("战");
	pressKey("backspace");
	pressKey("return");
	// Focus, typed character, backspace, return and end. Backspace removes a whole character,
	// though it takes three bytes in UTF-8.
	EXPECT_EQ(takeEvents(), "ab ac ac ar ae ");
	EXPECT_EQ(box.text(), "影");
	pressKey("backspace");
	EXPECT_EQ(box.text(), "影");
}

TEST_F(EditBoxTest, InputIsLimitedToAllowedCharactersAndLength)
{
	// A maximum of 0 means no limit. Length counts characters, not bytes, and rejected ones do not
	// use it up: "1a2-345" with a limit of 4 gives "1234". A line break followed by a tab leaves
	// one space.
	const struct {
		EditBox::Kind kind;
		int maxLength;
		const char *typed, *accepted;
	} cases[] = {{EditBox::Kind::any, 0, "a 中\n\t1", "a 中 1"},
				 {EditBox::Kind::any, 3, "影战好汉", "影战好"},
				 {EditBox::Kind::number, 4, "1a2-345", "1234"},
				 {EditBox::Kind::phone, 0, "+86-1 3x", "+86-13"}};

	for(auto &expected : cases) {
		auto &box = addEditBox({200, 100});
		box.setInputKind(expected.kind);
		box.setMaxLength(expected.maxLength);
		box.focus();
		typeText(expected.typed);
		EXPECT_EQ(box.text(), expected.accepted);

		// Drops the events of focusing and typing, and the end event from removing the previous
		// box, so that the next check sees only the extra digit.
		takeEvents();
		if(expected.maxLength) // the box is full
			typeText("9");
		EXPECT_EQ(takeEvents(), "");
		box.remove();
	}
}

TEST_F(EngineTest, MenuItemCanOnlyBeTappedWhereItIsVisible)
{
	int tagSum = 0;
	auto &window = stage().addNew<ClipBox>(Size{100, 100});
	auto &item = window.addNew<MenuItem>();
	item.setSize({50, 50});
	// The position is the centre, so the item covers 75 to 125 horizontally and the window cuts it
	// off at 100. A tap at 110 hits the item but not its visible part.
	item.setPosition(100, 50); // half of the item is clipped away
	item.tag = 7;
	item.onTap = [&](int tag, MenuItem &tappedItem) {
		tagSum += tag;
		// The item must cope with losing its handler while that handler runs. The second of the
		// last two taps then does nothing, so the sum is 7 and not 14.
		tappedItem.onTap = nullptr;
	};

	tap({110, 50});
	touchDown({90, 50});
	touchUp({90, 90}); // outside the item
	tick();

	item.setEnabled(false);
	tap({90, 50});
	item.setEnabled(true);

	window.setVisible(false);
	tap({90, 50});
	EXPECT_EQ(tagSum, 0);

	window.setVisible(true);
	tap({90, 50});
	tap({90, 50});
	EXPECT_EQ(tagSum, 7);
}

TEST_F(EngineTest, MenuItemCanChangeItsPictures)
{
	const TestFiles files;
	files.write("s.plist", "<plist><dict><key>texture</key><string>s.png</string><key>frames</key><dict>"
						   "<key>up</key><string>0 0 40 20 0 0 0 40 20</string>"
						   "<key>wide</key><string>0 0 60 30 0 0 0 60 30</string></dict></dict></plist>");
	the<Frames>().addSheet("s");

	// The names are for the normal, selected and disabled state. No frame is called "none", so the
	// selected state has to fall back to "up".
	auto &item = stage().addNew<MenuItem>("up", "none", "wide");
	const auto title = std::make_shared<Label>("Go");
	item.setTitle(title, {});
	const auto shownPictures = [&] { // 'u' for "up", 'w' for "wide"
		std::string letters;
		for(Node *child : item.children())
			if(auto *sprite = dynamic_cast<Sprite *>(child); sprite && sprite->visible())
				letters += sprite->frame() == the<Frames>().find("up") ? 'u' : 'w';
		return letters;
	};

	item.setSelected(true); // without a selected picture the normal one shows
	EXPECT_EQ(shownPictures(), "u");
	item.setEnabled(false);
	EXPECT_EQ(shownPictures(), "w");

	// Until a size is set by hand, the item takes the size of its picture and its title moves to
	// the new centre, half of 60 by 30. After setSize, the picture is stretched instead.
	item.setFrames("wide");
	EXPECT_EQ(item.size(), (Size{60, 30}));
	EXPECT_EQ(title->position(), (Vec2{30, 15}));

	item.setSize({100, 50});
	item.setFrames("up");
	EXPECT_EQ(shownPictures(), "u");
	EXPECT_EQ(item.size(), (Size{100, 50}));
	EXPECT_EQ(item.children()[0]->size(), (Size{100, 50}));

	item.setFrames("none");
	EXPECT_EQ(shownPictures(), "");

	int taps = 0;
	item.setEnabled(true);
	item.onTap = [&](int, MenuItem &) { taps++; };
	tap({0, 0});
	EXPECT_EQ(taps, 1); // the item is invisible, but still reacts
}

TEST_F(EngineTest, PushButtonReportsEachStageOfATouch)
{
	std::string events;
	auto &button = stage().addNew<PushButton>("", "Go");
	button.setSize({100, 40});
	// The letters follow the order of TouchStage: down, in, out, up inside and up outside.
	button.onTouchStage = [&](PushButton::TouchStage stage) { events += "dioUO"[int(stage)]; };
	button.onTap = [&](int, MenuItem &) { events += 't'; };

	touchDown({0, 0});
	the<Input>().touchMoved(1, {200, 0});
	the<Input>().touchMoved(1, {10, 0});
	touchUp({10, 0});

	touchDown({0, 0});
	touchUp({200, 0});
	tick();
	// The first touch leaves, returns and lifts inside, which gives a tap. The second lifts
	// outside without a reported movement, so "o" must still come before "O", and no tap follows.
	EXPECT_EQ(events, "doiUtdoO");
}

TEST_F(EngineTest, SliderStaysInItsRangeAndReportsChangesAtOnce)
{
	std::vector<float> values;
	auto &slider = stage().addNew<Slider>("", "", "");
	slider.setSize({100, 20});
	slider.setPosition(100, 100);
	slider.setRange(-1, 1);
	slider.onChange = [&](float value) { values.push_back(value); };

	slider.setValue(5);
	touchDown({75, 100});
	the<Input>().touchMoved(1, {500, 300});
	touchUp({500, 300});
	tick();
	// The slider spans 50 to 150, so a touch at 75 is a quarter of the way: -1 + 0.25 * 2 = -0.5.
	// The values 5 and the far right are both limited to 1.
	EXPECT_EQ(values, (std::vector<float>{1, -0.5f, 1}));
}

TEST_F(EngineTest, GaugeIsLimitedTo100PercentAndInvalidValuesCountAs0)
{
	Gauge gauge;
	const struct {
		float newPercent, shownPercent;
	} cases[] = {{40, 40}, {140, 100}, {-1, 0}, {0 / std::sin(0.0f), 0}, {INFINITY, 0}};
	for(auto &expected : cases) {
		gauge.setPercent(expected.newPercent);
		EXPECT_EQ(gauge.percent(), expected.shownPercent) << expected.newPercent;
	}
}

// A touch screen reports movements 60 times a second, and the finger may lift in any frame after the last one.
TEST_F(EngineTest, FlickScrollsEquallyFarAtAnyFrameRate)
{
	// Returns how far the list scrolls after the finger has lifted, this many frames after its last movement.
	const auto flick = [this](int framesPerSecond, int framesBeforeLift) {
		ScrollView &view = stage().addNew<ScrollView>(Size{100, 100});
		view.setContentSize({100, 10000});
		// Starts in the middle of the long content, so that neither end stops the list.
		view.setOffset({0, -5000});

		Vec2 finger{50, 10};
		touchDown(finger);
		for(int move = 0; move < 10; move++) {
			finger.y += 8;
			the<Input>().touchMoved(1, finger);
			const bool isLastMove = move == 9;
			// Keeps the finger's speed equal at each frame rate: at 240 frames, 4 ticks pass
			// between movements, at 60 just one. The rate must be a multiple of 60.
			tick(1.0 / framesPerSecond, isLastMove ? framesBeforeLift : framesPerSecond / 60);
		}

		const float liftOffset = view.offset().y;
		touchUp(finger);
		tick(1.0 / framesPerSecond, 4 * framesPerSecond);
		view.remove();
		return view.offset().y - liftOffset;
	};
	const float usualDistance = flick(60, 1);
	EXPECT_GT(usualDistance, 100);
	// At 240 frames, 1 to 4 frames cover the whole time until the next movement would be due.
	for(int framesBeforeLift = 1; framesBeforeLift <= 4; framesBeforeLift++)
		EXPECT_NEAR(flick(240, framesBeforeLift), usualDistance, usualDistance / 10) << framesBeforeLift;
}
