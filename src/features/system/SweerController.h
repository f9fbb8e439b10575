#pragma once
#include <string>

// Reports errors to the game server and failures of the network to the operations server. None is sent yet.
class SweerController {
public:
	void curl_report_diagnostic_log(const std::string & /*type*/, const std::string & /*content*/) {}
};
