#pragma once
#include <string>
#include <vector>

#include "base/Signal.h"
#include "base/Value.h"

class Bitmap;
class LibraryFile;
class Sound;
class Transfer;
struct Xml;

// Lower numbers load first. The loading screen waits for IMMEDIATE and HIGH.
enum class LoadPriority : int {
    IMMEDIATE = 0,
    HIGH = 1,
    MEDIUM = 2,
    LOW = 3,
    LOWEST = 4,
};

enum class LoadingTypes : int {
    BITMAP = 0,
    SOUND = 1,
    LIBRARY = 2,
    TEXT = 3,  // JSON
    XML = 4,
    SPRITE_SHEET = 5,  // a batch of pictures, each followed by its atlas
    MESH = 6,          // the game has no files of the two mesh types
    SPRITE_SHEET_MESH = 7,
    BATTLEREPLAY = 8,
    DAT = 9,  // compressed JSON
};
LoadingTypes loadingTypeOf(std::string_view url);

// The unpacked content of a file. Only the field for its type is set.
struct LoadedFile {
    std::shared_ptr<Bitmap> bitmap;
    std::shared_ptr<Sound> sound;
    std::shared_ptr<const LibraryFile> library;
    std::shared_ptr<const Xml> xml;
    std::shared_ptr<const std::string> bytes;
    Value json;
    bool failed = false;  // couldn't be loaded or unpacked
};

// A file that is being loaded, or a batch of files.
class ILoadItem : public Object {
public:
    enum Notice { START, PROGRESS, COMPLETE, CANCEL, ERROR };

    ILoadItem(const std::string& url, LoadingTypes type, LoadPriority priority, bool absoluteURL = false);
    virtual void load() = 0;
    virtual void cancel() = 0;

    const std::string url;  // as requested, before the asset path is added; identifies the item
    const LoadingTypes type;
    const bool absoluteURL;
    LoadPriority priority() const { return _priority; }
    std::string baseURL() const { return url.substr(0, url.find('?')); }
    std::string fullPath() const { return prefix + url; }

    std::string prefix;
    LoadedFile asset;
    std::string error;  // why it failed, for ERROR
    std::int64_t loadStartTime = 0;
    int totalBytes = 0;
    int totalBytesLoaded = 0;
    int totalBytesLoadedLastFrame = 0;
    bool tracked = false;  // its size is included in the queue's totals

    Signal<Notice, ILoadItem&> update;

private:
    const LoadPriority _priority;
};

// A single file. It is requested up to three times, and unpacked by a worker thread.
class LoadItem : public ILoadItem {
public:
    using ILoadItem::ILoadItem;
    void load() override;
    void cancel() override;

private:
    void onProgress();
    void onComplete();
    void onError(const std::string& text);

    std::shared_ptr<Transfer> _transfer;
    int _retries = 0;
    bool _cancelled = false;
};

// Completes when all of its files have ended, also those that failed. The same file may occur twice.
class BatchLoadItem : public ILoadItem {
public:
    BatchLoadItem(const std::vector<std::string>& urls, LoadingTypes type, LoadPriority priority);
    void add(const std::shared_ptr<ILoadItem>& item);
    void load() override {}
    void cancel() override {}
    const std::vector<std::shared_ptr<ILoadItem>>& items() const { return _items; }

private:
    void onUpdate(Notice notice);

    std::vector<std::shared_ptr<ILoadItem>> _items;
    int _awaited = 0;
};
