#pragma once
#include "net/messages/pt_30.h"
#include <memory>

class Alert;

// Asks the player who has reached a city: fight against its governor, pay the toll, take a share of the guild's
// donations, or go on.
std::shared_ptr<Alert> createCityAlert(const BoardCity &city);
