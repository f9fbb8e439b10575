#include "ui/ActivityAboutUI.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Controls.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "ui/NodeTools.h"

namespace {
// INDENT: left margin of the text. GAP: between two rules. EDGE: above the first rule.
constexpr float INDENT = 52, GAP = 18, EDGE = 6;
constexpr const char *NUMBERS[] = {"一", "二", "三", "四", "五", "六", "七", "八", "九", "十"};

// Removes a number such as "3. " from the beginning of a rule. The seal shows the number instead.
std::string withoutNumber(const std::string &rule)
{
	const size_t digits = rule.find_first_not_of("0123456789");
	return digits > 0 && digits != std::string::npos && rule[digits] == '.' ? trim(rule.substr(digits + 1)) : rule;
}

// One rule with its numbered seal, positioned by its upper left corner.
std::shared_ptr<Node> makeRule(const std::string &rule, size_t index, float width)
{
	auto row = std::make_shared<Node>();
	auto &label = row->addNew<Label>(rule, 20);
	label.setColor(INK);
	label.setWrapWidth(width - INDENT);
	label.setAnchor({0, 1});
	label.setPosition(INDENT, 0);
	if(index < std::size(NUMBERS)) {
		auto &seal = row->addNew<Sprite>("common_badge.png");
		seal.setScale(1.25f);
		seal.setPosition(18, -13);
		auto &number = row->addNew<Label>(NUMBERS[index], TextStyle{.size = 17, .outline = 1});
		number.setPosition(18, -13);
	}
	row->setSize({width, label.size().height});
	return row;
}
}

ActivityAboutUI::ActivityAboutUI(std::optional<std::string> content, std::optional<RulesOptions> options)
	: content(std::move(content)), options(std::move(options))
{
}

void ActivityAboutUI::initUI()
{
	onButton("onMenuItem", [this] {
		if(const auto call = buttonCallback)
			call();
	});
	update(std::move(content), std::move(options));
}

void ActivityAboutUI::update(std::optional<std::string> content, std::optional<RulesOptions> options)
{
	if(options)
		applyOptions(*options);
	showRules(content ? *content : text("about_dragon_boat_festival_activity"));
}

void ActivityAboutUI::applyOptions(const RulesOptions &options)
{
	if(!options.title.empty()) {
		node<Label>("labelTitle").setText(options.title);
		fitPanelToTitle(node<Panel>("plaque"), node<Label>("labelTitle"));
	}
	buttonCallback = options.onMenuItem;
	node("nodeMenu").setVisible(bool(buttonCallback));
	if(!options.menuItemTitle.empty())
		node<Label>("labelMenuItemTitle").setText(options.menuItemTitle);
	if(options.isEnabled)
		node<MenuItem>("menuItem").setEnabled(*options.isEnabled);
}

void ActivityAboutUI::showRules(const std::string &content)
{
	auto &view = node<ScrollView>("labelContent");
	const float width = view.viewSize().width;
	const auto rules = split(content, "\n");
	Node &sheet = view.container();
	sheet.removeChildren();
	std::vector<std::shared_ptr<Node>> rows;
	float height = EDGE;
	for(size_t i = 0; i < rules.size(); i++) {
		rows.push_back(makeRule(withoutNumber(rules[i]), i, width));
		height += rows.back()->size().height + (i ? GAP : 0);
	}
	resizeSheet(height);
	view.setContentSize({width, std::max(height, view.viewSize().height)});
	float y = sheet.size().height - EDGE;
	for(auto &row : rows) {
		row->setPosition(0, y);
		y -= row->size().height + GAP;
		sheet.add(row);
	}
	view.setOffset(view.minOffset());
}

// The sheet grows with its rules, up to a maximum height. Longer texts scroll.
void ActivityAboutUI::resizeSheet(float rulesHeight)
{
	constexpr float HEAD = 66, FOOT = 44, LEAST = 170, MOST = 540;
	const float below = node("nodeMenu").visible() ? FOOT + 66 : FOOT;
	auto &sheet = node<Panel>("bg");
	// An even height keeps the edges on whole pixels.
	const float all = 2 * std::round(std::clamp(rulesHeight + HEAD + below, LEAST, MOST) / 2);
	sheet.setSize({sheet.size().width, all});
	const float middle = sheet.position().y, top = middle + all / 2, bottom = middle - all / 2;
	node("nodeHead").setY(top);
	node("nodeMenu").setY(bottom + 62);
	auto &view = node<ScrollView>("labelContent");
	view.setViewSize({view.viewSize().width, all - HEAD - below});
	view.setY(bottom + below);
}
