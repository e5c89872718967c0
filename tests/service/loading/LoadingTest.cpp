/*
 * Runs the asset loading chain, from the model's getters through the load service and its commands
 * to the tables, texts and sprite packs, with a network that answers from a map of files. Tests
 * put files into the map, ask for assets and call finish(), which answers transfers and turns the
 * loop until the service announces that everything is complete. Requests are recorded, so tests
 * can also check how often and in what order files were asked for. Two tests skip finish() and
 * answer one transfer by hand, to look at the state in between.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <map>

#include "base/Error.h"
#include "base/Loop.h"
#include "controller/command/Bindings.h"
#include "controller/command/LoadCommands.h"
#include "event/LoadEvent.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Bitmap.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"
#include "service/loading/RequestLoadEvent.h"
#include "tests/platform/Fakes.h"
#include "tests/platform/TestServer.h"

namespace {

// Answers requests from `files`; other addresses fail.
struct Files : FakeNetwork {
    std::map<std::string, std::string> files;
    // Index of the first transfer without an answer. Transfers are answered strictly in the order
    // of their requests.
    std::size_t answered = 0;

    // Needs an unanswered transfer. The index moves on before the answer is given, so the same
    // transfer can't be answered twice.
    void answerNext() {
        FakeTransfer& transfer = *transfers[answered++];
        auto file = files.find(transfer.request.url);
        if (file == files.end())
            transfer.answer("", 404);
        else
            transfer.answer(file->second);
    }
    std::vector<std::string> asked() const {
        std::vector<std::string> urls;
        for (auto& transfer : transfers) urls.push_back(transfer->request.url);
        return urls;
    }
};

// The network is declared before the context, so it outlives the services that use it.
struct Fixture : Object {
    Files network;
    Context context;
    int allComplete = 0;

    Fixture() {
        bindAll(context);
        context.events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
        context.events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
        context.events.add<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&Fixture::onAllComplete>(this));
        network.files["a.png"] = Bitmap(3, 2, 0xFF0000, 1).png();
    }
    void onAllComplete() { ++allComplete; }
    void finish() {
        // Waits for a new completion, not for one counted earlier, so a test can call it
        // repeatedly. Transfers are looked for again in each round because retries and follow-up
        // files appear while earlier ones are handled.
        runUntil([&, before = allComplete] {
            while (network.answered < network.transfers.size()) network.answerNext();
            return allComplete != before;
        });
    }
    AssetModel& assets() { return context.get<AssetModel>(); }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "loading: a file is requested once for all callers, and a missing picture is replaced") {
    std::vector<int> widths;
    auto take = [&](const std::shared_ptr<Bitmap>& image, const std::string&) { widths.push_back(image->width()); };
    assets().getImage("a.png", take);
    assets().getImage("a.png", take);
    assets().getImage("missing.png", take);
    assets().getImage("assets/", take);  // as from a record without a picture
    finish();
    // The order in which pictures arrive isn't part of the check.
    std::ranges::sort(widths);
    CHECK(widths == std::vector{3, 3, 32, 32});
    // One request serves both callers of "a.png". The two addresses without a file are tried three
    // times each before the 32 pixel wide replacement is handed out.
    CHECK(network.asked().size() == 1 + 3 + 3);
    assets().getImage("a.png", take);  // comes at once, from the cache
    CHECK(widths.size() == 5);
}

TEST_CASE_FIXTURE(Fixture, "loading: a picture that is still in use is used again, unless its file has changed") {
    auto load = [&] {
        std::shared_ptr<Bitmap> image;
        // Without this the cache would answer and the file would not be asked for again.
        assets().removeFromCache("a.png");
        assets().getImage("a.png", [&](auto& loaded, auto&) { image = loaded; });
        finish();
        return image;
    };
    // Holding this reference is what keeps the picture in use. The next load fetches the file
    // again but must return the same object.
    const auto first = load();
    CHECK(load() == first);
    network.files["a.png"] = Bitmap(5, 2).png();
    CHECK(load()->width() == 5);
}

TEST_CASE_FIXTURE(Fixture, "loading: a failing callback stops neither the other callbacks nor the next files") {
    std::vector<std::string> reports;
    takeErrors([&](const std::string& text) { reports.push_back(text); });
    int heard = 0;
    auto fail = [](const std::shared_ptr<Bitmap>&, const std::string& url) { throw Error(9999, url); };
    // Twelve files are more than the five that load at once. If a throwing callback kept its place
    // occupied, the later files would never start and finish() would not see the end.
    for (int file = 0; file < 12; ++file) {
        std::string url = std::to_string(file) + ".png";
        assets().getImage(url, fail);
        assets().getImage(url, [&](auto&, auto&) { ++heard; });
    }
    // The first table throws an error in the command that reads it.
    network.files["broken"] = R"({"EventPrototypes": {"E": 3}, "ShipPrototypes": {"S": {}}})";
    context.get<LoadService>().lazyLoad("broken", LoadPriority::HIGH);
    finish();
    // The handler writes to a local vector, so it is removed before that goes out of scope.
    takeErrors(nullptr);
    CHECK(heard == 12);
    // Twelve callbacks threw the same error number with different texts, but it is reported once.
    CHECK(std::ranges::count_if(reports, [](auto& text) { return text.starts_with("Error #9999"); }) == 1);
}

TEST_CASE_FIXTURE(Fixture, "loading: a batch completes if it names a file twice, or one of another batch") {
    network.files["a.xml"] = "<a/>";
    // "a.xml?" counts as the same file as "a.xml", so two batches of four names need two requests
    // in total.
    std::vector<std::string> urls{"a.png", "a.xml", "a.png", "a.xml?"};
    auto& service = context.get<LoadService>();
    std::vector<std::shared_ptr<BatchLoadItem>> batches;
    for (int i = 0; i < 2; ++i) batches.push_back(service.loadBatch(LoadingTypes::SPRITE_SHEET, urls));
    struct Ear : Object {
        int ended = 0;
        void onUpdate() { ++ended; }
    };
    auto ear = make<Ear>();
    for (auto& batch : batches) batch->update.add(on<&Ear::onUpdate>(ear.get()));
    // From here on the test holds no batch. The batches still have to finish and notify their
    // listeners.
    batches.clear();
    finish();
    CHECK(ear->ended == 2);
    CHECK(network.asked().size() == 2);
}

TEST_CASE_FIXTURE(Fixture, "loading: data goes to the tables, texts to the string table, and broken files fail") {
    network.files["data/a.txt"] = R"({"EventPrototypes": {"E": {"key": "E"}}})";
    network.files["data/b.txt"] = R"({"EventPrototypes": {"F": {"key": "F"}}, "format": "Not Loc"})";
    network.files["data/c.txt"] = "{broken";
    network.files["data/localization/001_en.txt"] = R"({"locStrings": [
        {"phrase": "Hello", "trans": "Welcome [[Name]], [[Name]]! Level [[Level]]"}, {"phrase": "Ace", "trans": "ace"},
        {"trans": "of nothing"}, {"phrase": "CodeString.Toast.WorkStopped", "trans": "ARBEIT BEENDET"},
        {"phrase": "CodeString.Docks.Status.Repairing", "trans": ""}]})";
    bool failed = false;
    assets().getFromCache("data/c.txt", [&](const LoadedFile& file) { failed = file.failed; });
    for (const char* url : {"data/a.txt", "data/b.txt"}) context.get<LoadService>().lazyLoad(url);
    CHECK(Localization::getString("Hello").empty());
    context.get<Localization>().load("en");
    finish();
    CHECK(failed);
    // Each of the two files has one event, but the one with the "format" entry stays out of the
    // tables.
    CHECK(context.get<PrototypeModel>().getEventPrototypes().size() == 1);
    CHECK(Localization::loaded());
    // Token values are translated, so "Ace" becomes "ace" in both places. The replacement is not
    // searched again: the "[[Name]]" put in for the level stays as it is.
    CHECK(Localization::getStringWithTokens("Hello", {{"[[Name]]", "Ace"}, {"[[Level]]", "[[Name]]"}}) ==
          "Welcome ace, ace! Level [[Name]]");
    // A "Number." token gets thousands separators, while "Number:" leaves an error code as 3025. A
    // value that already has its comma passes unchanged.
    CHECK(Localization::localizeStringWithTokens(
              "[[Number.Rating]], error [[Number:Error]], [[Number.Done]]",
              {{"[[Number.Rating]]", "4464"}, {"[[Number:Error]]", "3025"}, {"[[Number.Done]]", "1,500"}}) ==
          "4,464, error 3025, 1,500");
    // Names and messages typed by players must not be translated, even if they equal a known
    // phrase; the rank is.
    CHECK(Localization::localizeStringWithTokens(
              "[[String.PlayerName]]: [[String.Message]], [[String.Rank]]",
              {{"[[String.PlayerName]]", "Ace"}, {"[[String.Message]]", "Ace"}, {"[[String.Rank]]", "Ace"}}) ==
          "Ace: Ace, ace");
    // The entry without a phrase must not become the text of the empty key.
    CHECK(Localization::getString("").empty());
    // translate() falls back to the phrase itself, whereas getString() gives an empty string for
    // an unknown key.
    CHECK(Localization::translate("Ace") + Localization::translate("King") == "aceKing");
    CHECK(Localization::getString("CodeString.Toast.WorkStopped") == "ARBEIT BEENDET");
    // This one comes from OwnWords.h, as the server's text is empty.
    CHECK(Localization::getString("CodeString.Docks.Status.Repairing") == "REPAIRING");
    CHECK(Localization::getString("CodeString.Docks.Status.Ready").empty());
}

TEST_CASE_FIXTURE(Fixture, "sprite packs: they have the frames of all their sheets, and don't wait for a missing one") {
    context.get<PrototypeModel>().addPrototypeData(Value::parse(R"({"AssetPrototypes": {
        "Ship": {"key": "Ship", "spriteSheets": "hull,flame"}, "Lost": {"key": "Lost", "spriteSheets": "gone"}}})"));
    network.files["sprite/hull.png"] = network.files["sprite/flame.png"] = Bitmap(64, 64).png();
    // "Idle^1" means frame 1 of "Idle"; a name without "^", such as "Fire" below, is frame 0.
    network.files["sprite/hull.xml"] = R"(<TextureAtlas>
        <SubTexture name="Idle^0" x="0" y="0" width="10" height="10"/>
        <SubTexture name="Idle^1" x="10" y="0" width="30" height="40" frameX="-3" frameY="-5" frameWidth="40" frameHeight="50"/>
        </TextureAtlas>)";
    network.files["sprite/flame.xml"] = R"(<a><SubTexture name="Fire" x="0" y="0" width="5" height="5"/></a>)";
    auto ship = assets().getSpritePack("Ship");
    auto lost = assets().getSpritePack("Lost");
    // The pack is handed out at once and fills in later, so callers have to cope with missing
    // frames until then.
    CHECK(!ship->ready());
    CHECK(!ship->getFrame("Idle", 0));
    CHECK(!assets().getSpritePack("Nobody"));
    finish();
    CHECK(ship->ready());
    // Ready means that loading has ended, not that it succeeded; failed() tells the difference.
    CHECK(lost->ready());
    // The width is that of the untrimmed frame, 40, and not the 30 pixels stored in the sheet. The
    // offset of -3 places the stored part within it.
    CHECK(ship->getFrame("Idle", 1)->width() == 40);
    CHECK(ship->getFrame("Idle", 1)->trim.x == -3);
    CHECK(!ship->getFrame("Idle", 2));
    CHECK(ship->getFrame("Fire", 0)->region.width == 5);
    CHECK(!ship->getFrame("Idle", -1));
    CHECK(!ship->getFrame("None", 0));

    // When the missing sheet becomes available, a new request gets it, even if somebody still holds the failed pack.
    CHECK(lost->failed());
    CHECK(!ship->failed());
    network.files["sprite/gone.png"] = network.files["sprite/flame.png"];
    network.files["sprite/gone.xml"] = network.files["sprite/flame.xml"];
    assets().removeSpritePack("Lost");
    auto found = assets().getSpritePack("Lost");
    finish();
    CHECK(found->getFrame("Fire", 0));
}

TEST_CASE_FIXTURE(Fixture, "loading: a cancelled file doesn't arrive, even if a worker thread has begun with it") {
    auto& service = context.get<LoadService>();
    auto item = service.lazyLoad("a.png");
    // The data has arrived but hasn't been delivered, as the loop hasn't turned. Cancelling now
    // must discard a result that may already be in the works.
    network.answerNext();
    service.cancel(item);
    auto again = service.lazyLoad("a.png");
    // Gives a worker thread time to finish and the loop the chance to deliver its result. The
    // second request stays unanswered.
    for (int turn = 0; turn < 20; ++turn) {
        Loop::wait(10);
        Loop::turn();
    }
    CHECK(!item->asset.bitmap);
    // Getting the same item back shows that the late result of the cancelled request didn't
    // complete the new one for the same address.
    CHECK(service.lazyLoad("a.png") == again);  // still being loaded
}

TEST_CASE_FIXTURE(Fixture, "loading: five files at once, the most urgent first") {
    auto& service = context.get<LoadService>();
    for (const char* url : {"1", "2", "3", "4", "5", "low", "low2"}) service.lazyLoad(url);
    service.lazyLoad("urgent", LoadPriority::IMMEDIATE);
    // Eight files were asked for: five are under way and three wait. A reset leaves those three in
    // the queue, as the counts below show.
    service.reset();
    CHECK(network.transfers.size() == 5);
    CHECK(service.highPrioritiesInWaiting() == 1);
    // Valid content lets this file complete and free its place, which goes to "urgent" ahead of
    // "low" and "low2" although they were asked for earlier.
    network.files["1"] = "{}";
    network.answerNext();
    runUntil([&] { return network.transfers.size() == 6; });
    CHECK(network.asked().back() == "urgent");
    CHECK(service.highPrioritiesInProgress() == 1);
    CHECK(service.itemsInWaiting() == 2);
}
