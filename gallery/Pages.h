#pragma once
#include <memory>

class Container;
class Context;

// A page fills 1050 by 700 units.
std::shared_ptr<Container> shapesPage();
std::shared_ptr<Container> picturesPage();
std::shared_ptr<Container> textPage();
std::shared_ptr<Container> inputPage();
std::shared_ptr<Container> filtersPage();
std::shared_ptr<Container> containersPage();
std::shared_ptr<Container> movementPage();
std::shared_ptr<Container> soundPage();
std::shared_ptr<Container> cardPage();

// Pages with parts of the game need the game's files:
//     gallery --page build/pack/page.json
void bindGame(Context& context);
// Calls `fill` when the game's files have been loaded.
std::shared_ptr<Container> gamePage(void (*fill)(Container& page, Context& context));
std::shared_ptr<Container> worldPage();
std::shared_ptr<Container> kitPage();
std::shared_ptr<Container> purchasesPage();
