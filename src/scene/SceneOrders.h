#pragma once

// What the server says of those who stand in the scene: where they walk, how they strike, who falls. Of whom it speaks
// but who isn't there, nothing happens.
void listenForOrders();
