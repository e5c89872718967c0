#pragma once
#include "pavrel/View.h"

// A short notice ("toast") over the world. The code that creates it adds pictures and texts. It takes no clicks, and
// closes after some time.
class ToastView : public View {
public:
    explicit ToastView(const std::string& background);
    ViewEnum type() const override { return ViewEnum::HOVER; }

    // Adds a picture at the left edge. Call this before title() and message(): beside a picture, texts are aligned to
    // the left, otherwise centred.
    void showPicture(const std::string& path);
    void showBanner(const std::string& path);  // a picture of full width below the title
    std::shared_ptr<Label> title(std::uint32_t color, const std::string& key = "");
    std::shared_ptr<Label> message(const std::string& key = "");
    std::string sound;  // URL of the sound that is played when the notice appears; empty for none

private:
    void init() override;
    void addEffects() override;

    Rectangle _words;
    bool _beside = false;  // whether there is a picture beside the texts
};
