#pragma once

// Account, connection and session.
class LoginController {
public:
	void notifyDeviceActivation(); // tells the operations server that this device runs the game

private:
	bool notifying = false;
};
