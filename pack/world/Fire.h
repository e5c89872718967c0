#pragma once
#include "pack/core/Pack.h"

// Explosions, smoke and sparks, as animations at 30 pictures a second.
Pack::Pictures drawExplosion(const std::string& name, int size, int frames);
Pack::Pictures drawShockWave();
Pack::Pictures drawShipDamage();  // fire and smoke that go on
Pack::Pictures drawHits();
