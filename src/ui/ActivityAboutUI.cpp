/*
 * Shows a text as a list of numbered rows on a sheet that fits its height to them. initUI hands
 * the constructor's arguments to update, which can be called again later with another text. The
 * options are applied before the rules are laid out, because a visible button leaves less room for
 * them.
 */
#include "ui/ActivityAboutUI.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Controls.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "ui/NodeTools.h"

namespace {
constexpr float RULE_INDENT = 52; // left margin of the text, with room for the numbered seal
constexpr float RULE_GAP = 18, TOP_MARGIN = 6;
constexpr const char *NUMBERS[] = {"一", "二", "三", "四", "五", "六", "七", "八", "九", "十"};

// Removes a number such as "3. " from the beginning of a rule. The seal shows the number instead.
std::string withoutNumber(const std::string &rule)
{
	// The position is 0 without a leading digit, and npos for an empty rule or one made up of
	// digits only. All of these stay unchanged. "12. Text" becomes "Text", while "3 days" is kept
	// because no dot follows the digit.
	const size_t numberEnd = rule.find_first_not_of("0123456789");
	const bool hasNumber = numberEnd > 0 && numberEnd != std::string::npos && rule[numberEnd] == '.';
	return hasNumber ? trim(rule.substr(numberEnd + 1)) : rule;
}

// One rule with its numbered seal, positioned by its upper left corner.
std::shared_ptr<Node> makeRule(const std::string &rule, size_t index, float width)
{
	constexpr Vec2 SEAL_POSITION{18, -13};
	auto row = std::make_shared<Node>();
	auto &label = row->addNew<Label>(rule, 20);
	label.setColor(INK);
	label.setWrapWidth(width - RULE_INDENT);
	label.setAnchor({0, 1});
	label.setPosition(RULE_INDENT, 0);

	// From the eleventh rule on there is no seal, but the text keeps its indent.
	if(index < std::size(NUMBERS)) {
		auto &seal = row->addNew<Sprite>("common_badge.png");
		seal.setScale(1.25f);
		seal.setPosition(SEAL_POSITION);
		auto &number = row->addNew<Label>(NUMBERS[index], TextStyle{.size = 17, .outline = 1});
		number.setPosition(SEAL_POSITION);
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
	// The callback is read at the time of the tap, so update can replace it. The local copy stays
	// valid even if the callback itself calls update, which overwrites the member.
	onButton("onMenuItem", [this] {
		if(const auto call = buttonCallback)
			call();
	});
	update(std::move(content), std::move(options));
}

void ActivityAboutUI::update(std::optional<std::string> content, std::optional<RulesOptions> options)
{
	// Without options, the title and the button stay as they are.
	if(options)
		applyOptions(*options);
	// Only a missing text is replaced by the default one. An empty string is not.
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
	float height = TOP_MARGIN;
	for(size_t i = 0; i < rules.size(); i++) {
		rows.push_back(makeRule(withoutNumber(rules[i]), i, width));
		// Each row but the first has a gap above it. Three rows of height 40 need 6 + 40 + 58 + 58
		// = 162.
		const float gap = i > 0 ? RULE_GAP : 0;
		height += rows.back()->size().height + gap;
	}
	// This must come before the content size is set, because it changes the view height that the
	// next line reads.
	resizeSheet(height);
	view.setContentSize({width, std::max(height, view.viewSize().height)});

	// Rows hang down from their upper edge and y grows upwards, so the layout starts at the top of
	// the content.
	float y = sheet.size().height - TOP_MARGIN;
	for(auto &row : rows) {
		row->setPosition(0, y);
		y -= row->size().height + RULE_GAP;
		sheet.add(row);
	}
	view.setOffset(view.minOffset());
}

// The sheet grows with its rules, up to a maximum height. Longer texts scroll.
void ActivityAboutUI::resizeSheet(float rulesHeight)
{
	constexpr float HEADER_HEIGHT = 66, FOOTER_HEIGHT = 44, BUTTON_HEIGHT = 66;
	constexpr float MIN_HEIGHT = 170, MAX_HEIGHT = 540;
	const bool hasButton = node("nodeMenu").visible();
	const float footerHeight = hasButton ? FOOTER_HEIGHT + BUTTON_HEIGHT : FOOTER_HEIGHT;

	// An even height keeps the edges on whole pixels.
	const float neededHeight = rulesHeight + HEADER_HEIGHT + footerHeight;
	// Rules of height 301 without a button need 301 + 66 + 44 = 411, which becomes 412.
	const float height = 2 * std::round(std::clamp(neededHeight, MIN_HEIGHT, MAX_HEIGHT) / 2);
	auto &sheet = node<Panel>("bg");
	sheet.setSize({sheet.size().width, height});

	const float middle = sheet.position().y, top = middle + height / 2, bottom = middle - height / 2;
	node("nodeHead").setY(top);
	node("nodeMenu").setY(bottom + 62);
	auto &view = node<ScrollView>("labelContent");
	// The view gets what the header and footer leave. At the maximum height with a button, that is
	// 540 - 66 - 110 = 364, and taller rules have to scroll.
	view.setViewSize({view.viewSize().width, height - HEADER_HEIGHT - footerHeight});
	view.setY(bottom + footerHeight);
}
