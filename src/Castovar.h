#pragma once

class Context;

// The client's beginning: everything else follows from its first event.
void startCastovar(Context& context);
