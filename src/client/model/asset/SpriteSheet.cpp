/*
 * Turns an atlas into textures sorted by label and number, and lets a pack search several sheets
 * as if they were one. Frames enter a sheet through init() or addFrame(), and both mark it as
 * built. A pack holds its frames back until all its sheets are built, so a caller who asks too
 * early gets the same empty list as one who asks for an unknown label.
 */
#include "model/asset/SpriteSheet.h"

#include <algorithm>

#include "base/Numbers.h"
#include "platform/Xml.h"
#include "util/TimeLog.h"

void SpriteSheet::init(const std::shared_ptr<Bitmap>& image, const Xml* atlas) {
    _built = true;
    if (!image || !atlas) return;
    TimeLog::startTimeLog(TimeLogEnum::SPRITESHEET_PARSE, url);
    Texture sheet(image);
    for (const Xml* entry : atlas->named("SubTexture")) {
        // "Label^3" becomes frame 3 of "Label". Without a mark the index is 0, and substr(0, npos)
        // below keeps the whole name.
        const std::string& name = entry->attribute("name");
        std::size_t mark = name.find('^');
        int index = mark == std::string::npos ? 0 : toInt(textNumber(name.substr(mark + 1)));
        // addFrame() grows the list up to the index, so a huge number in an atlas would cost that
        // much memory.
        constexpr int MOST_FRAMES = 10000;
        if (index < 0 || index >= MOST_FRAMES) continue;
        Rectangle region{entry->number("x"), entry->number("y"), entry->number("width"), entry->number("height")};
        double width = entry->number("frameWidth");
        double height = entry->number("frameHeight");
        bool trimmed = width > 0 && height > 0;
        Rectangle trim{entry->number("frameX"), entry->number("frameY"), width, height};
        addFrame(name.substr(0, mark), std::size_t(index),
                 trimmed ? make<Texture>(sheet, region, trim) : make<Texture>(sheet, region));
    }
    TimeLog::endTimeLog(TimeLogEnum::SPRITESHEET_PARSE, url);
}

void SpriteSheet::addFrame(const std::string& label, std::size_t index, std::shared_ptr<Texture> frame) {
    _built = true;
    Frames& frames = _frames[label];
    // Frames may come in any order. If 3 comes first, 0 to 2 stay null until they are added.
    if (frames.size() <= index) frames.resize(index + 1);
    frames[index] = std::move(frame);
}

const SpriteSheet::Frames* SpriteSheet::getFrames(const std::string& label) const {
    auto found = _frames.find(label);
    return found == _frames.end() ? nullptr : &found->second;
}

void SpritePack::addSpriteSheet(std::shared_ptr<SpriteSheet> sheet) {
    _sheets.push_back(std::move(sheet));
}

bool SpritePack::ready() const {
    // Also true for a pack without sheets.
    return std::ranges::all_of(_sheets, [](auto& sheet) { return sheet->built(); });
}

bool SpritePack::failed() const {
    return std::ranges::any_of(_sheets, [](auto& sheet) { return sheet->failed(); });
}

const SpriteSheet::Frames& SpritePack::getFrames(const std::string& label) const {
    static const SpriteSheet::Frames none;
    if (!ready()) return none;
    // The first sheet that knows the label supplies the whole list. Frames of one label aren't
    // merged across sheets.
    for (auto& sheet : _sheets)
        if (auto* frames = sheet->getFrames(label)) return *frames;
    return none;
}

std::shared_ptr<Texture> SpritePack::getFrame(const std::string& label, int index) const {
    auto& frames = getFrames(label);
    return index >= 0 && std::size_t(index) < frames.size() ? frames[std::size_t(index)] : nullptr;
}
