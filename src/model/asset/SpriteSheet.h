#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Object.h"
#include "platform/Texture.h"

struct Xml;

// The frames of one picture, by label and number. Packs share it.
class SpriteSheet : public Object {
public:
    using Frames = std::vector<std::shared_ptr<Texture>>;

    explicit SpriteSheet(const std::string& url) : url(url) {}

    // The atlas names a rectangle "Label" or "Label^3". Without a picture the sheet has no frames, and is built.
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

// The sheets of one asset.
class SpritePack : public Object {
public:
    SpritePack(const std::string& type, int usedBy) : type(type), usedBy(usedBy) {}
    void addSpriteSheet(std::shared_ptr<SpriteSheet> sheet);

    bool ready() const;   // until then there are no frames
    bool failed() const;  // a sheet didn't come
    std::shared_ptr<Texture> getFrame(const std::string& label, int index) const;
    const SpriteSheet::Frames& getFrames(const std::string& label) const;

    const std::string type;
    const int usedBy;  // see AssetVO

private:
    std::vector<std::shared_ptr<SpriteSheet>> _sheets;
};
