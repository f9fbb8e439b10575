#include "features/system/WebNoticeUI.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"

// The phone needs the page's position in pixels of the window. The dialog isn't scaled yet, so include its final scale.
void WebNoticeUI::initUI()
{
	const auto &theatre = the<Theatre>();
	const Size window = theatre.windowSize(); // in pixels
	const Size stage = theatre.visibleSize(); // in the units of the layout
	const float dialogScale = the<GameMgr>().getScaleFactor();
	const float scaleX = dialogScale * window.width / stage.width, scaleY = dialogScale * window.height / stage.height;

	// The dialog grows around the middle of the window.
	const Rect content = getNodeWorldSpaceRect(node("sprContent"));
	const Vec2 corner = theatre.toTopLeftOrigin({content.x, content.y + content.height});
	const int x = std::lround(window.width / 2 - (stage.width / 2 - corner.x) * scaleX);
	const int y = std::lround(window.height / 2 - (stage.height / 2 - corner.y) * scaleY);
	const int width = std::lround(content.width * scaleX), height = std::lround(content.height * scaleY);
	ccinfo("x=%d, y=%d, width=%d, height=%d", x, y, width, height);
	the<PlatformSdk>().open_web_view(x, y, width, height, url);
}

void WebNoticeUI::destroy(bool)
{
	the<PlatformSdk>().close_web_view();
}
