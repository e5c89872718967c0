#pragma once
#include "platform/TextField.h"

// The style of a text, for example Look::H4, or a variation such as Look::H4.left().in(Look::GOLD).
struct Look {
    enum class Font { HEADING, TEXT };  // font families: Application::HEADING_FONT and TEXT_FONT

    double size = 14;
    std::uint32_t color = 0xEFEFEF;
    Align align = Align::CENTER;
    Font font = Font::HEADING;
    bool caps = false;
    bool lines = false;  // wraps lines, and starts at the top of its box
    bool glow = false;   // with a dark halo, readable on top of the world

    static const Look TITLE, SUBTITLE, H1, H2, H3, H4, H5, BUTTON, DEFAULT, BODY, VALUE;
    static constexpr std::uint32_t GOLD = 0xFBEFAF, GREEN = 0x6ADB4C, RED = 0xF0705C, GREY = 0x929699,
                                   BRIGHT = 0xF0F0F0;

    constexpr Look left() const { return with(&Look::align, Align::LEFT); }
    constexpr Look middle() const { return with(&Look::align, Align::CENTER); }
    constexpr Look right() const { return with(&Look::align, Align::RIGHT); }
    constexpr Look in(std::uint32_t color) const { return with(&Look::color, color); }
    constexpr Look of(double size) const { return with(&Look::size, size); }
    constexpr Look capitals() const { return with(&Look::caps, true); }
    constexpr Look broken() const { return with(&Look::lines, true); }
    constexpr Look overWorld() const { return with(&Look::glow, true); }

private:
    template <class T>
    constexpr Look with(T Look::*field, T value) const {
        Look look = *this;
        look.*field = value;
        return look;
    }
};
constexpr Look Look::TITLE{.size = 28, .color = 0xD1E5F7, .align = Align::LEFT, .caps = true};
constexpr Look Look::SUBTITLE{.size = 20, .color = 0xD1E5F7};
constexpr Look Look::H1{.size = 30, .color = 0xD1E5F7};
constexpr Look Look::H2{.size = 26, .color = 0xD1E5F7};
constexpr Look Look::H3{.size = 22, .color = 0xD1E5F7};
constexpr Look Look::H4{.size = 18, .color = 0xD1E5F7};
constexpr Look Look::H5{.size = 16, .color = 0xACD1FF};
constexpr Look Look::BUTTON{.size = 17, .color = 0xD1E5F7, .caps = true};
constexpr Look Look::DEFAULT{};
constexpr Look Look::BODY{.size = 12, .color = 0xACD1FF, .align = Align::LEFT, .font = Look::Font::TEXT, .lines = true};
constexpr Look Look::VALUE{.size = 13, .color = 0xECFFFF, .font = Look::Font::TEXT};

// A text in a box. It is centred vertically unless its look has `lines`, and shrinks until it fits.
class Label : public TextField {
public:
    using Tokens = std::vector<std::pair<std::string, std::string>>;

    Label(const Look& look, const Rectangle& box);
    void setKey(const std::string& key, const Tokens& tokens = {});  // a text key; the text may contain markup
    void setPlain(const std::string& text);                          // for names, numbers and texts that players typed
    void setMarkup(const std::string& html);                         // for generated markup
    void setNumber(double number);                                   // with separators, for example "12,500"
    void setBuildTime(double seconds);                               // for example "01h 02m"
    void allowLinks();  // colours links; a click on a link sends the signal `link`
    void setBox(const Rectangle& box);

    static bool showUnlocalizedString;  // shows keys instead of their texts (console command "loc")

private:
    struct Content {
        std::string text;
        bool isHtml = false;
        bool operator==(const Content&) const = default;
    };
    void show(Content content);
    void fit();

    const Look _look;
    Rectangle _box;
    Content _shown;
};
