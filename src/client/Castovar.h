#pragma once

class Context;

// Starts the client: reads the settings of the host page, and sends the event from which everything else follows.
void startCastovar(Context& context);
