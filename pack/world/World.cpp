/*
 * Registers the pictures of the world with the pack. Each sheet gets a path and a function that
 * returns its pictures, not the pictures themselves. Sheets that differ by people are made in a
 * loop, and the others follow one by one.
 */
#include "pack/core/Pack.h"
#include "pack/world/Fire.h"
#include "pack/world/Sector.h"
#include "pack/world/Shots.h"
#include "pack/world/Signs.h"

void addWorld(Pack& pack) {
    pack.group("world", "solid ships base world");
    struct Owner {
        People people;
        const char* key;
    };
    for (auto [people, key] :
         {Owner{People::Vur, "VUR"}, Owner{People::Zavovovudiv, "Zavovovudiv"}, Owner{People::Ziriraza, "Ziriraza"}}) {
        std::string name = key;
        // Captured by value: people and name end with this turn of the loop, so the function needs
        // its own copies to remain valid afterwards.
        pack.sheet("Sector/Starbase" + name, [=] { return drawSectorBases(people, name); });
        pack.sheet("Sector/Transgate" + name, [=] { return drawTransgate(people, name); });
    }
    pack.sheet("Sector/Objects", drawSectorObjects);
    pack.sheet("Sector/Shields", drawSectorShields);
    // sheet() gets a function without arguments here, so the lambda binds the name and the two
    // numbers. This also lets one drawExplosion() serve both sizes.
    pack.sheet("Effects/ExplosionLarge", [] { return drawExplosion("ExplosionLarge", 330, 30); });
    pack.sheet("Effects/ExplosionSmall", [] { return drawExplosion("ExplosionSmall", 150, 22); });
    pack.sheet("Effects/ShockWave", drawShockWave);
    pack.sheet("Effects/ShipDamage", drawShipDamage);
    pack.sheet("Effects/Hits", drawHits);
    pack.sheet("Effects/Shots", drawShots);
    pack.sheet("Effects/Shields", drawShields);
    pack.sheet("Effects/BaseShields", drawBaseShields);
    pack.sheet("Effects/Signs", drawSigns);
    pack.sheet("Effects/Bars", drawBars);
    pack.sheet("Effects/Thrusters", drawThrusters);
    pack.sheet("Effects/PhotonBurster", drawPhotonBurster);
    pack.sheet("Effects/DisintegratorArc", drawDisintegratorArc);
    pack.sheet("Effects/KineticPulser", drawKineticPulser);
}
