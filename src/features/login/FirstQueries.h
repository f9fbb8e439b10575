#pragma once

void sendFirstQueries(); // sends the initial requests of all features when play begins, also after a reconnect
