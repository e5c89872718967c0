#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Object.h"
#include "platform/Texture.h"

struct Xml;

// The frames of one picture, by label and number. Several packs may share a sheet.
class SpriteSheet : public Object {
public:
    using Frames = std::vector<std::shared_ptr<Texture>>;

    explicit SpriteSheet(const std::string& url) : url(url) {}

    // Reads the atlas, whose entries are named "Label" or "Label^3". Without a picture the sheet counts as built, but
    // has no frames.
    void init(const std::shared_ptr<Bitmap>& image, const Xml* atlas);
    void addFrame(const std::string& label, std::size_t index, std::shared_ptr<Texture> frame);

    bool built() const { return _built; }
    bool failed() const { return _built && _frames.empty(); }
    const Frames* getFrames(const std::string& label) const;

    const std::string url;
    bool begunLoad = false;

private:
    std::map<std::string, Frames> _frames;
    bool _built = false;
};

// All sheets of one asset.
class SpritePack : public Object {
public:
    SpritePack(const std::string& type, int usedBy) : type(type), usedBy(usedBy) {}
    void addSpriteSheet(std::shared_ptr<SpriteSheet> sheet);

    bool ready() const;   // whether all sheets are built; there are no frames before
    bool failed() const;  // whether a sheet couldn't be loaded
    std::shared_ptr<Texture> getFrame(const std::string& label, int index) const;
    const SpriteSheet::Frames& getFrames(const std::string& label) const;

    const std::string type;
    const int usedBy;  // AssetVO::usedBy

private:
    std::vector<std::shared_ptr<SpriteSheet>> _sheets;
};
