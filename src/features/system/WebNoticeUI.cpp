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
	const Size frame = theatre.windowSize(), seen = theatre.visibleSize();
	const float scale = the<GameMgr>().getScaleFactor();
	const float sx = scale * frame.width / seen.width, sy = scale * frame.height / seen.height;
	const Rect place = getNodeWorldSpaceRect(node("sprContent"));
	const Vec2 corner = theatre.toTopLeftOrigin({place.x, place.y + place.height});
	const int x = std::lround(frame.width / 2 - (seen.width / 2 - corner.x) * sx);
	const int y = std::lround(frame.height / 2 - (seen.height / 2 - corner.y) * sy);
	const int width = std::lround(place.width * sx), height = std::lround(place.height * sy);
	ccinfo("x=%d, y=%d, width=%d, height=%d", x, y, width, height);
	the<PlatformSdk>().open_web_view(x, y, width, height, url);
}

void WebNoticeUI::destroy(bool)
{
	the<PlatformSdk>().close_web_view();
}
