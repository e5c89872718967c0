/*
 * Shows an alliance on two pages, information and members, and lets its officers and leader manage
 * it. The window asks the presenter for data and gets it through listeners, which store it and
 * redraw. Changes aren't applied here: a command goes to the server, and its success message makes
 * the window request everything again. refresh() is the one place that decides which controls the
 * player's rank allows, and it rebuilds the member rows too, as their buttons depend on that rank.
 */
#include "ui/modal/alliances/AllianceView.h"

#include <algorithm>

#include "base/Letters.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/player/CurrentUser.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "service/language/Localization.h"
#include "ui/kit/ChoiceList.h"
#include "ui/modal/alliances/AllianceEditInfoView.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "util/CommonFunctionUtil.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

using Rank = AllianceRankEnum;

namespace {

constexpr double PAGE_WIDTH = 506;

}  // namespace

// Without the first check, a player without an alliance would own a window without a key, as both
// keys are empty.
bool AllianceView::own() const {
    return !allianceKey.empty() && allianceKey == currentUser().alliance;
}

void AllianceView::init() {
    // This title stands until refresh() has an alliance and replaces it by the name. It remains if
    // no data arrives.
    dialog("AllianceMainBGBMD", "CodeString.Alliance.NoAllianceFound");
    _tabs = addChild(make<ChoiceList>([this](int page) { select(Page(page)); }));
    // Tabs and pages must be added in the order of the Page values: select() turns the index of a
    // tab into a Page, and _pages is indexed by it.
    _tabs->add("AllianceSideBtn", {24, 58, 0, 0}, "CodeString.Alliance.Info");
    _tabs->add("AllianceSideBtn", {24, 106, 0, 0}, "CodeString.Alliance.Members");
    for (int i = 0; i < 2; ++i) _pages.push_back(addChild(make<Widget>(), 190, 58));
    buildInformation(*_pages[INFORMATION]);
    buildRoster(*_pages[MEMBERS]);
    // Needs both pages to be built, as it sets their controls. Without an alliance it hides tabs
    // and pages.
    refresh();
    _presenter->addOnAllianceMembersUpdatedListener(on<&AllianceView::onMembersUpdated>(this));
    _presenter->addOnAllianceUpdatedListener(on<&AllianceView::onAllianceUpdated>(this));
    _presenter->addOnGenericAllianceMessageRecievedListener(on<&AllianceView::onMessage>(this));
    // Without a key there is nothing to request, and the window keeps its first title.
    if (allianceKey.empty()) return;
    _presenter->allianceBaselineRequest(allianceKey);
    _presenter->allianceRosterRequest(allianceKey);
}

void AllianceView::buildInformation(Widget& page) {
    const Look text = Look::BODY.of(13).in(Look::BRIGHT);
    // Adds a titled panel with a text and an edit button. The button's y of 2 - 26 = -24 lifts it
    // into the header, because a panel's origin lies below its title.
    auto area = [&](double y, double height, const char* title, Action change) {
        constexpr double HEAD = 26;
        auto panel = page.panel({0, y, PAGE_WIDTH, height}, title);
        _officerControls.push_back(panel->button("EditBtn", {PAGE_WIDTH - 25, 2 - HEAD, 0, 0}, "", std::move(change)));
        return panel->addChild(make<TextArea>(text, Rectangle{10, 6, PAGE_WIDTH - 14, height - HEAD - 10}));
    };
    // The text is read from _alliance at the click, so the editor starts with the latest version.
    // _alliance is set by then, as the page is hidden without it.
    _motd = area(0, 124, "CodeString.AllianceInfoDisplay.MotdTitle", [this] {
        edit("CodeString.Alliance.EditMotd", PlayerText::ALLIANCE_MOTD, _alliance->motd,
             &IAlliancePresenter::allianceSetMOTD);
    });
    _description = area(132, 210, "CodeString.AllianceInfoDisplay.DescriptionTitle", [this] {
        edit("CodeString.Alliance.EditDescription", PlayerText::ALLIANCE_DESCRIPTION, _alliance->description,
             &IAlliancePresenter::allianceSetDescription);
    });
    _count = page.label(Look::H5.left(), {2, 348, 240, 26});
    _rank = page.label(Look::H5.right(), {PAGE_WIDTH - 242, 348, 240, 26});

    constexpr double Y = 384, HEIGHT = 34;
    // A list with a single box serves as a check box: index 0 means ticked, and -1 means none.
    // canBeNone is needed to untick it.
    _public = page.addChild(make<ChoiceList>([this](int ticked) { _presenter->allianceSetPublic(ticked == 0); }));
    _public->canBeNone = true;
    auto tick = _public->addBox(Look::H5.left(), {2, Y, 190, HEIGHT}, "CodeString.AllianceInfoDisplay.PublicAlliance");
    tooltip(*tick, [] { return Localization::getString("CodeString.Alliance.PublicDescription"); });
    _officerControls.push_back(page.button(
        ButtonEnum::BLUE_A, {PAGE_WIDTH - 302, Y, 170, HEIGHT}, "CodeString.AllianceInfoDisplay.MessageAll", [] {
            showView<NewMailView>([](auto& mail) {
                mail.setMessageInfo(Localization::getString("CodeString.Chat.ChannelName.Alliance"));
            });
        }));
    constexpr const char* LEAVE = "CodeString.AllianceInfoDisplay.LeaveAlliance";
    auto leave = [this] {
        _presenter->allianceLeave();
        destroy();
    };
    // The condition follows the button's visibility, which refresh() keeps current. It turns
    // false, for example, when the player becomes the leader of others while the question is open.
    _leave = page.button("CancelBtn", {PAGE_WIDTH - 120, Y, 0, 0}, LEAVE, [=, this] {
        showConfirmation(LEAVE, "CodeString.AllianceInfoDisplay.LeaveBody",
                         {{LEAVE, leave, ButtonEnum::RED_A}, {"CodeString.Shared.CancelBtn"}},
                         [this] { return _leave->visible(); });
    });
}

void AllianceView::buildRoster(Widget& page) {
    constexpr int LONGEST_SEARCH = 20;
    const Look head = Look::H5.left();
    _search =
        page.input({0, 0, 240, 28}, "CodeString.AllianceMemberDisplay.Search", LONGEST_SEARCH, InputField::NO_DRAFT);
    // Filters while the player types, so Enter has nothing left to do but give up the focus.
    _search->field()->change.add(on<&AllianceView::search>(this));
    _search->onEnter = [] { stage().setFocus(nullptr); };
    // The headings follow the columns of row(), shifted by the 8 at which the list starts: name 8
    // + 8 = 16, rank 198 + 8 = 206, level 298 + 8 = 306, actions 376 + 8 = 384. Change both
    // together.
    page.label(head, {16, 36, 180, 24}, "CodeString.AllianceMemberDisplay.Name");
    page.label(head, {206, 36, 100, 24}, "CodeString.AllianceMemberDisplay.Rank");
    page.label(Look::H5, {306, 36, 60, 24}, "CodeString.AllianceMemberDisplay.Level");
    page.label(head, {384, 36, 100, 24}, "CodeString.AllianceMemberDisplay.Actions");
    page.image(PanelEnum::CONTAINER_INNER_DARK, {0, 62, PAGE_WIDTH, 374});
    _list = page.addChild(make<ScrollList>(Rectangle{8, 69, PAGE_WIDTH - 14, 360}, 24));
}

void AllianceView::select(Page page) {
    _page = page;
    // Opening the page asks for a new roster. Until it arrives, the members known so far are
    // shown.
    if (page == MEMBERS) _presenter->allianceRosterRequest(allianceKey);
    refresh();
}

void AllianceView::onAllianceUpdated(const std::string& key, AllianceVO& alliance) {
    // An answer may belong to another alliance than the one this window shows.
    if (key != allianceKey) return;
    _alliance = shared(alliance);
    refresh();
}

void AllianceView::onMembersUpdated(const std::string& key, const AllianceMembers& members) {
    if (key != allianceKey) return;
    const AllianceMembers before = std::exchange(_members, members);
    // The new roster holds the current ranks, so promotions may be sent again.
    _promoted.clear();
    // Sorts by rank, then by experience, both descending: an officer with 100 points comes before
    // a member with 9000.
    std::ranges::stable_sort(_members, std::greater(),
                             [](auto& member) { return std::pair(member->rank, member->xp); });
    auto keyOf = [](auto& member) { return member->key; };
    // Compares just the keys in their order. A new rank that moves nobody doesn't hold clicks, and
    // neither does the first roster.
    const bool stay = std::ranges::equal(before, _members, {}, keyOf, keyOf);
    if (!before.empty() && !stay) holdClicks(*_list);  // the player may have meant the member who stood there before
    search();
}

void AllianceView::onMessage(AllianceResponseEnum result) {
    if (result == AllianceResponseEnum::KICKED) return destroy();
    // After a failure no new roster is requested here, so the marks are removed at once and the
    // player can try again. After a success they stay until the roster has arrived.
    if (result != AllianceResponseEnum::SET_SUCCESS) _promoted.clear();
    if (result != AllianceResponseEnum::SET_SUCCESS || allianceKey.empty()) return;
    _presenter->allianceRosterRequest(allianceKey);
    _presenter->allianceBaselineRequest(allianceKey);
}

void AllianceView::refresh() {
    _tabs->setVisible(_alliance != nullptr);
    _tabs->show(_page);
    for (Page page : {INFORMATION, MEMBERS}) _pages[page]->setVisible(_alliance && page == _page);
    if (!_alliance) return;
    // In a foreign alliance the player counts as unaffiliated, whatever his rank at home, which
    // hides the controls below.
    const Rank rank = own() ? currentUser().allianceRank : Rank::UNAFFILIATED;
    const bool leader = rank == Rank::LEADER;
    _title->setPlain(_alliance->name);
    _motd->setPlain(_alliance->motd);
    _description->setPlain(_alliance->description);
    _count->setKey("CodeString.AllianceInfoDisplay.MemberCount",
                   {{"[[Number:CurrentMemberCount]]", std::to_string(_alliance->memberCount)},
                    {"[[Number:MaxMemberCount]]", std::to_string(AllianceVO::MOST_MEMBERS)}});
    _rank->setVisible(own());
    _rank->setKey(
        "CodeString.AllianceInfoDisplay.PlayerRank",
        {{"[[String:CurrentPlayerRank]]", CommonFunctionUtil::getAllianceRankName(currentUser().allianceRank)}});
    // Ranks are ordered, so this means officers and the leader.
    for (auto& control : _officerControls) control->setVisible(rank > Rank::MEMBER);
    _public->setVisible(leader);
    _public->show(_alliance->isPublic ? 0 : -1);
    _leave->setVisible(own() && (!leader || _alliance->memberCount <= 1));  // a leader can't leave the other members
    showMembers();  // the buttons of the rows depend on the player's rank
}

// Scrolling is kept out of showMembers(), because refresh() calls that too and has no reason to
// move the list.
void AllianceView::search() {
    showMembers();
    _list->scrollTo(0);
}

void AllianceView::showMembers() {
    AllianceMembers shown;
    const std::string part = lowerCase(_search->text());
    // Finds the text anywhere in the name, in upper or lower case. An empty search matches
    // everyone, as an empty string is found at position 0.
    std::ranges::copy_if(_members, std::back_inserter(shown),
                         [&](auto& member) { return lowerCase(member->name).find(part) != part.npos; });
    // Must be taken before the next line, which moves `shown` into the lambda.
    const int count = int(shown.size());
    _list->show(count, [this, shown = std::move(shown)](int i) { return row(shown[std::size_t(i)], i % 2 == 0); });
}

std::shared_ptr<Widget> AllianceView::row(const Member& member, bool striped) {
    constexpr double HEIGHT = 25, BUTTON = 24;
    auto row = make<Widget>();
    // A transparent ground, so that the gaps between the labels react to the pointer too.
    row->drawing().fill(0, 0).rectangle(0, 0, 470, HEIGHT);
    if (striped) row->image("AllianceMemberRowBMD", {0, 0, 470, HEIGHT});
    row->label(Look::VALUE.left(), {8, 0, 186, HEIGHT})->setPlain(member->name);
    row->label(Look::VALUE.left(), {198, 0, 100, HEIGHT}, CommonFunctionUtil::getAllianceRankName(member->rank));
    row->label(Look::VALUE, {298, 0, 60, HEIGHT})->setNumber(CommonFunctionUtil::findPlayerLevel(int(member->xp)));
    row->clickable([key = member->key] { openProfile(key); });

    const Rank mine = own() ? currentUser().allianceRank : Rank::UNAFFILIATED;
    // Buttons need at least an officer, and one who ranks above the member. An officer can thus
    // manage members and recruits but no other officer, and nobody gets buttons for himself.
    if (mine <= Rank::MEMBER || mine <= member->rank || member->key == currentUser().id) return row;
    double x = 376;
    // Each button has a fixed place. Otherwise Remove would take the place of Demote after the last possible demotion,
    // and a further click would hit it.
    auto offer = [&](const char* skin, bool allowed, Action action) {
        // The button belongs to the row, but its action uses the window, so the action is tied to
        // the window's life.
        if (allowed) row->button(skin, {x, 3, 0, 0}, "", whileAlive(this, std::move(action)));
        x += BUTTON;
    };
    // An officer can promote a recruit to member but can't make officers; the leader can promote
    // anyone below him.
    offer("AlliancePromote", mine == Rank::LEADER || member->rank < Rank::MEMBER, [=, this] { promote(member); });
    offer("AllianceDemote", member->rank > Rank::RECRUIT, [=, this] { _presenter->alliancePlayerDemote(member->key); });
    row->button("AllianceRemove", {x, 3, 0, 0}, "", whileAlive(this, [=, this] { remove(member); }));
    return row;
}

// False once the member has left or has another rank.
bool AllianceView::isAsShown(const AllianceMemberVO& member) const {
    // Searches the latest roster, while `member` is the state from when the row was made.
    return std::ranges::any_of(_members, [&](auto& one) { return one->key == member.key && one->rank == member.rank; });
}

void AllianceView::remove(const Member& member) {
    constexpr const char* REMOVE = "CodeString.AllianceMemberDisplay.Remove";
    auto remove = [this, key = member->key] { _presenter->alliancePlayerKick(key); };
    showConfirmation(
        REMOVE,
        Localization::getStringWithTokens("CodeString.AllianceMemberDisplay.RemoveBody",
                                          {{"[[String.PlayerName]]", StringUtil::escapeHTML(member->name)}}),
        {{REMOVE, remove, ButtonEnum::RED_A}, {"CodeString.Shared.CancelBtn"}},
        [=, this] { return isAsShown(*member); });
}

// Promoting an officer makes him the leader in the player's place, so the player is asked first. Other promotions are
// sent once until the server has answered: the member's rank isn't up to date before, and further clicks would promote
// him again.
void AllianceView::promote(const Member& member) {
    auto promote = [this, key = member->key] { _presenter->alliancePlayerPromote(key); };
    if (member->rank != Rank::OFFICER) {
        // insert() reports false for a key that is already in the set, so a second click before
        // the answer sends nothing.
        if (_promoted.insert(member->key).second) promote();
        return;
    }
    showConfirmation(
        "CodeString.Alliance.Promote.Title", "CodeString.Alliance.Promote.Body",
        {{"CodeString.Alliance.Promote.Promote", promote, ButtonEnum::GREEN_A}, {"CodeString.Alliance.Promote.No"}},
        [=, this] { return isAsShown(*member); });
}

// `save` selects the presenter's method, so one editor serves both texts.
void AllianceView::edit(const std::string& title, int maxCharacters, const std::string& text,
                        void (IAlliancePresenter::*save)(const std::string&)) {
    showView<AllianceEditInfoView>([&](auto& view) {
        view.titleText = title;
        view.maxChars = maxCharacters;
        view.bodyText = text;
        // Captures the presenter and the key rather than this window, which may be closed before
        // the editor is.
        view.callback = [presenter = _presenter, save, key = allianceKey](auto& written) {
            // If the player has changed alliances while writing, the text isn't sent, as it would
            // go to the wrong one.
            if (currentUser().alliance == key) (presenter.get()->*save)(written);
        };
    });
}
