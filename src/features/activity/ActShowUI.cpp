/*
 * Copies the offer's row out of the screen's argument, then shows its title as plain text and its
 * description as markup.
 */
#include "features/activity/ActShowUI.h"
#include "engine/Label.h"
#include "ui/widgets/HtmlText.h"

ActShowUI::ActShowUI(const ScreenArg &arg)
{
	if(const auto *row = arg.recordAs<ActivityRow>())
		offer = *row;
}

void ActShowUI::initUI()
{
	node<Label>("ttfTitle").setText(offer.title);
	node("nodeContent")
		.addNew<HtmlText>(Markup(offer.desc), HtmlTextOptions{.line_size = {480, 32}, .paper = true, .size = 20});
}
