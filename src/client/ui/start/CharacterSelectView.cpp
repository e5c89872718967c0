/*
 * Lets the player choose a captain and a name, then hands both on. PLANS gives the races of the
 * user's faction, and each becomes a RaceSelection column with its own selected portrait.
 * CharacterSelectView keeps the active column in _race; the captain is the selected portrait of
 * that column, and rollName() draws names for his race and gender. accept() checks the name,
 * writes name and portrait to currentUser() and calls the presenter, while back() returns to the
 * choice of faction.
 */
#include "ui/start/CharacterSelectView.h"

#include <algorithm>

#include "base/Chance.h"
#include "controller/sound/SoundController.h"
#include "enum/FactionEnum.h"
#include "enum/RaceEnum.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/UIFactory.h"
#include "ui/start/FactionSelectView.h"
#include "util/PlayerText.h"
#include "util/TimeLog.h"

namespace {

// Outlives the view, so that coming back from the choice of faction doesn't report the step again.
PerClient<bool> opened;

// What differs between the factions. `faction` is the key; the others are parts of text keys, an
// image name and the races. The spelling varies even within a faction, such as Ziriraza and Roz,
// so none can be derived from another.
struct Plan {
    const char* faction;
    const char* title;
    const char* bar;
    const char* descriptions;
    const char* races[3];
};
constexpr Plan PLANS[] = {{FactionEnum::VUR,
                           "VUR",
                           "RaceVURBarBMD",
                           "VUR",
                           {RaceEnum::VURTERRAN, RaceEnum::VUROBERAN, RaceEnum::VURTHANERIAN}},
                          {FactionEnum::ZAVOVOVUDIV,
                           "Sov",
                           "RaceSOVBarBMD",
                           "Sov",
                           {RaceEnum::SOVMALUS, RaceEnum::SOVVEIL, RaceEnum::SOVSOTOTH}},
                          {FactionEnum::ZIRIRAZA,
                           "Ziriraza",
                           "RaceROZBarBMD",
                           "Roz",
                           {RaceEnum::ROZARESMAGNA, RaceEnum::ROZLACERTA, RaceEnum::ROZREGULA}}};

// Text keys and audio records are matched with the race's name without spaces.
std::string withoutSpaces(std::string text) {
    std::erase(text, ' ');
    return text;
}

// The records' names are text keys, translated here. Without records there is nothing to draw, and
// the result is empty.
template <class Records>
std::string anyNameOf(const Records& records) {
    return records.empty() ? "" : Localization::getString(anyOf(records)->name());
}

// One of the portraits to choose from.
class CharacterSelection : public Widget {
public:
    CharacterSelection(const PrototypeVOPtr& record, Action over) : record(record), _over(std::move(over)) {
        picture({1, 1, 53, 53}, look().iconImage);
        _frame = image("PortraitFrameUnselectedBMD", {});
        rollOver.add(on<&CharacterSelection::onOver>(this));
    }
    const AssetVO& look() const { return assetOf(*record); }
    void setSelected(bool selected) {
        // Without this, setting the same state again would restart the pulse.
        if (selected == _selected) return;
        _selected = selected;
        _frame->setBitmap(
            UIFactory::getBitmapData(selected ? "PortraitFrameSelectedBMD" : "PortraitFrameUnselectedBMD"));
        // The pulse may stop at any alpha, so the frame is set back to opaque.
        Tween::stop(*_frame);
        _frame->setAlpha(1);
        if (selected) pulse(*_frame, 0.5, 0.75);
    }
    const PrototypeVOPtr record;

private:
    void onOver() { _over(); }

    const Action _over;
    std::shared_ptr<Image> _frame;
    bool _selected = false;
};

}  // namespace

// The column of a race: its description, its portraits (men above women), and the selected one in large.
class RaceSelection : public Widget {
public:
    RaceSelection(const Plan& plan, const std::string& race);
    void setActive(bool active);
    PrototypeVOPtr selected() const { return _selected ? _selected->record : nullptr; }

private:
    void addFaces(const PrototypeList& records);
    void select(CharacterSelection& face);
    void speak();
    void showSelected() {
        if (_selected) _picture->load(_selected->look().largeImage);
    }

    std::shared_ptr<Label> _title;
    std::shared_ptr<ImageComponent> _picture;
    // Points to a portrait in this column's own area. The class removes no portraits, so the
    // pointer stays valid.
    CharacterSelection* _selected = nullptr;
    bool _active = false;
    std::vector<std::shared_ptr<AssetVO>> _voices;
    std::size_t _nextVoice = 0;
};

RaceSelection::RaceSelection(const Plan& plan, const std::string& race) {
    constexpr double WIDTH = 320;
    image("RaceSelectionBGBMD", {});
    _title = label(Look::TITLE.of(24).middle(), {16, 0, WIDTH - 32, 46}, race);
    _picture = picture({10, 50, 300, 300});
    image(plan.bar, {10, 354, 0, 0});
    label(Look::BODY.in(0xD1E5F7), {20, 361, 284, 78},
          std::string("CodeString.CharacterSelect.") + plan.descriptions + ".RaceDescription." + withoutSpaces(race));

    // Keeps the voices that match this screen, the faction and the race. speak() allows for null
    // entries.
    for (const auto& audio : AssetModel::instance().getAudioProtos())
        if (audio->getUnsafeValue("audioType").text() == "CharacterSelect" &&
            audio->getUnsafeValue("faction").text() == plan.faction &&
            audio->getUnsafeValue("race").text() == withoutSpaces(race))
            _voices.push_back(AssetModel::instance().getEntityData(audio->name()));

    PrototypeList records = PrototypeModel::instance().getRacePrototypesByFaction(plan.faction, race);
    // By number, so 9 comes before 10. The first one is also the default choice in addFaces().
    std::ranges::stable_sort(records, {}, [](auto& record) { return record->getUnsafeValue("id").number(); });
    addFaces(records);
    // Dims the column and leaves its portrait unmarked until the view activates a column.
    setActive(false);
}

void RaceSelection::addFaces(const PrototypeList& records) {
    constexpr double STEP = 59, ROW = 56;
    auto area = addChild(make<Widget>(), 103, 456);
    // one area for all portraits: the large picture only changes back when the pointer leaves all of them
    area->drawing().fill(0, 0).rectangle(0, 0, 225, 110);
    area->rollOut.add(on<&RaceSelection::showSelected>(this));
    // Each row has its own next x. A man, a woman and a man land at (0, 0), (0, 56) and (59, 0).
    double men = 0, women = 0;
    for (const auto& record : records) {
        bool man = record->getUnsafeValue("gender").text() == "Male";
        double& x = man ? men : women;
        auto face = area->addChild(
            make<CharacterSelection>(record, [this, record] { _picture->load(assetOf(*record).largeImage); }), x,
            man ? 0 : ROW);
        x += STEP;
        face->clickable([this, face = face.get()] {
            select(*face);
            speak();
        });
        // The first portrait is selected at once, so that a column with portraits has a choice;
        // the one that the user had before replaces it.
        if (!_selected || record->name() == currentUser().avatarName) select(*face);
    }
}

// Moves the choice within the column. The portrait is marked only if the column is active;
// otherwise setActive() marks it later, from _selected.
void RaceSelection::select(CharacterSelection& face) {
    if (_selected) _selected->setSelected(false);
    _selected = &face;
    face.setSelected(_active);
    showSelected();
}

void RaceSelection::setActive(bool active) {
    constexpr double ASIDE = 0.45;
    _active = active;
    _title->setTextColor(active ? Look::GOLD : Look::TITLE.color);
    _picture->setAlpha(active ? 1 : ASIDE);
    if (_selected) _selected->setSelected(active);
}

void RaceSelection::speak() {
    if (_voices.empty()) return;
    // Voices take turns: with two, the clicks play 0, 1, 0. A null entry uses up its turn in
    // silence.
    auto voice = _voices[_nextVoice++ % _voices.size()];
    if (voice) SoundController::instance().playSound(voice->audio, voice->volume, 0, voice->loops);
}

void CharacterSelectView::init() {
    constexpr int OPENED = 200000;
    constexpr double X = 130, FOOT = 700, BUTTON = 160;
    TimeLog::startTimeLog(TimeLogEnum::CHARACTER_SELECT);
    if (!std::exchange(*opened, true)) _presenter->trackPlayerProgress(OPENED);
    _frame = image("PreloadBGBMD", {})->extent();
    addRaces(currentUser().faction);
    addName();

    // Hides the member button() in the rest of init(), hence `this->button` inside.
    auto button = [this](const char* skin, Point at, double size, const char* key, void (CharacterSelectView::*act)()) {
        auto made = this->button(skin, {at.x, at.y, 0, 0}, key, [this, act] { (this->*act)(); });
        made->setLook(Look::BUTTON.of(size));
        return made;
    };
    button("PreloadGenericBtn", {X, FOOT}, 26, "CodeString.Shared.Back", &CharacterSelectView::back);
    button("RandomizeNameBtn", {X + 608, FOOT + 3}, 20, "CodeString.Shared.Random", &CharacterSelectView::rollName);
    button("PreloadGenericBtn", {X + 1020 - BUTTON, FOOT}, 26, "CodeString.Shared.Accept", &CharacterSelectView::accept)
        ->setTextColor(0xFFFFFF);
}

void CharacterSelectView::addRaces(const std::string& faction) {
    constexpr double X = 130, STEP = 350;
    // An unknown faction leaves the window without columns and _race null, which rollName() and
    // accept() check.
    auto plan = std::ranges::find(PLANS, faction, &Plan::faction);
    if (plan == std::end(PLANS)) return;
    _title = label(Look::TITLE.of(36), {X, 22, 700, 48});
    _title->setStyles(std::make_shared<const StyleSheet>(StyleSheet{{".CapsFirst", {.size = 28}}}));
    _title->setKey(std::string("CodeString.FactionSelect.FactionName.") + plan->title);
    double x = X;
    for (const char* name : plan->races) {
        auto race = addChild(make<RaceSelection>(*plan, name), x, 76);
        race->clickable([this, race = race.get()] { activate(*race); });
        race->handCursor = false;
        auto captain = race->selected();
        // The first column becomes active, until one turns up whose preselected captain is the
        // user's earlier one. captain is null in a column without portraits.
        if (!_race || (captain && captain->name() == currentUser().avatarName)) activate(*race);
        x += STEP;
    }
}

// Switches the old column off first, so one at a time is active. The same column is just switched
// off and on again.
void CharacterSelectView::activate(RaceSelection& race) {
    if (_race) _race->setActive(false);
    _race = &race;
    race.setActive(true);
}

void CharacterSelectView::addName() {
    constexpr Rectangle BOX{410, 702, 320, 42};
    constexpr double SIZE = 24;
    _name = addChild(
        make<InputField>(BOX, "CodeString.CharacterSelect.DefaultName", PlayerText::NAME, InputField::NO_DRAFT, SIZE));
    _nameGlow = _name->addChildAt(UIFactory::getPanel("NameInputBarSelected", {0, 0, BOX.width, BOX.height}), 1);
    _nameGlow->setVisible(false);
    // Only ACCEPT founds the captain: his race and face, which may not be chosen yet, are final.
    _name->onEnter = [] { stage().setFocus(nullptr); };
    auto& field = *_name->field();
    field.allowed = PlayerText::CAPTAIN_LETTERS;
    field.focusIn.add(on<&CharacterSelectView::onNameFocus>(this));
    field.focusOut.add(on<&CharacterSelectView::onNameFocus>(this));
    if (!currentUser().name.empty()) _name->setText(currentUser().name);  // the server has refused this name
}

// Serves both focus events and asks the stage for the focus, so it needn't know which event came.
void CharacterSelectView::onNameFocus() {
    _nameGlow->setVisible(stage().focus() == _name->field());
}

void CharacterSelectView::rollName() {
    auto captain = _race ? _race->selected() : nullptr;
    if (!captain) return;
    const std::string race = captain->getUnsafeValue("race").text(), gender = captain->getUnsafeValue("gender").text();
    auto& tables = PrototypeModel::instance();
    std::string first = anyNameOf(tables.getFirstNameOptions(race, gender));
    std::string last = anyNameOf(tables.getLastNameOptions(race, gender));
    // SOVVEIL captains get a single name. Others get both, such as Ann Stone, or whichever of the
    // two exists.
    bool both = !first.empty() && !last.empty() && race != RaceEnum::SOVVEIL;
    std::string name = first.empty() ? last : first;
    if (both) name += " " + last;
    if (name.empty()) return;
    _name->setText(name);
    // Measured once the text is in the field. If both names are too long together, the first
    // stands alone.
    if (_name->field()->length() > PlayerText::NAME) _name->setText(first);
}

void CharacterSelectView::accept() {
    const std::string name = _name->text();
    // The default text counts as no name. In either case the window stays open and nothing is
    // stored.
    if (PlayerText::captainName(name).empty() ||
        name == Localization::getString("CodeString.CharacterSelect.DefaultName"))
        return showConfirmation("CodeString.CharacterSelect.NameAlert.Title",
                                "CodeString.CharacterSelect.NameAlert.Body", {{"CodeString.Shared.OkBtn"}});
    if (!_race) return;
    auto captain = _race->selected();
    // The name isn't passed to sendCharacterToServer(), so currentUser() must have it before the
    // call.
    currentUser().setName(name);
    currentUser().avatarName = captain ? captain->name() : "";
    _presenter->sendCharacterToServer(currentUser().faction, currentUser().avatarName);
    destroy();
}

// Stores neither the typed name nor the chosen portrait in currentUser().
void CharacterSelectView::back() {
    showView<FactionSelectView>();
    destroy();
}

// Ends the log that init() starts; the two calls must stay paired.
void CharacterSelectView::closed() {
    TimeLog::endTimeLog(TimeLogEnum::CHARACTER_SELECT);
}
