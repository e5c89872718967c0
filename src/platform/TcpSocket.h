#pragma once
#include "platform/Network.h"

// The real socket. It reads on a thread of its own, and no faster than the client takes what has come.
std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port);
