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
		size = {size.width + sprite.size().width - OVERLAP, std::max(size.height, sprite.size().height)};
	}
	row->setSize(size);
	return row;
}

std::shared_ptr<Node> createCentredDigitImages(const std::string &prefix, int64_t number)
{
	constexpr float SMALL = 0.8f, ADVANCE = 0.9f;
	the<Frames>().addSheet("ui/common_num");
	const std::string digits = std::to_string(number);
	const float scale = digits.size() > 1 ? SMALL : 1;
	auto row = std::make_shared<Node>();
	auto &inner = row->addNew<Node>();
	float x = 0;
	for(const char digit : digits) {
		auto &sprite = inner.addNew<Sprite>(prefix + digit + ".png");
		const float width = sprite.size().width * scale;
		sprite.setScale(scale);
		sprite.setX(x + width / 2);
		x += width * ADVANCE;
	}
	inner.setX(-x / 2);
	return row;
}

std::shared_ptr<Node> getRankArtNum(int rank)
{
	constexpr float MEDAL = 60;
	if(rank > 3)
		return createCentredDigitImages("common_phb_", rank);
	// Other rankings use the larger medals of the sheet "ui/regalia", whose frames have the same names. If that sheet
	// is loaded, don't replace its frames.
	if(!the<Frames>().find("paihangbang_1st.png"))
		the<Frames>().addSheet("ui/paihangbang");
	auto place = std::make_shared<Sprite>(rank == 1	  ? "paihangbang_1st.png"
										  : rank == 2 ? "paihangbang_2nd.png"
													  : "paihangbang_3rd.png");
	if(!place->frame())
		return nullptr;
	place->stretchTo({MEDAL, MEDAL});
	return place;
}

void animateNum(Label &label, double number, std::function<void()> onDone)
{
	constexpr double STEPS = 30;
	the<SoundManager>().playEffect("sound/ui/exp_up.mp3");
	const auto count = [&label, number, onDone = std::move(onDone), step = std::ceil(number / STEPS),
						shown = 0.0]() mutable {
		shown = std::min(shown + step, number);
		label.setText(fillPlaceholders("%.2f", {shown}));
		if(shown < number)
			return;
		label.stopActions();
		if(onDone)
			onDone();
	};
	label.run(forever(sequence(wait(1 / STEPS), call(count))));
}
