/*
 * Looks pictures up in the library by name and remembers the missing names already logged, so that
 * one drawn again and again doesn't fill the log.
 */
#include "ui/kit/UIFactory.h"

#include <set>

#include "base/Log.h"
#include "base/PerClient.h"
#include "platform/Library.h"

namespace {

const Logger theLog("UIFactory");
PerClient<std::set<std::string>> missing;

}  // namespace

std::shared_ptr<Bitmap> UIFactory::getBitmapData(const std::string& name) {
    auto bitmap = Library::bitmap(name);
    if (!bitmap && missing->insert(name).second) theLog.error("There is no picture {}", name);
    return bitmap;
}

// Asks the library directly, so that a missing state isn't logged. "EditBtn" with "RO" tries
// "EditBtnROBMD", then "EditBtnUpBMD".
std::shared_ptr<Bitmap> UIFactory::getSkin(const std::string& skin, const char* state) {
    auto bitmap = Library::bitmap(skin + state + "BMD");
    return bitmap ? bitmap : getBitmapData(skin + "UpBMD");
}

std::shared_ptr<Image> UIFactory::getPanel(const std::string& name, const Rectangle& box) {
    auto image = make<Image>(getBitmapData(name));
    if (!box.empty()) image->setGridSize(box.width, box.height);
    image->move(box.x, box.y);
    return image;
}
