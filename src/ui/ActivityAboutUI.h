#pragma once
#include "ui/Screen.h"

// The title of the rules dialog, and a button below the rules. For an empty text, the dialog shows the text from its
// layout. Without a callback, the button is hidden.
struct RulesOptions {
	std::string title;
	std::function<void()> onMenuItem;
	std::string menuItemTitle;
	std::optional<bool> isEnabled;
};

// A dialog with the rules of any feature. Each line of the text is one rule:
//
//	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_abyss")); });
class ActivityAboutUI : public Screen<ActivityAboutUI> {
public:
	static constexpr const char *NAME = "ActivityAboutUI";

	explicit ActivityAboutUI(std::optional<std::string> content = {}, std::optional<RulesOptions> options = {});
	void initUI() override;
	void update(std::optional<std::string> content, std::optional<RulesOptions> options = {});

private:
	void showRules(const std::string &content);
	void applyOptions(const RulesOptions &options);
	void resizeSheet(float rulesHeight);

	std::optional<std::string> content;
	std::optional<RulesOptions> options;
	std::function<void()> buttonCallback;
};
