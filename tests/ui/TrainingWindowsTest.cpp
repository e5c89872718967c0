#include <doctest/doctest.h>

#include <algorithm>

#include "model/mission/MissionInfoVO.h"
#include "model/prototype/PrototypeModel.h"
#include "service/language/Localization.h"
#include "tests/ui/Windows.h"
#include "ui/fte/FTEDialogueView.h"
#include "ui/fte/FTETipView.h"

namespace {

// What takes the most room in the language that is spoken.
std::string longestLine() {
    std::string longest;
    for (const auto& step : PrototypeModel::instance().getFTEStepsByPlatform("Browser")) {
        const std::string& line = Localization::getString(step->getValue("dialogString").text());
        if (line.size() > longest.size()) longest = line;
    }
    return longest;
}

}  // namespace

TEST_CASE("windows of the training") {
    lookThrough({[] { return showView<FTETipView>(); },
                 [] {
                     auto info = make<MissionInfoVO>();
                     info->addDialog(longestLine());
                     info->addTitle("Zido", 0xFFB128);
                     info->addImages("", "", "ZIDO_Smile.png");
                     info->currentProgress = 65;
                     info->progressRequired = 66;
                     return showView<FTEDialogueView>([&](auto& view) {
                         view.tell(info, "");
                         view.setNextButtonEnabled(true);
                     });
                 }});
}
