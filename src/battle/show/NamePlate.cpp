#include "battle/show/NamePlate.h"
#include "config/tables/TitleCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "ui/widgets/Palette.h"
#include <utility>

NamePlate::NamePlate() : mNameTtf(addNew<Label>("", TextStyle{.size = 20, .outline = 2}))
{
	setNameColor(Color::WHITE);
	mNameTtf.setAnchor({0.5f, 0});
}

void NamePlate::setName(const std::string &name, std::optional<Rgb> color)
{
	mNameTtf.setText(name);
	if(color)
		setNameColor(*color);
}

void NamePlate::setNameColor(Rgb pure)
{
	mNameTtf.setColor(colorOnDarkBackground(pure));
}

bool NamePlate::showTitle(int titleId)
{
	if(titleId == 0) { // no title, for example because it has expired
		if(title)
			std::exchange(title, nullptr)->remove();
		return true;
	}
	const TitleRow *row = the<TitleCfg>().get(titleId);
	if(!row || !row->res_id)
		return false;
	for(const char *sheet : {"ui/chenghao", "ui/chenghao_1"})
		the<Frames>().addSheet(sheet);
	const FramePtr picture = the<Frames>().find(std::to_string(row->res_id) + ".png");
	if(!picture)
		return false;
	if(!title) {
		title = &addNew<Sprite>();
		title->setAnchor({0.5f, 0});
		title->setPosition(0, lifted + lineHeight(mNameTtf.style()));
	}
	title->setFrame(picture);
	return true;
}

Size NamePlate::totalSize() const
{
	const Size name = mNameTtf.size();
	return title ? Size{std::max(name.width, title->size().width), name.height + title->size().height} : name;
}

void NamePlate::setOffsetAndVisibility(float offset, bool isShown)
{
	constexpr double RISE = 0.15; // seconds of the movement
	const float step = offset - std::exchange(lifted, offset);
	for(Node *it : std::initializer_list<Node *>{&mNameTtf, title}) {
		if(!it)
			continue;
		it->setVisible(isShown);
		if(step == 0)
			continue;
		it->stopActions();
		it->run(moveTo(RISE, {0, offset + (it == title ? lineHeight(mNameTtf.style()) : 0)}));
	}
}
