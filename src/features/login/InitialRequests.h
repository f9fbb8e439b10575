#pragma once

void sendInitialRequests(); // sends the initial requests of all features when play begins, also after a reconnect
