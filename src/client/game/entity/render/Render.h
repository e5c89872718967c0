#pragma once
#include "game/entity/IRender.h"
#include "platform/Container.h"
#include "platform/Image.h"
#include "platform/TextField.h"

// The display objects of entities. RenderSystem places them.

// One picture.
class Render : public Image, public IRender {
public:
    DisplayObject& display() override { return *this; }
    void updateFrame(const std::shared_ptr<Texture>& frame, const Animation& animation) override;
};

// A picture with further pictures on it: the turret on its platform, the canisters of a depot.
class RenderSprite : public Container, public IRender {
public:
    DisplayObject& display() override { return *this; }
    void updateFrame(const std::shared_ptr<Texture>& frame, const Animation& animation) override;

    const std::shared_ptr<Image>& picture() const { return _picture; }

private:
    std::shared_ptr<Image> _picture = addChild(make<Image>());
};

// A bar: a frame with a filling and a text. Its horizontal scale sets how far it is filled.
class BarRender : public Container, public IRender {
public:
    DisplayObject& display() override { return *this; }
    void updateFrame(const std::shared_ptr<Texture>& frame, const Animation& animation) override;
    void applyTransform(double rotation, double scaleX, double scaleY, bool scaleFirst, double offsetX,
                        double offsetY) override;
    void setColor(std::uint32_t) override {}
    void setText(const std::string& text) override;
    void setScaleX(double filled) override { _fill->setScaleX(filled); }

private:
    std::shared_ptr<Image> _frame = addChild(make<Image>());
    std::shared_ptr<Image> _fill = addChild(make<Image>());
    std::shared_ptr<TextField> _words;
};

class NameRender : public TextField, public IRender {
public:
    static constexpr double WIDTH = 462;
    static constexpr double HEIGHT = 60;
    static constexpr double FONT_SIZE = 14;

    NameRender();
    DisplayObject& display() override { return *this; }
    void updateFrame(const std::shared_ptr<Texture>&, const Animation&) override {}
    void applyTransform(double, double, double, bool, double, double) override {}
    void setColor(std::uint32_t color) override;
    void setText(const std::string& text) override { TextField::setText(text); }
};
