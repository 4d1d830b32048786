#pragma once

// Plain sockets on loopback, for servers that do what no proper one does.
namespace Loopback {

int Connect(int port);
// On any free port.
int Listen(int& port);

}  // namespace Loopback
