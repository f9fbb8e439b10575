#include "ui/widgets/PageList.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Touch.h"
#include "ui/FloatingMsg.h"

namespace {
constexpr float SWIPE = 50;
}

void turnPagesBySwipes(Node &layer, ListView &list)
{
	const auto ended = [&layer, &list](const Touch &touch) {
		if(touch.cancelled)
			return;
		const Vec2 at = layer.worldToLocal(touch.at);
		const float swiped = at.x - layer.worldToLocal(touch.start).x;
		if(swiped > SWIPE)
			return list.prev_page();
		if(swiped < -SWIPE)
			return list.next_page();
		const int columns = list.m_parameters().repeat_x;
		const int column = std::ceil(at.x / layer.size().width * columns);
		if(layer.containsPoint(touch.at) && column >= 1 && column <= columns)
			list.click_item((list.get_cur_page() - 1) * columns + column, false);
	};
	layer.addTouchListener(
		{.began = [&layer](const Touch &touch) { return layer.canBeTouchedAt(touch.at); }, .ended = ended});
}

void hidePageArrows(ListView &list)
{
	for(Node *part : list.children())
		if(part->name == "marks")
			part->setVisible(false);
}

void turnPage(ListView &list, int step)
{
	the<SoundManager>().playFlipEffect();
	step > 0 ? list.next_page() : list.prev_page();
}

void autoDisablePageButtons(ListView &list, MenuItem &previous, MenuItem &next)
{
	hidePageArrows(list);
	const auto show = [&list, &previous, &next](double) {
		previous.setEnabled(list.get_cur_page() > 1);
		next.setEnabled(list.get_total_page() > std::max(1, list.get_cur_page()));
	};
	show(0);
	previous.everyFrame(show);
}

bool checkPageExists(int currentPage, int step, int pageCount)
{
	the<SoundManager>().playFlipEffect();
	const int to = currentPage + step;
	if(to >= 1 && to <= pageCount)
		return true;
	showFailMsg(text(step > 0 ? "common.the_last_page" : "common.the_first_page"));
	return false;
}
