#pragma once
#include "pavrel/View.h"

// A short notice ("toast") over the world. Its creator fills it. It takes no clicks, and its controller closes it.
class ToastView : public View {
public:
    explicit ToastView(const std::string& background);
    ViewEnum type() const override { return ViewEnum::HOVER; }

    // Beside a picture, texts are aligned to the left, otherwise centred. The title has one line.
    void showPicture(const std::string& path);
    void showBanner(const std::string& path);  // a picture of full width below the title
    std::shared_ptr<Label> title(std::uint32_t color, const std::string& key = "");
    std::shared_ptr<Label> message(const std::string& key = "");
    std::string sound;  // played when the notice appears

private:
    void init() override;
    void addEffects() override;

    Rectangle _words;
    bool _beside = false;  // whether there is a picture beside the texts
};
