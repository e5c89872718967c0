/*
 * Takes a file from its request to its unpacked content. LoadItem::load starts a transfer, whose
 * signals lead to a retry, to ERROR or to onComplete. There a sound is made at once, while other
 * files go to unpack on a worker thread; the result is then moved into asset before COMPLETE is
 * dispatched, so listeners find the content in place. A BatchLoadItem transfers nothing itself and
 * just counts how many of its items have yet to end.
 */
#include "service/loading/LoadItem.h"

#include <algorithm>
#include <map>
#include <utility>

#include "base/Clock.h"
#include "base/Inflate.h"
#include "base/Letters.h"
#include "base/LibraryFile.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "enum/AudioEnum.h"
#include "platform/Bitmap.h"
#include "platform/Network.h"
#include "platform/Sound.h"
#include "platform/Xml.h"
#include "service/ExternalInterfaceAPI.h"
#include "util/TimeLog.h"

namespace {

const Logger theLog("LoadService");
constexpr int MOST_TRIES = 3;
constexpr std::size_t LARGEST_DATA = 256u << 20;

// The result of unpacking a file on a worker thread. Bitmap objects are created on the client's thread.
struct Unpacked {
    Bitmap::Pixels pixels;
    std::size_t hash = 0;  // hash of a picture's file
    std::shared_ptr<const LibraryFile> library;
    std::shared_ptr<const Xml> xml;
    std::string bytes;
    Value json;
    std::string error;
};

// A picture that is still in use isn't unpacked again if its file hasn't changed.
struct Known {
    std::size_t hash = 0;
    std::weak_ptr<Bitmap> bitmap;
};
std::map<std::string, Known> pictures;  // by address

// Gets its input by value and returns all it makes, so the worker shares no data with the item.
// Exceptions end here as text in error. For a picture whose hash equals known, pixels stay empty:
// the sign to use the existing bitmap again.
Unpacked unpack(LoadingTypes type, std::string file, std::size_t known) {
    Unpacked result;
    try {
        switch (type) {
            case LoadingTypes::BITMAP:
                result.hash = std::hash<std::string>()(file);
                if (result.hash != known) result.pixels = Bitmap::decode(file);
                break;
            case LoadingTypes::LIBRARY:
                result.library = std::make_shared<LibraryFile>(std::vector<std::uint8_t>(file.begin(), file.end()));
                break;
            case LoadingTypes::XML:
                result.xml = std::make_shared<Xml>(Xml::parse(file));
                break;
            case LoadingTypes::TEXT:
                result.json = Value::parse(file);
                break;
            case LoadingTypes::DAT:
                result.json = Value::parse(inflateRaw(file, LARGEST_DATA));
                break;
            case LoadingTypes::BATTLEREPLAY:
                result.bytes = inflateZlib(file, LARGEST_DATA);
                break;
            default:
                break;
        }
    } catch (const std::exception& error) {
        result.error = error.what();
    }
    return result;
}

// Replaces the marker in the path of spoken lines and localized pictures by the folder of the player's language.
std::string localized(std::string path) {
    // Changes the first occurrence only. A missing marker or an empty folder leaves the path as it
    // is and returns false, upon which the second marker is tried.
    auto replace = [&](std::string_view marker, const std::string& folder) {
        std::size_t at = path.find(marker);
        if (at == std::string::npos || folder.empty()) return false;
        path.replace(at, marker.size(), folder);
        ExternalInterfaceAPI::logConsole("ParseURL: " + path);
        return true;
    };
    if (!replace("LOCALIZATION_SEGMENT", ExternalInterfaceAPI::getLocalizationFolder()))
        replace("LOCALIZATION_VO_SEGMENT", ExternalInterfaceAPI::getLocalizationVOFolder());
    return path;
}

}  // namespace

// Goes by what follows the last dot, in any case: "Hit.MP3" is a SOUND. No dot or an unlisted
// ending means TEXT, which is then parsed as JSON.
LoadingTypes loadingTypeOf(std::string_view url) {
    std::size_t dot = url.rfind('.');
    std::string ending = lowerCase(std::string(dot == std::string_view::npos ? "" : url.substr(dot + 1)));
    if (ending == "jpg" || ending == "jpeg" || ending == "png" || ending == "gif") return LoadingTypes::BITMAP;
    if (ending == "wav" || ending == "mp3") return LoadingTypes::SOUND;
    if (ending == "library") return LoadingTypes::LIBRARY;
    if (ending == "xml") return LoadingTypes::XML;
    if (ending == "battle") return LoadingTypes::BATTLEREPLAY;
    if (ending == "dat") return LoadingTypes::DAT;
    return LoadingTypes::TEXT;
}

// One trailing '?' is dropped, so "a.xml?" and "a.xml" have the same url and LoadService treats
// them as one file.
ILoadItem::ILoadItem(const std::string& url, LoadingTypes type, LoadPriority priority, bool absoluteURL)
    : url(url.ends_with('?') ? url.substr(0, url.size() - 1) : url),
      type(type),
      absoluteURL(absoluteURL),
      _priority(priority) {}

// Also runs for each retry, so START can come several times, and loadStartTime is that of the
// latest attempt.
void LoadItem::load() {
    loadStartTime = Clock::now();
    TimeLog::startTimeLog(TimeLogEnum::FILE_LOAD, baseURL());
    _transfer = network().load({.url = type == LoadingTypes::SOUND ? localized(fullPath()) : fullPath()});
    _transfer->onProgress.add(on<&LoadItem::onProgress>(this));
    _transfer->onComplete.add(on<&LoadItem::onComplete>(this));
    _transfer->onError.add(on<&LoadItem::onError>(this));
    update.dispatch(START, *this);
}

void LoadItem::cancel() {
    _cancelled = true;  // a worker may still be unpacking the file
    // Once the transfer has ended, _transfer is null and nothing is left to stop, but CANCEL still
    // goes out so that LoadService forgets the item.
    if (auto transfer = std::exchange(_transfer, nullptr)) transfer->cancel();
    update.dispatch(CANCEL, *this);
}

void LoadItem::onProgress() {
    if (totalBytes == 0) totalBytes = toInt(_transfer->total);
    int loaded = toInt(_transfer->loaded);
    // The difference may be negative after a retry: if an attempt broke off at 600 bytes and the
    // next one first reports 100, it is -500, and the sum of all differences is right again at
    // 100.
    totalBytesLoadedLastFrame = loaded - totalBytesLoaded;
    totalBytesLoaded = loaded;
    update.dispatch(PROGRESS, *this);
}

void LoadItem::onError(const std::string& text) {
    // _retries becomes 1 and 2 for the first two failures, which load again; the third makes it 3
    // and is final.
    if (++_retries < MOST_TRIES) return load();
    _transfer = nullptr;
    error = text;
    asset.failed = true;
    update.dispatch(ERROR, *this);
}

void LoadItem::onComplete() {
    std::string file = std::move(std::exchange(_transfer, nullptr)->body);
    if (type == LoadingTypes::SOUND) {
        const bool isMusic = AudioEnum::typeOf(url) == AudioEnum::TYPE_MUSIC;
        asset.sound = isMusic ? musicOf(std::move(file)) : effectOf(std::move(file));
        return update.dispatch(COMPLETE, *this);
    }
    bool json = type == LoadingTypes::TEXT || type == LoadingTypes::DAT;
    if (json) TimeLog::startTimeLog(TimeLogEnum::JSON_PARSE, url);
    const Known before = type == LoadingTypes::BITMAP ? pictures[url] : Known();
    // done holds this pointer too, so the bitmap can't vanish while the worker finds the file
    // unchanged.
    auto known = before.bitmap.lock();
    auto done = [=, this, kept = shared(*this)](Unpacked unpacked) {
        if (_cancelled) return;
        if (json) TimeLog::endTimeLog(TimeLogEnum::JSON_PARSE, url);
        // A file that arrived but can't be unpacked still ends with COMPLETE; listeners must look
        // at asset.failed.
        asset.failed = !unpacked.error.empty();
        if (asset.failed) theLog.error("{0}: {1}", url, unpacked.error);
        if (known && unpacked.hash == before.hash) asset.bitmap = known;
        if (!unpacked.pixels.data.empty()) {
            asset.bitmap = make<Bitmap>(std::move(unpacked.pixels));
            pictures[url] = {unpacked.hash, asset.bitmap};
        }
        asset.library = std::move(unpacked.library);
        asset.xml = std::move(unpacked.xml);
        asset.json = std::move(unpacked.json);
        if (type == LoadingTypes::BATTLEREPLAY)
            asset.bytes = std::make_shared<const std::string>(std::move(unpacked.bytes));
        update.dispatch(COMPLETE, *this);
    };
    // If the old bitmap is gone, its hash isn't passed on, as unpack would otherwise leave out the
    // pixels.
    Loop::work([type = type, hash = known ? before.hash : 0,
                file = std::move(file)]() mutable { return unpack(type, std::move(file), hash); },
               done);
}

BatchLoadItem::BatchLoadItem(const std::vector<std::string>& urls, LoadingTypes type, LoadPriority priority)
    : ILoadItem(
          [&] {
              std::string all;
              for (const std::string& url : urls) all += (all.empty() ? "" : ",") + url;
              return all + "Batch";
          }(),
          type, priority) {}

void BatchLoadItem::add(const std::shared_ptr<ILoadItem>& item) {
    // An item that occurs twice is listed twice but awaited once: for the files a, b, a, _items
    // has 3 entries and _awaited is 2.
    if (std::ranges::find(_items, item) == _items.end()) ++_awaited;
    _items.push_back(item);
    // Lowest priority: the queue handles the item's completion first, so the batch's own completion comes last.
    item->update.add(on<&BatchLoadItem::onUpdate>(this), -1);
}

// COMPLETE, ERROR and CANCEL all count as an end. The batch itself reports COMPLETE even if items
// failed, so listeners must check the asset of each one.
void BatchLoadItem::onUpdate(Notice notice) {
    if (notice == START || notice == PROGRESS) return;
    if (--_awaited == 0) update.dispatch(COMPLETE, *this);
}
