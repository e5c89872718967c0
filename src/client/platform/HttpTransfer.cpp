/*
 * Downloads and posts over HTTP on one background thread, while callers stay on the client's
 * thread. A transfer and the network thread share a Job. The transfer queues orders to start or
 * cancel it, and the thread carries them out between rounds of curl's work. Status, progress and
 * the end travel back through tellOwner(), which hands them to the Job's owner. The owner is set
 * before the start and cleared at the end or on cancelling, so a Job may finish after its transfer
 * is gone.
 */
#include "platform/HttpTransfer.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "base/PerClient.h"
#include "base/TellOwner.h"

namespace {

constexpr std::size_t LARGEST_BODY = 512u << 20;
constexpr long LONGEST_CONNECT = 20;  // seconds
constexpr long LONGEST_SILENCE = 60;
constexpr int MOST_REDIRECTIONS = 5;

// Hosts that the environment excepts from its proxy ("*": all), and this machine: a proxy can't reach the practice
// server.
std::string hostsWithoutProxy() {
    // The lower-case name wins; the other is read only if that one isn't set at all.
    const char* given = std::getenv("no_proxy");
    if (!given) given = std::getenv("NO_PROXY");
    const std::string hosts = given ? given : "";
    // The star is passed on alone, because curl takes it as a wildcard only if nothing else is in
    // the list.
    return hosts == "*" ? hosts : "localhost,127.0.0.0/8,::1," + hosts;
}

class HttpTransfer;

// A request on the network thread. It may outlive its HttpTransfer.
struct Job : std::enable_shared_from_this<Job> {
    // Copies the language now, so that begin() needn't ask network() from the other thread.
    explicit Job(HttpRequest request) : request(std::move(request)), language(network().language) {}
    // Curl doesn't copy the header list, so it must last until drop() has closed the handle.
    // Whoever calls drop() still holds the job.
    ~Job() { curl_slist_free_all(headers); }

    HttpTransfer* owner = nullptr;  // only for the client's thread; null once the transfer has ended

    void begin();
    void end(CURLcode result);

    const HttpRequest request;
    const std::string language;
    // Opened by begin() and closed by Service::drop(), both for the network thread; the destructor
    // doesn't close it.
    CURL* handle = nullptr;

private:
    static std::size_t receive(char* data, std::size_t size, std::size_t count, void* job);
    void reportStatus();
    void reportProgress();
    void tellProgress(HttpTransfer& owner);

    curl_slist* headers = nullptr;
    std::string content;  // body of the request
    std::string body;     // body of the answer so far
    int status = 0;
    bool reporting = false;  // a progress report is under way; `lock` guards this, loaded and total
    double loaded = 0;
    double total = 0;
    std::mutex lock;
    // Lets end() tell this case from other failed writes, for which curl has just one error.
    bool tooLarge = false;
};

class Service {
public:
    static Service& get() {
        static Service service;
        return service;
    }
    // The flag is set by an order, so only the thread touches it while running, and orders queued
    // earlier are still carried out. Joining comes first because curl's handles must not be used
    // by two threads at once. Jobs still open are dropped without a call of end().
    ~Service() {
        post([this] { _ending = true; });
        _thread.join();
        for (auto& job : _jobs) drop(*job);
        curl_multi_cleanup(_multi);
    }

    void start(std::shared_ptr<Job> job) {
        post([this, job = std::move(job)] {
            job->begin();
            curl_multi_add_handle(_multi, job->handle);
            _jobs.push_back(job);
        });
    }
    void cancel(std::shared_ptr<Job> job) {
        post([this, job = std::move(job)] {
            // Nothing is erased if the job has already ended: run() has then closed its handle,
            // and closing it twice would be an error.
            if (std::erase(_jobs, job)) drop(*job);
        });
    }

private:
    void post(std::function<void()> order) {
        {
            std::lock_guard guard(_lock);
            _orders.push_back(std::move(order));
        }
        // Ends the poll in run() early. If the thread isn't polling yet, curl remembers this and
        // the next poll returns at once, so no order waits for the timeout.
        curl_multi_wakeup(_multi);
    }
    void drop(Job& job) {
        curl_multi_remove_handle(_multi, job.handle);
        curl_easy_cleanup(job.handle);
    }
    void run() {
        constexpr int LONGEST_WAIT = 60'000;
        while (!_ending) {
            std::vector<std::function<void()>> orders;
            {
                std::lock_guard guard(_lock);
                // Takes the whole queue, so that the orders run without the lock and post() never
                // waits for them.
                orders.swap(_orders);
            }
            for (auto& order : orders) order();
            int running = 0;
            curl_multi_perform(_multi, &running);
            int left = 0;
            while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                CURLcode result = message->data.result;  // read before the handle is removed, which frees the message
                auto job = std::ranges::find(_jobs, message->easy_handle, &Job::handle);
                // This copy keeps the job alive once it has left the list. end() must come before
                // drop(), since it still asks the handle for the status.
                auto done = *job;
                _jobs.erase(job);
                done->end(result);
                drop(*done);
            }
            if (!_ending) curl_multi_poll(_multi, nullptr, 0, LONGEST_WAIT, nullptr);
        }
    }

    // Must come before any other use of curl, and before the thread starts.
    bool _ready = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    CURLM* _multi = curl_multi_init();
    std::mutex _lock;
    std::vector<std::function<void()>> _orders;
    std::vector<std::shared_ptr<Job>> _jobs;  // only for _thread
    bool _ending = false;                     // only for _thread
    // Must stay the last member: the thread starts here and uses those above at once.
    std::thread _thread{[this] { run(); }};
};

class HttpTransfer : public Transfer {
public:
    explicit HttpTransfer(HttpRequest request) : _job(std::make_shared<Job>(std::move(request))) {
        _job->owner = this;
        Service::get().start(_job);
    }
    ~HttpTransfer() override { cancel(); }

    void cancel() override {
        // Without an owner the transfer has ended or been cancelled. The destructor relies on
        // this, as it always calls cancel().
        if (!_job->owner) return;
        _job->owner = nullptr;
        Service::get().cancel(_job);
        // Comes last, since it may release the last reference and destroy this object.
        forget();
    }

    void onEnd(std::string content, const std::string& error) {
        // From here on cancel() does nothing, so listeners may call it. The body is set even for
        // an error, so the text of a 404 page can be read.
        _job->owner = nullptr;
        body = std::move(content);
        forget();
        error.empty() ? onComplete.dispatch() : onError.dispatch(error);
    }

    // All transfers under way. This list keeps them alive if nobody else does.
    static std::vector<std::shared_ptr<HttpTransfer>>& all() {
        static PerClient<std::vector<std::shared_ptr<HttpTransfer>>> transfers;
        return *transfers;
    }

private:
    void forget() {
        std::erase_if(all(), [this](auto& transfer) { return transfer.get() == this; });
    }

    std::shared_ptr<Job> _job;
};

void Job::begin() {
    handle = curl_easy_init();
    std::string url = escapedAddress(request.url);
    std::string fields = formOf(request.fields);
    // With the fields a=1 and b=2, "/list" becomes "/list?a=1&b=2", and "/list?x=3" becomes
    // "/list?x=3&a=1&b=2".
    if (!request.post && !fields.empty()) url += (url.find('?') == std::string::npos ? "?" : "&") + fields;
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, long(MOST_REDIRECTIONS));
    curl_easy_setopt(handle, CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // a cancelled request doesn't wait for its pending name lookup
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(handle, CURLOPT_USERAGENT, "Castovar");
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, LONGEST_CONNECT);
    // Gives up after 60 seconds below one byte per second. The whole transfer has no time limit,
    // so a slow but steady download goes on.
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, LONGEST_SILENCE);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    if (!language.empty()) headers = curl_slist_append(headers, ("Accept-Language: " + language).c_str());
    if (request.post) headers = curl_slist_append(headers, "Expect:");  // no round trip before the body
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
    if (!request.post) return;
    content = fields.empty() ? request.body : fields;
    curl_easy_setopt(handle, CURLOPT_POST, 1L);
    // Curl keeps only the pointer, unlike with its other texts, so `content` is a member and must
    // not change during the transfer. The explicit size lets the body contain zero bytes.
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, content.c_str());
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(content.size()));
}

std::size_t Job::receive(char* data, std::size_t size, std::size_t count, void* pointer) {
    Job& job = *static_cast<Job*>(pointer);
    std::size_t length = size * count;
    if (job.body.size() + length > LARGEST_BODY) {
        job.tooLarge = true;
        // Returning less than was offered makes curl abort the transfer.
        return 0;
    }
    job.reportStatus();
    job.body.append(data, length);
    job.reportProgress();
    return length;
}

void Job::reportStatus() {
    long code = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
    // Both begin at 0, so nothing is sent before an answer has a status, and each change is sent
    // once.
    if (code == status) return;
    status = int(code);
    tellOwner(shared_from_this(), [code](HttpTransfer& owner) {
        owner.status = int(code);
        owner.onStatus.dispatch();
    });
}

// Sends one report for all data that arrives between two turns of the client.
void Job::reportProgress() {
    curl_off_t length = 0;
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    std::lock_guard guard(lock);
    loaded = double(body.size());
    // Curl gives -1 for an unknown length, which becomes 0.
    total = std::max(0.0, double(length));
    // The waiting report will read the newest numbers. If 1000, 2000 and 500 bytes arrive before
    // the client's turn, it gets one report with 3500.
    if (std::exchange(reporting, true)) return;
    tellOwner(shared_from_this(), [this](HttpTransfer& owner) { tellProgress(owner); });
}

// Runs on the client's thread.
void Job::tellProgress(HttpTransfer& owner) {
    {
        std::lock_guard guard(lock);
        reporting = false;
        owner.loaded = loaded;
        owner.total = total;
    }
    // Outside the lock, so that slow listeners don't hold up the network thread.
    owner.onProgress.dispatch();
}

void Job::end(CURLcode result) {
    constexpr int FIRST_ERROR = 400;
    // An answer without a body never reaches receive(), so its status is reported here.
    reportStatus();
    std::string error;
    if (tooLarge)
        error = "The answer is too large";
    else if (result != CURLE_OK)
        error = curl_easy_strerror(result);
    else if (status >= FIRST_ERROR)
        error = "HTTP status " + std::to_string(status);
    tellOwner(shared_from_this(),
              [body = std::move(body), error](HttpTransfer& owner) mutable { owner.onEnd(std::move(body), error); });
}

}  // namespace

std::shared_ptr<Transfer> startHttpTransfer(HttpRequest request) {
    auto transfer = make<HttpTransfer>(std::move(request));
    HttpTransfer::all().push_back(transfer);
    return transfer;
}

std::string formOf(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string out;
    for (auto& [name, value] : fields) {
        if (!out.empty()) out += '&';
        for (const std::string* text : {&name, &value}) {
            char* escaped = curl_easy_escape(nullptr, text->data(), int(text->size()));
            out += escaped;
            curl_free(escaped);
            // Compares addresses, not texts: a field whose name equals its value still gets just
            // one equals sign.
            if (text == &name) out += '=';
        }
    }
    return out;
}

std::string escapedAddress(const std::string& address) {
    constexpr const char* DIGITS = "0123456789ABCDEF";
    std::string out;
    for (char c : address) {
        // Plain char may be signed; the shift below needs 0 to 255 to find its digit. A blank,
        // 0x20, gives "%20". Percent signs stay, so parts that are already escaped aren't escaped
        // twice.
        auto byte = static_cast<unsigned char>(c);
        if (c == '\\') {
            out += '/';
        } else if (byte <= ' ' || byte >= 0x7F) {
            out += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
        } else {
            out += c;
        }
    }
    return out;
}
