#pragma once
#include "ui/Screen.h"

// Beside the rules: a title, and a button that leads on. What is left out stays as the layout has it, but for the
// button, which only shows when it has something to do.
struct RulesOptions {
	std::string title;
	std::function<void()> onMenuItem;
	std::string menuItemTitle;
	std::optional<bool> isEnabled;
};

// The rules of any feature, each line a rule of its own:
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
