#pragma once

// Handles the server's messages about what fighters do and suffer: where they walk, how they strike, who dies.
void subscribeToFighterMessages();
