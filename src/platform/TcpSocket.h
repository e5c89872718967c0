#pragma once
#include "platform/Network.h"

// The real socket. It reads on a thread of its own, and no faster than the client takes what has come.
std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port);

// For a server: a connection that was accepted, as the system knows it.
std::shared_ptr<Socket> takeTcpSocket(int handle);
