#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Writes a letter to a player, or to all members of the player's own alliance.
class NewMailView : public PresentedView<IUIPresenter> {
public:
    // Without a player's key, the letter goes to the alliance. `subject` is that of the letter to which the player
    // replies; empty for a new letter.
    void setMessageInfo(const std::string& name, const std::string& playerKey = "", const std::string& subject = "");

private:
    void init() override;
    std::string draftKey() const;  // recipient and subject, under which the draft is stored
    void addSubject();
    void send();
    void onClose() override;

    std::string _name, _playerKey, _answeredSubject;
    std::string _alliance;  // the player's alliance when the window was opened
    std::shared_ptr<InputField> _subject, _body;
    std::shared_ptr<Label> _replySubject;  // the subject of a reply, which can't be edited; null for a new letter
};
