#pragma once
#include "pavrel/View.h"

// A short notice over the world. Whoever makes it fills it; it takes no clicks, and its controller ends it.
class ToastView : public View {
public:
    explicit ToastView(const std::string& background);
    ViewEnum type() const override { return ViewEnum::HOVER; }

    // Beside a picture the words stand left, else in the middle. The title is one line.
    void showPicture(const std::string& path);
    void showBanner(const std::string& path);  // over its whole width, under the title
    std::shared_ptr<Label> title(std::uint32_t color, const std::string& key = "");
    std::shared_ptr<Label> message(const std::string& key = "");
    std::string sound;  // when it is shown

private:
    void init() override;
    void addEffects() override;

    Rectangle _words;
    bool _beside = false;  // a picture
};
