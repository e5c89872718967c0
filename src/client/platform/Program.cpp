/*
 * Takes the client from the command line to its exit code. run() reads the options, sends the log
 * to the error output and starts a thread for signals; play() then opens the window and turns the
 * loop. Quitting and restarting only set flags, which the loop tests between its steps. The window
 * and the page outlive a restart, while each client gets a Context of its own. An exception in
 * play() ends in run(), which prints it.
 */
#include "platform/Program.h"

#include <malloc.h>
#include <semaphore.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <thread>

#include "base/Clock.h"
#include "base/Context.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/PerClient.h"
#include "platform/Bitmap.h"
#include "platform/DesktopPage.h"
#include "platform/Fonts.h"
#include "platform/Network.h"
#include "platform/Options.h"
#include "platform/Stage.h"

namespace {

const Logger theLog("Program");
constexpr double LONGEST_SLEEP = millis(1s);
constexpr int FAILURE = 2;
constexpr int NO_DISPLAY = 3671;

// Both are plain variables, so they must be set on the loop's thread; the signal thread therefore
// goes through Loop::post(). play() clears the first for each client, run() clears the second
// once.
bool restarting = false;
bool ending = false;

sem_t signalled;

// Ends the program on SIGTERM or SIGINT, between two turns of the loop.
class Signals {
public:
    Signals() {
        sem_init(&signalled, 0, 0);
        // A signal handler may call only a few functions, and sem_post() is one of them. The rest
        // is left to the thread below, which ends after the first signal.
        for (int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { sem_post(&signalled); });
        _thread = std::thread([this] {
            while (sem_wait(&signalled) != 0) {  // interrupted: waits again
            }
            if (!_over) Loop::post(Program::quit);
        });
    }
    ~Signals() {
        // The order matters: without the handlers, no signal can post to the semaphore once it is
        // destroyed, and _over is set before the wake-up, so that the thread ends without posting
        // quit().
        for (int signal : {SIGTERM, SIGINT}) std::signal(signal, SIG_DFL);
        _over = true;
        sem_post(&signalled);
        _thread.join();
        sem_destroy(&signalled);
    }

private:
    std::atomic<bool> _over = false;
    std::thread _thread;
};

void saveShot(const std::string& path) {
    std::ofstream file(path, std::ios::binary);
    file << stage().picture()->png();
    // Closing writes what is still buffered, so the test below also notices a full disk.
    file.close();
    if (file)
        theLog.info("The picture lies in {}", path);
    else
        theLog.error("The picture can't be written to {}", path);
}

void play(const Options& options, const std::string& title, const std::function<void(Context&)>& start) {
    DesktopPage page(options.page);
    if (!options.page.empty()) network().folder = std::filesystem::path(options.page).parent_path();
    Fonts::addFolder(std::filesystem::path(network().folder) / "fonts");
    // Check this first: if there is no display, other libraries would print messages of their own.
    if (!options.offscreen && !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        throw Error(NO_DISPLAY, "There is no display. --offscreen plays without one.");
    Window window({.title = title,
                   .width = options.width,
                   .height = options.height,
                   .fits = options.fits,
                   .density = options.density,
                   .offscreen = options.offscreen,
                   .gpu = options.gpu});
    const double begin = Clock::exact();
    const double end = options.run > 0 ? begin + options.run * 1000 : INFINITY;
    // Clock times are in milliseconds, the options in seconds. With run = 10 and after = 12 the
    // picture is due after 10 seconds, so that it is still taken before the end.
    double shot = options.shot.empty() ? INFINITY : std::min(begin + options.after * 1000, end);

    do {
        restarting = false;
        Context context;
        start(context);
        while (!ending && !restarting) {
            if (!window.handleInput()) Program::quit();
            Clock::follow();
            Loop::turn();
            window.frame();
            double now = Clock::exact();
            if (now >= shot) {
                // Infinity means done: one picture is taken in the whole run, even if the client
                // restarts.
                shot = INFINITY;
                saveShot(options.shot);
            }
            if (now >= end) Program::quit();
            if (!ending && !restarting)
                window.wait(window.idle(Loop::idle(std::min({LONGEST_SLEEP, shot - now, end - now}))));
        }
        // The context still exists here. It is destroyed at the end of this pass, before the next
        // client starts.
        Program::onEnd().dispatch();
        if (restarting) theLog.info("The client starts again");
    } while (!ending);
}

}  // namespace

void Program::restart() {
    restarting = true;
}

void Program::quit() {
    ending = true;
}

Signal<>& Program::onEnd() {
    static PerClient<Signal<>> end;
    return *end;
}

int Program::run(int count, char** words, const std::string& title, std::function<void(Context&)> start) {
    ending = false;
    // Memory blocks above this limit go back to the system when they are freed. Without a fixed limit, the allocator
    // would raise it with each freed block, and keep the memory of sprite sheets that are no longer in use.
    constexpr int LIMIT = 1 << 20;  // bytes
    mallopt(M_MMAP_THRESHOLD, LIMIT);
    try {
        Options options = Options::read(count, words);
        if (options.help) {
            std::cout << Options::USAGE;
            return 0;
        }
        LogTarget output([](const LogLine& line) {
            if (line.level == LogLevel::DEBUG) return;
            std::cerr << levelName(line.level) << " " << line.logger << ": " << line.text << "\n";
        });
        Signals signals;
        play(options, title, start);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << title << ": " << error.what() << "\n";
        return FAILURE;
    }
}
