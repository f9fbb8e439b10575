/*
 * Turns touches and button taps into page changes of a list. A touch is judged only when it ends:
 * by its horizontal distance it becomes either a page turn or a click on a cell. For screens with
 * their own buttons, other functions hide the list's arrows and keep the buttons in step with the
 * current page.
 */
#include "ui/widgets/PageList.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Touch.h"
#include "ui/FloatingMsg.h"

void turnPagesBySwipes(Node &layer, ListView &list, SwipeOptions options)
{
	constexpr float MIN_SWIPE = 50;
	const auto began = [&layer](const Touch &touch) { return layer.canBeTouchedAt(touch.at); };
	// The list is held by reference, so it must live as long as this listener can be called.
	const auto ended = [&layer, &list, options](const Touch &touch) {
		if(touch.cancelled)
			return;
		const Vec2 position = layer.worldToLocal(touch.at);
		const bool endsBeside = position.x < 0 || position.x > layer.size().width;
		if(endsBeside && options.mustEndInside)
			return;

		const float swipe = position.x - layer.worldToLocal(touch.start).x;
		if(options.sound && std::abs(swipe) > MIN_SWIPE)
			the<SoundManager>().playFlipEffect();
		if(swipe > MIN_SWIPE)
			return list.prev_page();
		if(swipe < -MIN_SWIPE)
			return list.next_page();

		const int columns = list.m_parameters().repeat_x;
		// With 4 columns and a width of 400, x = 250 gives 2.5, so column 3; on page 2 that is
		// item 7.
		const int column = std::ceil(position.x / layer.size().width * columns); // from 1
		if(layer.containsPoint(touch.at) && column >= 1 && column <= columns)
			list.click_item((list.get_cur_page() - 1) * columns + column, false);
	};
	layer.addTouchListener({.began = began, .ended = ended});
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
	if(step > 0)
		list.next_page();
	else
		list.prev_page();
}

void autoDisablePageButtons(ListView &list, MenuItem &previous, MenuItem &next)
{
	hidePageArrows(list);
	const auto updateButtons = [&list, &previous, &next](double) {
		previous.setEnabled(list.get_cur_page() > 1);
		// The lower limit of 1 keeps this button disabled for an empty list, even if its current
		// page is 0.
		next.setEnabled(list.get_total_page() > std::max(1, list.get_cur_page()));
	};
	updateButtons(0);
	previous.everyFrame(updateButtons);
}

bool beginPageTurn(int currentPage, int step, int pageCount)
{
	the<SoundManager>().playFlipEffect();
	const int newPage = currentPage + step;
	// Step 1 from page 3 of 3 gives 4, so the message appears, although the sound has already
	// played.
	if(newPage >= 1 && newPage <= pageCount)
		return true;
	showFailMsg(text(step > 0 ? "common.the_last_page" : "common.the_first_page"));
	return false;
}
