/*
 * Lets a new player pick a faction and leads on to the next screen. Since the cards need
 * translated texts, init() builds them at once if these are loaded, and otherwise shows a waiting
 * label until the localization event calls build(). A card's select button leads to choose(),
 * which stores the faction, opens CharacterSelectView and destroys this view.
 */
#include "ui/start/FactionSelectView.h"

#include "enum/FactionEnum.h"
#include "event/LoadEvent.h"
#include "model/player/CurrentUser.h"
#include "platform/Image.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "ui/kit/YouTubeVideoPlayer.h"
#include "ui/start/CharacterSelectView.h"
#include "util/TimeLog.h"

struct FactionSelectView::Faction {
    const char* name;
    const char* picture;
    // Ending of the text keys: "Sov" gives "CodeString.FactionSelect.FactionName.Sov".
    std::string key;
};

namespace {

PerClient<bool> opened;
constexpr Look BUTTON = Look::BUTTON.of(20);

// A faction's card, which lights up under the pointer.
class Card : public Widget {
public:
    // The picture is created inside face, so face must stay declared before _picture: members are
    // initialised in the order of their declaration.
    explicit Card(const char* picture) : face(addChild(make<Widget>())), _picture(face->image(picture, {})) {
        rollOver.add(on<&Card::over>(this));
        rollOut.add(on<&Card::out>(this));
    }
    const std::shared_ptr<Widget> face;

private:
    void over() { _picture->setFilters({Filter::innerGlow(0x73BDF0, 1, 25)}); }
    void out() { _picture->setFilters({}); }

    const std::shared_ptr<Image> _picture;
};

}  // namespace

void FactionSelectView::inject(Context& context) {
    PresentedView::inject(context);
    // Kept for init(), which may have to wait for the localization event.
    _events = &context.events;
}

void FactionSelectView::init() {
    constexpr int OPENED = 100000;
    TimeLog::startTimeLog(TimeLogEnum::FACTION_SELECT);
    // The exchange returns the old value, so progress is reported the first time and not when the
    // screen opens again.
    if (!std::exchange(*opened, true)) _presenter->trackPlayerProgress(OPENED);
    _frame = image("PreloadBGBMD", {})->extent();
    if (Localization::loaded()) return build();
    _waiting = label(Look::TITLE.of(36).middle(), _frame, "Loading...");
    _events->add<Event>(LoadEvent::LOCALIZATION_COMPLETE, on<&FactionSelectView::build>(this));
}

void FactionSelectView::build() {
    constexpr double X = 105, STEP = 370;
    // Static because the select buttons keep a reference to their faction after build() has
    // returned.
    static const Faction FACTIONS[] = {{FactionEnum::ZAVOVOVUDIV, "FactionSOVBMD", "Sov"},
                                       {FactionEnum::ZIRIRAZA, "FactionROZBMD", "Ziriraza"},
                                       {FactionEnum::VUR, "FactionVURBMD", "VUR"}};
    // Null if the texts were loaded from the start and no label was needed.
    removeChild(std::exchange(_waiting, nullptr));
    _title = label(Look::TITLE.of(36), {X, 56, 700, 48}, "CodeString.FactionSelect.Title");
    // A title 300 wide gives 105 + 300 + 24 = 429, where the subtitle starts; its box leaves the
    // margin X free on the right too.
    double end = X + _title->textWidth() + 24;
    label(Look::H5.left().of(20).capitals(), {end, 63, _frame.width - X - end, 40},
          "CodeString.FactionSelect.SubTitle");
    double x = X;
    for (const Faction& faction : FACTIONS) {
        addCard(faction, x);
        // The cards start at 105, 475 and 845, with 40 between them.
        x += STEP;
    }
    // Trailers are shown by the host page. This player stays hidden until the client has a video player of its own.
    addChild(make<YouTubeVideoPlayer>(915, 549, true), X, 126)->setVisible(false);
}

void FactionSelectView::addCard(const Faction& faction, double x) {
    constexpr double WIDTH = 330, BUTTON_WIDTH = 160, Y = 126, FOOT = 552;
    static const auto styles =
        std::make_shared<const StyleSheet>(StyleSheet{{".CapsFirst", {.size = 24}}});  // for the first letters of names
    auto card = addChild(make<Card>(faction.picture), x, Y);
    auto text = [&](const Look& look, const Rectangle& box, const char* key) {
        auto label = card->label(look, box);
        label->setStyles(styles);
        label->setKey(std::string("CodeString.FactionSelect.") + key + faction.key);
    };
    text(Look::H1.of(28).in(0xFFFFFF), {16, 350, WIDTH - 32, 36}, "FactionName.");
    text(Look::H5.in(0xFFE3B1), {12, 386, WIDTH - 24, 22}, "FlavorText.");
    text(Look::BODY.of(13).in(0xD1E5F7), {20, 414, WIDTH - 40, 122}, "FactionDescription.");
    auto select = card->button("PreloadGenericBtn", {WIDTH - BUTTON_WIDTH, FOOT, 0, 0},
                               "CodeString.FactionSelect.SelectBtn", [this, &faction] { choose(faction); });
    select->setLook(BUTTON);
    select->setTextColor(0xFFFFFF);
    select->reach(*card->face);

    std::string trailer = ExternalInterfaceAPI::getTrailer(faction.name);
    if (trailer.empty()) return;
    // Added to the view rather than the card, hence the absolute position: 126 + 552 = 678, level
    // with the select button.
    button("PreloadGenericBtn", {x, Y + FOOT, 0, 0}, "CodeString.FactionSelect.VideoBtn", [trailer] {
        ExternalInterfaceAPI::showTrailer(trailer);
    })->setLook(BUTTON);
}

void FactionSelectView::choose(const Faction& faction) {
    currentUser().setFaction(faction.name);
    showView<CharacterSelectView>();
    destroy();
}

void FactionSelectView::closed() {
    TimeLog::endTimeLog(TimeLogEnum::FACTION_SELECT);
}
