#pragma once
#include "ui/Screen.h"

// Optional parts of the rules dialog besides the rules. An empty title or caption keeps the layout's text. The button
// is hidden if it has no callback.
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
	void write(const std::string &content);
	void offer(const RulesOptions &options);
	void fit(float height);

	std::optional<std::string> content;
	std::optional<RulesOptions> options;
	std::function<void()> go;
};
