#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Writes a mail to a player, or to all members of the player's own alliance.
class NewMailView : public PresentedView<IUIPresenter> {
public:
    // No key: the alliance. A subject is one that is answered.
    void setMessageInfo(const std::string& name, const std::string& playerKey = "", const std::string& subject = "");

private:
    void init() override;
    std::string matter() const;  // what is written for one doesn't turn up in another
    void addSubject();
    void send();
    void onClose() override;

    std::string _name, _playerKey, _answered;
    std::string _alliance;  // to which he belonged when he began
    std::shared_ptr<InputField> _subject, _body;
    std::shared_ptr<Label> _reply;  // in place of a subject that can be typed
};
