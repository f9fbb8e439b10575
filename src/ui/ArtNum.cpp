/*
 * Turns numbers into pictures: rows of digit sprites, medals for the top places of a ranking, and
 * a label that counts up. The functions that use sprites first see to it that their frames are
 * loaded, and return a new node for the caller to place. Ranks above 3 reuse the centred digits.
 */
#include "ui/ArtNum.h"
#include "core/Format.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"

std::shared_ptr<Node> getArtNum(const std::string &prefix, int64_t number)
{
	constexpr float OVERLAP = 5;
	the<Frames>().addSheet("ui/common_num");
	auto row = std::make_shared<Node>();
	Size size;
	for(const char digit : std::to_string(number)) {
		auto &sprite = row->addNew<Sprite>(prefix + digit + ".png");
		sprite.setAnchor({0, 0.5f});
		sprite.setPosition(size.width, 0);
		// Each digit starts 5 units before the end of the one before it, so digits 30 wide stand
		// at 0, 25 and 50.
		size = {size.width + sprite.size().width - OVERLAP, std::max(size.height, sprite.size().height)};
	}
	row->setSize(size);
	return row;
}

std::shared_ptr<Node> createCentredDigitImages(const std::string &prefix, int64_t number)
{
	constexpr float SCALE_OF_LONG_NUMBERS = 0.8f;
	constexpr float ADVANCE = 0.9f; // the distance between two digits, relative to their width
	the<Frames>().addSheet("ui/common_num");
	const std::string digits = std::to_string(number);
	const float scale = digits.size() > 1 ? SCALE_OF_LONG_NUMBERS : 1;

	auto centred = std::make_shared<Node>();
	auto &row = centred->addNew<Node>();
	float x = 0;
	for(const char digit : digits) {
		auto &sprite = row.addNew<Sprite>(prefix + digit + ".png");
		const float width = sprite.size().width * scale;
		sprite.setScale(scale);
		sprite.setX(x + width / 2);
		x += width * ADVANCE;
	}
	row.setX(-x / 2);
	return centred;
}

std::shared_ptr<Node> getRankArtNum(int rank)
{
	constexpr float MEDAL_SIZE = 60;
	if(rank > 3)
		return createCentredDigitImages("common_phb_", rank);

	// Other rankings use the larger medals of the sheet "ui/regalia", whose frames have the same names. If that sheet
	// is loaded, don't replace its frames.
	if(!the<Frames>().find("paihangbang_1st.png"))
		the<Frames>().addSheet("ui/paihangbang");

	// Rank 3 keeps this default, and so does a rank of 0 or less.
	const char *frame = "paihangbang_3rd.png";
	if(rank == 1)
		frame = "paihangbang_1st.png";
	else if(rank == 2)
		frame = "paihangbang_2nd.png";
	auto medal = std::make_shared<Sprite>(frame);
	if(!medal->frame())
		return nullptr;
	medal->stretchTo({MEDAL_SIZE, MEDAL_SIZE});
	return medal;
}

void animateNum(Label &label, double number, std::function<void()> onDone)
{
	constexpr double STEPS_PER_SECOND = 30; // the animation takes about a second
	the<SoundManager>().playEffect("sound/ui/exp_up.mp3");
	// Rounded up, so a whole number is counted in whole steps: 100 gives steps of 4 and ends after
	// 25 of them. With 0, the first step already ends the animation.
	const double step = std::ceil(number / STEPS_PER_SECOND);
	const auto countUp = [&label, number, onDone = std::move(onDone), step, shownNumber = 0.0]() mutable {
		shownNumber = std::min(shownNumber + step, number);
		label.setText(fillPlaceholders("%.2f", {shownNumber}));
		if(shownNumber < number)
			return;
		// Stops before onDone, so that an action started there on the same label keeps running.
		label.stopActions();
		if(onDone)
			onDone();
	};
	label.run(forever(sequence(wait(1 / STEPS_PER_SECOND), call(countUp))));
}
