#include <exception>

#include "service/server/EightTrack.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/data/BattleData.h"

// Acts as a hostile server: the client has to read or refuse every message, without crashing. Each input is the
// recording of a battle.
//     cmake --preset fuzz && cmake --build --preset fuzz --target castovar-fuzz
//     build/fuzz/castovar-fuzz -max_len=8192 FOLDER fuzz/corpus    keeps new inputs in FOLDER
// The corpus has an input for each message, and others that reach further code. HostileServerTest reads the corpus,
// too.

namespace {

struct Viewer : Object {
    BattleData battle;
    void onResponse(const std::shared_ptr<IResponse>& response) {
        if (auto* data = dynamic_cast<BattleDataResponse*>(response.get())) battle.decodeResponse(*data);
    }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    auto viewer = make<Viewer>();
    auto track = make<EightTrack>();
    track->onResponse.add(on<&Viewer::onResponse>(viewer.get()));
    track->init(std::make_shared<const std::string>(data, data + size));
    try {
        track->onReceive();
    } catch (const std::exception&) {  // refused
    }
    return 0;
}
