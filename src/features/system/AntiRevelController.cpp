/*
 * Shows a warning when the server reports certain playing times, and sends the store's answer
 * about the player's age to the server.
 */
#include "features/system/AntiRevelController.h"
#include "core/MultiLang.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/AlertManager.h"

namespace {
struct Warning {
	int type; // time played, in quarters of an hour
	const char *content;
};
constexpr Warning WARNINGS[] = {{12, "antirevel.content0"},
								{14, "antirevel.content1"},
								{16, "antirevel.content0"},
								{18, "antirevel.content1"},
								{20, "antirevel.content2"}};
}

void AntiRevelController::start()
{
	the<GameSocket>().on<PlayTimeReached>([](const PlayTimeReached &message) {
		// Dividing by 4.0 keeps fractions: type 14 gives 3.5 hours. Types that aren't in the table
		// show nothing.
		const double hoursPlayed = message.type / 4.0;
		for(auto &warning : WARNINGS) {
			if(warning.type == message.type)
				showAlert(AlertOK{
					.title = text("antirevel.title"), .content = text(warning.content, hoursPlayed), .inFights = true});
		}
	});
}

void AntiRevelController::update_idcard_state()
{
	// Without an answer from the store, nothing is sent.
	if(sdk_anti_addiction_state)
		the<GameSocket>().send(ReportIdentityState{static_cast<uint8_t>(*sdk_anti_addiction_state)});
}
