#pragma once
#include "ui/Screen.h"

// A frame for a web page of the operator, which the phone draws over the game.
class WebNoticeUI : public Screen<WebNoticeUI> {
public:
	static constexpr const char *NAME = "WebNoticeUI";

	explicit WebNoticeUI(std::string url) : url(std::move(url)) {}

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	const std::string url;
};
