#pragma once

void sendFirstQueries(); // what the features ask the server when play begins, also after each reconnect
