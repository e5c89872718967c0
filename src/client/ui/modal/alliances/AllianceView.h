#pragma once
#include <set>

#include "model/alliance/AllianceVO.h"
#include "pavrel/View.h"
#include "presenter/shared/IAlliancePresenter.h"

class ChoiceList;

// An alliance: its texts and its members. In the player's own alliance, his rank decides which actions are offered.
class AllianceView : public PresentedView<IAlliancePresenter> {
public:
    std::string allianceKey;  // set it before the window is shown

private:
    using Member = std::shared_ptr<AllianceMemberVO>;
    enum Page { INFORMATION, MEMBERS };
    void init() override;
    void buildInformation(Widget& page);
    void buildRoster(Widget& page);
    void select(Page page);

    void onAllianceUpdated(const std::string& key, AllianceVO& alliance);
    void onMembersUpdated(const std::string& key, const AllianceMembers& members);
    void onMessage(AllianceResponseEnum result);
    void refresh();
    void showMembers();
    void search();
    std::shared_ptr<Widget> row(const Member& member, bool striped);
    bool isAsShown(const AllianceMemberVO& member) const;
    void promote(const Member& member);
    void remove(const Member& member);
    void edit(const std::string& title, int maxCharacters, const std::string& text,
              void (IAlliancePresenter::*save)(const std::string&));
    bool own() const;

    std::shared_ptr<ChoiceList> _tabs;
    std::vector<std::shared_ptr<Widget>> _pages;
    Page _page = INFORMATION;

    std::shared_ptr<AllianceVO> _alliance;  // null until the server has sent it
    std::shared_ptr<TextArea> _motd, _description;
    std::shared_ptr<Label> _rank, _count;
    std::vector<std::shared_ptr<BitmapButton>> _officerControls;
    std::shared_ptr<ChoiceList> _public;
    std::shared_ptr<BitmapButton> _leave;

    AllianceMembers _members;         // sorted by rank, the highest first
    std::set<std::string> _promoted;  // keys of members whose promotion the server hasn't confirmed yet
    std::shared_ptr<InputField> _search;
    std::shared_ptr<ScrollList> _list;
};
