#pragma once
#include "model/alliance/AllianceVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IAlliancePresenter.h"

class ChoiceList;

// For players without an alliance: public alliances that they can join, invitations, and a form to found one.
class NoAllianceView : public PresentedView<IAlliancePresenter> {
    using Alliances = std::vector<std::shared_ptr<AllianceVO>>;
    enum Page { JOIN, INVITES, CREATE };
    struct List {
        Alliances alliances;  // the largest first
        std::shared_ptr<Label> empty;
        std::shared_ptr<ScrollList> rows;
        // whether the player has asked to join one of these alliances, and the server hasn't answered yet
        bool joining = false;
    };
    void init() override;
    void buildLists();
    void buildForm(Widget& page);
    void select(Page page);

    void onOpen(const IAlliancePresenter::Alliances& alliances);
    void onInvites(const IAlliancePresenter::Invites& invites);
    void onMessage(AllianceResponseEnum result);
    void search();
    void show(List& list, Alliances alliances);
    std::shared_ptr<Widget> row(List& list, const std::shared_ptr<AllianceVO>& alliance, bool striped);
    void create();
    void setCreating(bool creating);
    void onClose() override;

    std::shared_ptr<ChoiceList> _tabs;
    std::vector<std::shared_ptr<Widget>> _pages;

    Alliances _open;
    List _lists[2];  // public alliances and invitations; indexed by Page
    std::shared_ptr<InputField> _search;

    std::shared_ptr<InputField> _name, _description;
    bool _public = true;
    std::shared_ptr<BitmapButton> _create;
};
