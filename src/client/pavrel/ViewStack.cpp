#include "pavrel/ViewStack.h"

#include "base/PerClient.h"
#include "platform/Stage.h"

Container& layer(ViewEnum type) {
    static PerClient<std::vector<std::shared_ptr<Container>>> layers;
    // the layers lie beneath the debug console, which exists already
    while (layers->size() <= std::size_t(ViewEnum::ERROR)) {
        int above = layers->empty() ? 0 : stage().childIndex(*layers->back()) + 1;
        layers->push_back(stage().addChildAt(make<Container>(), above));
    }
    return *(*layers)[std::size_t(type)];
}
