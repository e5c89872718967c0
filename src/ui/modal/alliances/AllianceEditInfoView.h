#pragma once
#include "pavrel/View.h"

// Rewrites a text of an alliance. It stays whatever happens around it: nobody loses what he has written.
class AllianceEditInfoView : public View {
public:
    // Before it is shown.
    std::string titleText;  // its key
    int maxChars = 0;
    std::string bodyText;  // to begin with
    std::function<void(const std::string&)> callback;

private:
    void init() override;
    void accept();
    void onClose() override;

    std::shared_ptr<InputField> _text;
};
