#pragma once
#include "net/messages/pt_13.h"

// The player's generals. He has none yet.
class GeneralController {
public:
	const DATA_GENERAL_INFO *get_general_info(int /*id*/) const { return nullptr; } // null when he lacks him
	bool isGeneralCanUpStar(int /*id*/) const { return false; }						// or can be won
};
