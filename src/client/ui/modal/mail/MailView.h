#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// A letter. Its text is requested from the server when the letter is opened for the first time.
class MailView : public PresentedView<IUIPresenter> {
public:
    using Remove = std::function<void(const std::string& key)>;
    void setMail(std::shared_ptr<MailVO> mail, Remove remove);

private:
    void init() override;
    void refresh();
    void answer();

    std::shared_ptr<MailVO> _mail;
    Remove _remove;
    std::shared_ptr<Label> _subject;
    std::shared_ptr<TextArea> _body;
    std::shared_ptr<ImageComponent> _portrait;
    std::vector<std::shared_ptr<BitmapButton>> _replies;
};
