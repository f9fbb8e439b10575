/*
 * Builds addresses by appending a fixed path, and for the activation also a query, to the server
 * named in the settings.
 */
#include "app/Operations.h"
#include "config/GameCfg.h"
#include "core/Texts.h"
#include "engine/Runtime.h"

std::string deviceActivationUrl(const std::string &deviceId, const std::string &pushId)
{
	const auto &cfg = the<GameCfg>();
	if(cfg.operations_server.empty())
		return {};
	// The values are encoded before they are joined, so that a "&" inside an id can't start
	// another parameter.
	return cfg.operations_server + "/omintf/device_activation.php?" +
		   table_to_url_string({{"device_id", urlencode(deviceId)},
								{"jpush_registration_id", urlencode(pushId)},
								{"platform", urlencode(cfg.platform)},
								{"channel", urlencode(cfg.channel)}});
}

std::string diagnosticUrl()
{
	const std::string &server = the<GameCfg>().operations_server;
	return server.empty() ? server : server + "/omintf/log_diagnostic.php";
}
