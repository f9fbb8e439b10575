#include "features/activity/ActivityPages.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityWays.h"
#include "ui/widgets/HtmlText.h"

namespace {
struct Page {
	int which;
	void (*show)(ActivityPage &page);
	bool pictured = false; // whether the event's picture stays visible behind the page's content
};
constexpr Page BY_TEMPLATE[] = {
	{ActivityKind::firstRecharge, showFirstRecharge},
	{ActivityKind::mergedFirstRecharge, showFirstRecharge},
	{ActivityKind::fund, showFund},
	{ActivityKind::boxHunt, showBoxHunt},
	{ActivityKind::riverLamps, showRiverLamps},
	{ActivityKind::monthCard, showMonthCard},
};
constexpr Page BY_KIND[] = {
	{PageKind::progress, showProgressRewardTiers},		  {PageKind::ranking, showRanking},
	{PageKind::ownNumber, showPlayerCounter, true},		  {PageKind::draws, showDrawRewardTiers},
	{PageKind::composing, showStoneComposingRewardTiers},
};

const Page *find(std::span<const Page> pages, int which)
{
	const auto it = std::ranges::find(pages, which, &Page::which);
	return it == pages.end() ? nullptr : &*it;
}

// Shows the buttons in a row, aligned to the right.
void showPageButtons(Layout &form, const std::vector<PageButton> &ways)
{
	constexpr float GAP = 14;
	float right = form.node("nodePart").size().width;
	int others = 0;
	for(auto &way : ways) {
		const bool matters = &way == &ways.front() && !way.isSecondary;
		const std::string number = matters ? "" : std::to_string(++others);
		auto &button = form.node<MenuItem>("btnGo" + number);
		button.setVisible(true);
		button.setX(right - button.size().width / 2);
		right -= button.size().width + GAP;
		form.node<Label>("ttfGo" + number).setText(way.label);
		button.onTap = [go = way.onTap](int, MenuItem &) {
			the<SoundManager>().playButtonClickEffect();
			callIfSet(go);
		};
	}
}

// Shows the description and the buttons. Returns the space between them, which contains a picture.
Node &showDescription(TitledPage &page, const std::string &words, const std::vector<PageButton> &ways)
{
	constexpr float GAP = 12;
	Layout &form = page.addLayout("ui/showActivities/event");
	Node &top = form.node("nodeDesc"), &part = form.node("nodePart");
	const auto &desc = top.addNew<HtmlText>(
		Markup(words), HtmlTextOptions{.line_size = {part.size().width, 26}, .paper = true, .size = 18});
	showPageButtons(form, ways);
	part.setY(ways.empty() ? 0 : form.node("btnGo").boundsInParent().top() + GAP);
	part.setSize({part.size().width, top.position().y - desc.size().height - GAP - part.position().y});
	return part;
}
}

void showActivityPage(ActivityPage &page)
{
	if(const Page *own = find(BY_TEMPLATE, page.act.act_temp_id))
		return own->show(page);
	Node &part = showDescription(page, page.about.desc, listPageButtons(page.act));
	const Page *kind = find(BY_KIND, page.about.act_type);
	if(!kind)
		return;
	if(!kind->pictured)
		part.removeChildren();
	page.setContentArea(part);
	kind->show(page);
}

void showOfferDescription(TitledPage &page, const ActivityRow &offer)
{
	showDescription(page, offer.desc, listPageButtons(offer));
}
