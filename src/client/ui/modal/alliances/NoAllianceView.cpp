/*
 * Fills three tabbed pages from the alliance presenter and sends the player's choices back through
 * it. init() builds all the pages once, registers the listeners and opens the first tab; after
 * that, select() only switches visibility and asks for fresh data. Both lists take the same path:
 * a listener gathers alliances, show() sorts and stores them, and row() builds the widget for one
 * index. A request to join or create blocks its own repetition until onMessage() gets the server's
 * result, which either closes the window or lifts the blocks.
 */
#include "ui/modal/alliances/NoAllianceView.h"

#include <algorithm>

#include "base/Letters.h"
#include "enum/ToastEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "platform/Stage.h"
#include "service/language/Localization.h"
#include "ui/kit/ChoiceList.h"
#include "ui/modal/alliances/AllianceView.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

namespace {

constexpr double PAGE_WIDTH = 506;
constexpr Look TITLE = Look::H3.left().capitals();

}  // namespace

void NoAllianceView::init() {
    dialog("AllianceMainBGBMD", "CodeString.Shared.Alliances");
    _tabs = addChild(make<ChoiceList>([this](int page) { select(Page(page)); }));
    double y = 58;
    // The order must match that of Page: the number of the chosen tab is cast to Page, and _pages
    // is indexed by it.
    for (const char* key :
         {"CodeString.NoAlliance.Join", "CodeString.NoAlliance.Invites", "CodeString.Alliance.Create"}) {
        _tabs->add("AllianceSideBtn", {24, y, 0, 0}, key);
        _pages.push_back(addChild(make<Widget>(), 190, 58));
        y += 48;
    }
    buildLists();
    buildForm(*_pages[CREATE]);
    // The listeners come after the widgets, which their handlers use, and before select(), which
    // sends the first request, so that no answer can be missed.
    _presenter->addOnOpenAlliancesUpdatedListener(on<&NoAllianceView::onOpen>(this));
    _presenter->addOnInvitedAlliancesUpdatedListener(on<&NoAllianceView::onInvites>(this));
    _presenter->addOnGenericAllianceMessageRecievedListener(on<&NoAllianceView::onMessage>(this));
    _tabs->show(JOIN);
    select(JOIN);
}

void NoAllianceView::buildLists() {
    constexpr int LONGEST_SEARCH = 20;
    constexpr double ROWS = 290, STEP = 29;
    // CREATE has no list: _lists has two elements, so indexing it by CREATE would run past its
    // end.
    for (Page page : {JOIN, INVITES}) {
        // On the JOIN page the list starts 40 lower, to leave room for the search field, which
        // covers 48 to 76.
        const double y = page == JOIN ? 88 : 48;
        Widget& parent = *_pages[page];
        List& list = _lists[page];
        parent.label(TITLE, {2, 4, PAGE_WIDTH, 32},
                     page == JOIN ? "CodeString.JoinAlliance.PublicAlliances" : "CodeString.Alliance.PendingInvites");
        // The frame is 14 higher than the rows, which leaves 7 above and 7 below them. Ten rows of
        // 29 fit into the 290 without scrolling.
        parent.image("AllianceOpenBGBMD", {0, y, PAGE_WIDTH, ROWS + 14});
        list.empty =
            parent.label(Look::H4.in(Look::GREY), {0, y, PAGE_WIDTH, ROWS},
                         page == JOIN ? "CodeString.Alliance.NoAllianceFound" : "CodeString.NoAlliance.NoInvites");
        list.rows = parent.addChild(make<ScrollList>(Rectangle{8, y + 7, PAGE_WIDTH - 14, ROWS}, STEP));
    }
    _search = _pages[JOIN]->input({0, 48, 240, 28}, "CodeString.Shared.SearchAlliances", LONGEST_SEARCH,
                                  InputField::NO_DRAFT);
    _search->field()->change.add(on<&NoAllianceView::search>(this));
    // The list is already filtered at each change of the text, so Enter has nothing to submit and
    // only gives up the focus.
    _search->onEnter = [] { stage().setFocus(nullptr); };
}

void NoAllianceView::buildForm(Widget& page) {
    page.label(TITLE, {2, 4, PAGE_WIDTH, 32}, "CodeString.Alliance.Creating");
    _name = page.input({0, 48, PAGE_WIDTH, 30}, "CodeString.Alliance.AllianceName", PlayerText::ALLIANCE_NAME,
                       "alliance's name");
    // The space is allowed, so a name can still consist of spaces alone; create() rejects that.
    _name->field()->allowed = "A-Za-z0-9'_ ";
    page.label(Look::BODY.of(12), {2, 79, PAGE_WIDTH, 20}, "CodeString.Alliance.NameLetters");
    _description = page.input({0, 102, PAGE_WIDTH, 246}, "CodeString.Alliance.Description",
                              PlayerText::ALLIANCE_DESCRIPTION, "alliance's description");
    // A list with a single box serves as a tick box. Choice 0 means ticked, and any other value
    // means that nothing is chosen, which canBeNone permits.
    auto open = page.addChild(make<ChoiceList>([this](int ticked) { _public = ticked == 0; }));
    open->canBeNone = true;
    auto tick = open->addBox(Look::H5.left(), {2, 366, 280, 34}, "CodeString.Alliance.Public");
    // Ticked at first, in agreement with the initial value of _public.
    open->show(0);
    // Enter bypasses the button, so create() itself has to check whether the button is enabled.
    for (const auto& field : {_name, _description}) field->onEnter = [this] { create(); };
    tooltip(*tick, [] { return Localization::getString("CodeString.Alliance.PublicDescription"); });
    _create = page.button(ButtonEnum::BLUE_A, {PAGE_WIDTH - 200, 366, 200, 34}, "CodeString.Alliance.Create",
                          [this] { create(); });
}

// Each visit to JOIN requests the public alliances anew, and the answer arrives in onOpen().
// INVITES first shows what the presenter already has, and later changes arrive in onInvites().
// CREATE needs no data.
void NoAllianceView::select(Page page) {
    for (Page other : {JOIN, INVITES, CREATE}) _pages[other]->setVisible(other == page);
    if (page == JOIN) _presenter->alliancePublicAllianceRequest();
    if (page != INVITES) return;
    onInvites(_presenter->getAllianceInvites());
    _presenter->sendGetMailboxMessage();  // some invitations come as letters
}

// Keeps the whole list in _open, so that search() can filter it again without asking the server.
// Going through search() also applies the text that is already in the field to the new data.
void NoAllianceView::onOpen(const IAlliancePresenter::Alliances& alliances) {
    _open.clear();
    for (auto& [key, alliance] : alliances) _open.push_back(alliance);
    search();
}

// Matches any part of the name, regardless of case: "sta" finds "Red Stars". An empty text is
// found in each name, so it shows the whole list.
void NoAllianceView::search() {
    const std::string part = lowerCase(_search->text());
    Alliances found;
    std::ranges::copy_if(_open, std::back_inserter(found),
                         [&](auto& alliance) { return lowerCase(alliance->name).find(part) != part.npos; });
    show(_lists[JOIN], std::move(found));
    _lists[JOIN].rows->scrollTo(0);
}

void NoAllianceView::onInvites(const IAlliancePresenter::Invites& invites) {
    Alliances alliances;
    for (auto& [key, invite] : invites) alliances.push_back(invite.alliance);
    show(_lists[INVITES], std::move(alliances));
}

// Takes its own copy of the alliances, so sorting leaves _open as it was. Alliances of equal size
// keep their order: sizes 3, 7, 3 become 7, 3, 3. The joining flag isn't touched, so an update of
// the list doesn't permit a second request while one is pending.
void NoAllianceView::show(List& list, Alliances alliances) {
    std::ranges::stable_sort(alliances, std::greater(), [](auto& alliance) { return alliance->memberCount; });
    list.alliances = std::move(alliances);
    list.empty->setVisible(list.alliances.empty());
    // The callback reads list.alliances by index, so the new alliances must be stored before this
    // call. The captured reference points into _lists and is valid as long as the view is.
    list.rows->show(int(list.alliances.size()),
                    [&list, this](int i) { return row(list, list.alliances[std::size_t(i)], i % 2 == 0); });
}

std::shared_ptr<Widget> NoAllianceView::row(List& list, const std::shared_ptr<AllianceVO>& alliance, bool striped) {
    constexpr double HEIGHT = 30;
    const Look ORDER = Look::BUTTON.of(12);  // a fixed size, so that both buttons of a row look alike in every language
    auto row = make<Widget>();
    if (striped) row->image("AllianceMemberRowBMD", {0, 0, 476, HEIGHT});
    row->label(Look::VALUE.left(), {8, 0, 200, HEIGHT})->setPlain(alliance->name);
    row->label(Look::VALUE, {212, 0, 90, HEIGHT})
        ->setKey("CodeString.Shared.OutOf", {{"[[Number.MinValue]]", std::to_string(alliance->memberCount)},
                                             {"[[Number.MaxValue]]", std::to_string(AllianceVO::MOST_MEMBERS)}});
    // The button keeps its own copy of the key, so it doesn't depend on the list, which an update
    // may replace.
    row->button("BlueBtnC", {310, 3, 0, 0}, "CodeString.Alliance.View",
                [key = alliance->key] {
                    if (!key.empty()) showView<AllianceView>([&](auto& view) { view.allianceKey = key; });
                })
        ->setLook(ORDER);
    // The first click sets the flag and sends the request; later clicks on any row of the same
    // list find it set and do nothing. Each list has its own flag.
    auto join = [this, &list, key = alliance->key] {
        if (!std::exchange(list.joining, true)) _presenter->allianceJoin(key);
    };
    // The action uses the view and a reference into _lists, so it must not run once the view is
    // gone.
    auto button = row->button("BlueBtnC", {392, 3, 0, 0},
                              &list == &_lists[JOIN] ? "CodeString.Shared.Join" : "CodeString.Shared.Accept",
                              whileAlive(this, join));
    button->setLook(ORDER);
    // tells the rows' buttons apart: if the list changes, a second click in the same place doesn't join another
    // alliance
    button->name = alliance->key;
    return row;
}

void NoAllianceView::create() {
    if (!_create->enabled()) return;  // the server hasn't answered the last request yet
    const std::string name = _name->text();
    // Only this check trims the name; it is sent as typed.
    if (StringUtil::trim(name).empty())
        return showToast(ToastEnum::WRONG, nullptr, {"CodeString.Alliance.NameMissing"});
    // Block before sending, so that even an immediate answer finds the button disabled and can
    // enable it again.
    setCreating(true);
    _presenter->allianceCreateRequest(name, _public, _description->text());
}

// The button's state is also the record of a pending request, which create() reads.
void NoAllianceView::setCreating(bool creating) {
    _create->setEnabled(!creating);
    _create->setKey(creating ? "CodeString.Alliance.Creating" : "CodeString.Alliance.Create");
}

void NoAllianceView::onClose() {
    for (const auto& field : {_name, _description}) field->forget();
    destroy();
}

void NoAllianceView::onMessage(AllianceResponseEnum result) {
    using Response = AllianceResponseEnum;
    // The listed failures lift all blocks, whichever request they answer. Other results change
    // nothing here, so a further result that ends a failed request must be added to these cases,
    // or its button stays blocked.
    switch (result) {
        case Response::ALLIANCE_CREATED:
        case Response::JOINED:
            return onClose();
        case Response::ALLIANCE_CREATION_FAILED_NAMEINUSE:
        case Response::ALLIANCE_CREATION_FAILED_BADNAME:
        case Response::ALLIANCE_CREATION_FAILED_UNKNOWN:
        case Response::JOIN_FAILED_TOOMANYPLAYERS:
        case Response::JOIN_FAILED_NOALLIANCE:
            setCreating(false);
            for (List& list : _lists) list.joining = false;
            break;
        default:
            break;
    }
}
