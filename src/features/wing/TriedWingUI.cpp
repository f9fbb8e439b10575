#include "features/wing/TriedWingUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/guide/GuideManager.h"
#include "features/wing/WingController.h"
#include "features/wing/WingEvents.h"

namespace {
using GuideId::GUIDE_TRIAL_WING;
constexpr GuidePoint POINTS[] = {{GUIDE_TRIAL_WING, 3, "btnAction", {144, 45}, "commonnew_jiugonggeanniu_Normal.png"},
								 {GUIDE_TRIAL_WING, 4, "btnClose", {60, 60}, "commonnew_guangbianniu_Normal.png"}};
constexpr GuideReport REPORTS[] = {{GUIDE_TRIAL_WING, 2}, {GUIDE_TRIAL_WING, 4, GuideReport::GONE}};
}

TriedWingUI::TriedWingUI()
{
	auto &wings = the<WingController>();
	if(wings.getTriedStatus() == TriedStatus::ended)
		the<Event>().Trigger(ON_TRIED_WING_ICON);
	wings.setOpenWingUIFlag(false);
}

std::vector<int> TriedWingUI::onPullData()
{
	the<WingController>().query_tried_wing();
	return awaits<SCMD28007>();
}

void TriedWingUI::initUI()
{
	onButton("menuItemOnBtnClick", [this] { onAddDelTriedWing(); });
}

void TriedWingUI::refresh()
{
	const int status = the<WingController>().getTriedStatus();
	node<Label>("ttfAction").setText(text("wing.tried_status_" + std::to_string(status)));
	node("nodeEnded").setVisible(status == TriedStatus::ended);
}

std::span<const GuidePoint> TriedWingUI::guidePoints() const
{
	return POINTS;
}
std::span<const GuideReport> TriedWingUI::guideReports() const
{
	return REPORTS;
}

void TriedWingUI::onAddDelTriedWing()
{
	switch(the<WingController>().getTriedStatus()) {
	case TriedStatus::offered:
		the<GuideManager>().finishStep(GUIDE_TRIAL_WING, 3);
		return the<WingController>().add_tried_wing();
	case TriedStatus::taken:
	case TriedStatus::ended: the<Screens>().show("RechargeUI"); return;
	default: return;
	}
}
