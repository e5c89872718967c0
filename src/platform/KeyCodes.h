#pragma once

// The game's code of a key, by what SDL says of it; 0: a key without one.
int keyCodeOf(int scancode, int keycode, bool numLock);
