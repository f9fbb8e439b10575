/*
 * Keeps the latest progress reply from the server, each new one replacing the last, and looks up
 * single entries in it.
 */
#include "features/handbook/HandbookController.h"
#include "features/handbook/HandbookUI.h"
#include "net/GameSocket.h"

void HandbookController::start()
{
	the<Screens>().registerScreen<HandbookUI>();
	the<GameSocket>().on<HandbookProgress>([this](const HandbookProgress &reply) { handbookInfo = reply; });
}

void HandbookController::requestHandbookInfo()
{
	the<GameSocket>().send(RequestHandbookProgress{});
}

// The pointer leads into the stored reply, so don't keep it: the next reply overwrites the
// entries.
const DATA_HANDBOOK_INFO *HandbookController::getHandbookPowerInfoById(int index) const
{
	const auto &entries = handbookInfo.info;
	const auto entry = std::ranges::find_if(entries, [index](auto &info) { return info.index == index; });
	return entry == entries.end() ? nullptr : &*entry;
}
