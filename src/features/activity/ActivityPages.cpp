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
};
constexpr Page BY_TEMPLATE[] = {
	{ActivityKind::fund, showFund},
};
constexpr Page BY_KIND[] = {
	{2, showProgress},
	{4, showOwnNumber},
	{5, showDraws},
	{6, showComposing},
};

const Page *find(std::span<const Page> pages, int which)
{
	const auto it = std::ranges::find(pages, which, &Page::which);
	return it == pages.end() ? nullptr : &*it;
}

// What it is about, and the ways to it. Returns the room between them, with a picture.
Node &describe(ActivityPoster &page, const std::string &words, const std::vector<Way> &ways)
{
	constexpr float GAP = 12;
	Layout &form = page.load("ui/showActivities/event");
	Node &top = form.node("nodeDesc"), &part = form.node("nodePart");
	const auto &desc = top.make<HtmlText>(
		Markup(words), HtmlTextOptions{.line_size = {part.size().width, 26}, .paper = true, .size = 18});
	for(size_t i = 0; i < MOST_WAYS; i++) {
		const std::string number = std::to_string(i + 1);
		auto &button = form.node<MenuItem>("btnGo" + number);
		button.setVisible(i < ways.size());
		if(i >= ways.size())
			continue;
		form.node<Label>("ttfGo" + number).setText(ways[i].label);
		button.onTap = [go = ways[i].go](int, MenuItem &) {
			the<SoundManager>().playButtonClickEffect();
			fire(go);
		};
	}
	part.setY(ways.empty() ? 0 : form.node("btnGo1").box().top() + GAP);
	part.setSize({part.size().width, top.position().y - desc.size().height - GAP - part.position().y});
	return part;
}
}

void showActivityPage(ActivityPage &page)
{
	if(const Page *own = find(BY_TEMPLATE, page.act.act_temp_id))
		return own->show(page);
	Node &part = describe(page, page.about.desc, waysOf(page.act));
	const Page *kind = find(BY_KIND, page.about.act_type);
	if(!kind)
		return;
	part.removeAll();
	page.setRoom(part);
	kind->show(page);
}

void showStandingOffer(ActivityPoster &page, const ActivityRow &offer)
{
	describe(page, offer.desc, waysOf(offer));
}
