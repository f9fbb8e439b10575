/*
 * Chooses what an event's page shows. showActivityPage first looks for a function that fills the
 * whole page for this template. If there is none, it shows the description and the buttons, and
 * lets a function chosen by the page kind fill the space between them. The buttons come from
 * listPageButtons, and their order decides which one gets the layout's large button. Offers get
 * only description, buttons and picture.
 */
#include "features/activity/ActivityPages.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityWays.h"
#include "ui/widgets/HtmlText.h"

namespace {
struct PageContent {
	// An ActivityKind in the first table and a PageKind in the second. The numbers overlap: 5 is
	// loginDays in one and draws in the other, so the tables can't be merged.
	int id;
	void (*show)(ActivityPage &page);
	bool keepsPicture = false; // whether the event's picture stays visible behind the page's content
};
constexpr PageContent BY_EVENT_KIND[] = {
	// the ids are of type ActivityKind
	{ActivityKind::firstRecharge, showFirstRecharge},
	{ActivityKind::mergedFirstRecharge, showFirstRecharge},
	{ActivityKind::fund, showFund},
	{ActivityKind::boxHunt, showBoxHunt},
	{ActivityKind::riverLamps, showRiverLamps},
	{ActivityKind::monthCard, showMonthCard},
};
constexpr PageContent BY_PAGE_KIND[] = {
	{PageKind::progress, showProgressRewardTiers},		  {PageKind::ranking, showRanking},
	{PageKind::ownNumber, showPlayerCounter, true},		  {PageKind::draws, showDrawRewardTiers},
	{PageKind::composing, showStoneComposingRewardTiers},
};

const PageContent *findPageContent(std::span<const PageContent> contents, int id)
{
	// The result points into one of the constant tables, so it stays valid. It is null if the id
	// has no entry.
	const auto it = std::ranges::find(contents, id, &PageContent::id);
	return it == contents.end() ? nullptr : &*it;
}

// Shows the buttons in a row, aligned to the right. The layout has one main button, "btnGo", and smaller ones with a
// number: "btnGo1" and so on.
void showPageButtons(Layout &form, const std::vector<PageButton> &pageButtons)
{
	constexpr float GAP = 14;
	// The right edge of the next button. With a width of 600 and a first button of 160, that
	// button's centre is at 520 and the next edge at 600 - 160 - 14 = 426.
	float right = form.node("nodePart").size().width;
	int smallButtons = 0;
	for(auto &pageButton : pageButtons) {
		// Only the first button can be the main one. If it is secondary, "btnGo" stays unused and
		// the numbering starts with "btnGo1".
		const bool isMainButton = &pageButton == &pageButtons.front() && !pageButton.isSecondary;
		std::string suffix;
		if(!isMainButton) {
			smallButtons++;
			suffix = std::to_string(smallButtons);
		}

		auto &button = form.node<MenuItem>("btnGo" + suffix);
		button.setVisible(true);
		button.setX(right - button.size().width / 2);
		right -= button.size().width + GAP;
		form.node<Label>("ttfGo" + suffix).setText(pageButton.label);
		// The action is copied, because the list of buttons is gone by the time of the tap. It may
		// be empty, and then the tap only makes a sound.
		button.onTap = [onTap = pageButton.onTap](int, MenuItem &) {
			the<SoundManager>().playButtonClickEffect();
			callIfSet(onTap);
		};
	}
}

// Shows the description and the buttons. Returns the space between them, which contains a picture.
Node &showDescription(TitledPage &page, const std::string &description, const std::vector<PageButton> &buttons)
{
	constexpr float GAP = 12;
	Layout &form = page.addLayout("ui/showActivities/event");
	Node &top = form.node("nodeDesc");
	Node &middle = form.node("nodePart");
	const auto &descriptionText = top.addNew<HtmlText>(
		Markup(description), HtmlTextOptions{.line_size = {middle.size().width, 26}, .paper = true, .size = 18});
	showPageButtons(form, buttons);

	const float lowerEdge = buttons.empty() ? 0 : form.node("btnGo").boundsInParent().top() + GAP;
	// The position must be set before the size, which is measured from it. With the upper edge at
	// 308 and the lower one at 72, the height is 236.
	middle.setY(lowerEdge);
	const float upperEdge = top.position().y - descriptionText.size().height - GAP;
	middle.setSize({middle.size().width, upperEdge - middle.position().y});
	return middle;
}
}

void showActivityPage(ActivityPage &page)
{
	if(const PageContent *wholePage = findPageContent(BY_EVENT_KIND, page.act.act_temp_id))
		return wholePage->show(page);

	Node &middle = showDescription(page, page.about.desc, listPageButtons(page.act));
	const PageContent *content = findPageContent(BY_PAGE_KIND, page.about.act_type);
	// An event with another page kind keeps its description, buttons and picture.
	if(!content)
		return;
	// The picture has to go before the content is added, since this removes everything in the
	// space.
	if(!content->keepsPicture)
		middle.removeChildren();
	// The content functions take their room from contentArea(), so it must be limited to the
	// middle first. Otherwise they would cover the description.
	page.setContentArea(middle);
	content->show(page);
}

void showOfferDescription(TitledPage &page, const ActivityRow &offer)
{
	showDescription(page, offer.desc, listPageButtons(offer));
}
