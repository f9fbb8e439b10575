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
		auto &made = stage().addNew<EditBox>(Size{200, 40});
		made.setPosition(at);
		made.onEvent = [this, name](EditBox::Event what) { events += std::string{name, "bcre"[int(what)]} + " "; };
		return made;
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
	std::string takeEvents() { return std::exchange(events, {}); }

	int count = 0;
	std::string events;
};
}

TEST_F(EditBoxTest, TapFocusesABoxAndATapElsewhereRemovesTheFocus)
{
	auto &first = addEditBox({200, 100}), &second = addEditBox({200, 200});
	auto &send = stage().addNew<MenuItem>();
	send.setSize({50, 50});
	send.setPosition(500, 100);
	send.onTap = [&](int, MenuItem &) { events += "tap "; };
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
	first.focus();
	second.focus();
	EXPECT_EQ(takeEvents(), "ab ae bb ");
	EXPECT_TRUE(the<Input>().isTyping());
	second.remove();
	EXPECT_EQ(takeEvents(), "be ");
	EXPECT_FALSE(the<Input>().isTyping());
}

TEST_F(EditBoxTest, ReturnKeyEndsTypingUnlessAnInputMethodIsComposing)
{
	auto &it = addEditBox({200, 100});
	it.setText("影");
	it.focus();
	the<Input>().composeText("zhan");
	pressKey("return");
	pressKey("backspace");
	EXPECT_EQ(it.text(), "影");
	the<Input>().composeText("");
	typeText("战");
	pressKey("backspace");
	pressKey("return");
	EXPECT_EQ(takeEvents(), "ab ac ac ar ae ");
	EXPECT_EQ(it.text(), "影");
	pressKey("backspace");
	EXPECT_EQ(it.text(), "影");
}

TEST_F(EditBoxTest, InputIsLimitedToAllowedCharactersAndLength)
{
	const struct {
		EditBox::Kind kind;
		int longest;
		const char *typed, *kept;
	} cases[] = {{EditBox::Kind::any, 0, "a 中\n\t1", "a 中 1"},
				 {EditBox::Kind::any, 3, "影战好汉", "影战好"},
				 {EditBox::Kind::number, 4, "1a2-345", "1234"},
				 {EditBox::Kind::phone, 0, "+86-1 3x", "+86-13"}};
	for(auto &it : cases) {
		auto &edit = addEditBox({200, 100});
		edit.setInputKind(it.kind);
		edit.setMaxLength(it.longest);
		edit.focus();
		typeText(it.typed);
		EXPECT_EQ(edit.text(), it.kept);
		takeEvents();
		if(it.longest)
			typeText("9");
		EXPECT_EQ(takeEvents(), "");
		edit.remove();
	}
}

TEST_F(EngineTest, MenuItemCanOnlyBeTappedWhereItIsVisible)
{
	int taps = 0;
	auto &window = stage().addNew<ClipBox>(Size{100, 100});
	auto &item = window.addNew<MenuItem>();
	item.setSize({50, 50});
	item.setPosition(100, 50); // half of the item is clipped away
	item.tag = 7;
	item.onTap = [&](int tag, MenuItem &it) {
		taps += tag;
		it.onTap = nullptr;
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
	EXPECT_EQ(taps, 0);
	window.setVisible(true);
	tap({90, 50});
	tap({90, 50});
	EXPECT_EQ(taps, 7);
}

TEST_F(EngineTest, MenuItemCanChangeItsPictures)
{
	const TestFiles files;
	files.write("s.plist", "<plist><dict><key>texture</key><string>s.png</string><key>frames</key><dict>"
						   "<key>up</key><string>0 0 40 20 0 0 0 40 20</string>"
						   "<key>wide</key><string>0 0 60 30 0 0 0 60 30</string></dict></dict></plist>");
	the<Frames>().addSheet("s");
	auto &item = stage().addNew<MenuItem>("up", "none", "wide");
	const auto title = std::make_shared<Label>("Go");
	item.setTitle(title, {});
	const auto shown = [&] {
		std::string names;
		for(Node *it : item.children())
			if(auto *sprite = dynamic_cast<Sprite *>(it); sprite && sprite->visible())
				names += sprite->frame() == the<Frames>().find("up") ? 'u' : 'w';
		return names;
	};
	item.setSelected(true); // without a selected picture the normal one shows
	EXPECT_EQ(shown(), "u");
	item.setEnabled(false);
	EXPECT_EQ(shown(), "w");
	item.setFrames("wide");
	EXPECT_EQ(item.size(), (Size{60, 30}));
	EXPECT_EQ(title->position(), (Vec2{30, 15}));
	item.setSize({100, 50});
	item.setFrames("up");
	EXPECT_EQ(shown(), "u");
	EXPECT_EQ(item.size(), (Size{100, 50}));
	EXPECT_EQ(item.children()[0]->size(), (Size{100, 50}));
	item.setFrames("none");
	EXPECT_EQ(shown(), "");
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
	button.onTouchStage = [&](PushButton::TouchStage what) { events += "dioUO"[int(what)]; };
	button.onTap = [&](int, MenuItem &) { events += 't'; };
	touchDown({0, 0});
	the<Input>().touchMoved(1, {200, 0});
	the<Input>().touchMoved(1, {10, 0});
	touchUp({10, 0});
	touchDown({0, 0});
	touchUp({200, 0});
	tick();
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
	EXPECT_EQ(values, (std::vector<float>{1, -0.5f, 1}));
}

TEST_F(EngineTest, GaugeIsLimitedTo100PercentAndInvalidValuesCountAs0)
{
	Gauge gauge;
	const std::pair<float, float> cases[] = {{40, 40}, {140, 100}, {-1, 0}, {0 / std::sin(0.0f), 0}, {INFINITY, 0}};
	for(auto &[set, shown] : cases) {
		gauge.setPercent(set);
		EXPECT_EQ(gauge.percent(), shown) << set;
	}
}

// A touch screen reports movements 60 times a second, and the finger may lift in any frame after the last one.
TEST_F(EngineTest, FlickScrollsEquallyFarAtAnyFrameRate)
{
	const auto flick = [this](int frames, int rests) {
		ScrollView &view = stage().addNew<ScrollView>(Size{100, 100});
		view.setContentSize({100, 10000});
		view.setOffset({0, -5000});
		Vec2 finger{50, 10};
		touchDown(finger);
		for(int move = 0; move < 10; move++) {
			finger.y += 8;
			the<Input>().touchMoved(1, finger);
			tick(1.0 / frames, move < 9 ? frames / 60 : rests);
		}
		const float from = view.offset().y;
		touchUp(finger);
		tick(1.0 / frames, 4 * frames);
		view.remove();
		return view.offset().y - from;
	};
	const float usual = flick(60, 1);
	EXPECT_GT(usual, 100);
	for(int rests = 1; rests <= 4; rests++)
		EXPECT_NEAR(flick(240, rests), usual, usual / 10) << rests;
}
