#pragma once
#include <memory>

class Container;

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
