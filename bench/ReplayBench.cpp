/*
 * Writes a synthetic battle recording in memory and measures how long it takes to play it back.
 * Recorder encodes a baseline and the updates, compresses them as one continuous stream and keeps
 * them twice: framed in `recording` for EightTrack, and as bare chunks for the comparison loop.
 * EightTrack hands the decoded responses to Viewer, which applies them to its BattleData. Viewer
 * also notes the heap in use at two points, which shows whether memory grows during playback.
 */
#include <malloc.h>
#include <zlib.h>

#include <array>
#include <cmath>
#include <unordered_map>

#include "bench/Bench.h"
#include "enum/server/EncodingEnum.h"
#include "service/server/EightTrack.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/data/BattleData.h"

namespace {

constexpr int UPDATES = 10'000;
constexpr int SHIPS = 200;
using Bytes = std::vector<std::uint8_t>;

// Writes a recording as the battle server does: ships that move, turn and are hit.
class Recorder {
public:
    Recorder() {
        // Negative window bits select raw deflate, without zlib's header and checksum. The same
        // stream serves all messages.
        deflateInit2(&_packer, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
        BattleData battle;
        for (int i = 0; i < SHIPS; ++i) {
            auto ship = make<BattleEntityData>();
            ship->id = "entity." + std::to_string(1'000'000 + i);
            ship->weapons.records = {make<WeaponData>(), make<WeaponData>()};
            ships.push_back(ship->id);
            battle.entities.add(ship);
        }
        // Set before the first message and larger than the number of ships, whose ids recur in
        // every update.
        _texts.capacity = 1000;
        write(ResponseEnum::BATTLE_BASELINE, [&](Fields& f) {
            f.cacheBaseline();
            operations(f, {ReplicableOpEnum::Copy});
            battle.fields(f);
        });
        for (int tick = 1; tick <= UPDATES; ++tick)
            write(ResponseEnum::BATTLE_UPDATE, [&](Fields& f) { update(f, tick); });
        deflateEnd(&_packer);
    }
    std::string recording;
    std::vector<Bytes> chunks;  // the compressed messages of the recording
    std::vector<std::string> ships;

private:
    static void operations(Fields& f, std::initializer_list<int> operations) {
        for (int operation : operations) f.i8(operation);
    }

    // Writes nested changes: the entity list, then for each ship its id and the fields that
    // change, each field after its operation code. A -1 ends each ship, and another one the list.
    void update(Fields& f, int tick) {
        operations(f, {BattleData::ENTITIES});
        for (int i = 0; i < SHIPS; ++i) {
            operations(f, {ReplicableOpEnum::Modifychild});
            f.str(ships[std::size_t(i)]);
            // Each ship has an orbit of its own, so that no two positions are alike.
            double turn = tick * (0.01 + i * 0.00013) + i;
            double x = 2000 + (300 + i * 3.7) * std::cos(turn);
            double y = 2000 + (300 + i * 3.7) * std::sin(turn);
            double angle = std::fmod(turn * 57.3, 360);
            operations(f, {BattleEntityData::LOCATION});
            f.f32(x);
            f.f32(y);
            operations(f, {BattleEntityData::ROTATION});
            f.f32(angle);
            // A tenth of the ships is hit in each tick: 20 of 200.
            if ((tick + i) % 10 == 0) {
                // Evaluated from left to right with whole numbers: at tick 5000, 500 * 3 = 1500
                // leaves a health of 8500. The last tick gives 7000, so the health stays positive.
                int health = 10'000 - tick / 10 * 3 % 9000;
                operations(f, {BattleEntityData::CURRENT_HEALTH});
                f.i32(health);
            }
            operations(f, {-1});
        }
        operations(f, {-1});
    }

    template <class Write>
    void write(int header, Write state) {
        // Encodes in two stages: `state` writes the changes into the response's own input, then
        // the response as a whole goes into `payload`, which is compressed.
        BattleDataResponse response;
        response.header = header;
        // The baseline takes tick 1, so update n carries tick n + 1.
        response.tick = ++_tick;
        response.timeStep = 100;
        response.input.setStringInputCache(&_texts);
        Fields out = Fields::writing(response.input);
        state(out);
        operations(out, {ReplicableOpEnum::EndDeltas});
        out.unused(Fields::I32);
        BinaryInputStream payload;
        Fields whole = Fields::writing(payload);
        response.fields(whole);

        // deflate() is called just once per message, so the output needs room for everything, even
        // if the data hardly shrinks.
        Bytes packed(payload.bytes.size() + 1000);
        _packer.next_in = payload.bytes.data();
        _packer.avail_in = unsigned(payload.bytes.size());
        _packer.next_out = packed.data();
        _packer.avail_out = unsigned(packed.size());
        // Ends the output on a whole byte but keeps the history, so later messages can refer to
        // earlier ones. The chunks can therefore only be inflated in order, from the first.
        deflate(&_packer, Z_SYNC_FLUSH);
        // A sync flush ends with the bytes 00 00 FF FF. They are the same each time and are left
        // out of the message.
        Bytes chunk(packed.data(), _packer.next_out - 4);
        BinaryInputStream head;
        // The length includes the header: four bytes for itself and the four below. A chunk of 100
        // bytes gives 108.
        head.write(std::uint32_t(chunk.size() + 8));
        for (int byte : {ProtocolEnum::BATTLE_CLIENT, 1, header, EncodingEnum::BINARYZLIBCOMPRESSED})
            head.write(std::int8_t(byte));
        recording.append(head.bytes.begin(), head.bytes.end());
        recording.append(chunk.begin(), chunk.end());
        chunks.push_back(std::move(chunk));
    }

    // Zeroed, because deflateInit2() reads the allocator fields; null there selects zlib's own
    // allocator.
    z_stream _packer{};
    StringInputCache _texts;
    int _tick = 0;
};

struct Viewer : Object {
    BattleData battle;
    int updates = 0;
    std::size_t early = 0;  // bytes in use after the first thousand updates
    std::size_t late = 0;
    void onResponse(const std::shared_ptr<IResponse>& response) {
        battle.decodeResponse(static_cast<BattleDataResponse&>(*response));
        // `updates` is never reset, so both readings come from the first playback, and later ones
        // leave them alone.
        if (++updates == 1000) early = mallinfo2().uordblks;
        if (updates == UPDATES) late = mallinfo2().uordblks;
    }
};

const Bench replay("recorded battle", [](Bench& bench) {
    Recorder recorder;
    // Only the recording is moved out; the comparison loop still uses the recorder's chunks and
    // ids. Each track gets the same shared string.
    auto recording = std::make_shared<const std::string>(std::move(recorder.recording));
    auto viewer = make<Viewer>();
    auto play = [&] {
        auto track = make<EightTrack>();
        track->onResponse.add(on<&Viewer::onResponse>(viewer.get()));
        track->init(recording);
        track->onReceive();
        track->destroy();
    };
    // For comparison: inflates the messages, finds each ship by its id and copies a few bytes for it.
    auto follow = [&] {
        std::unordered_map<std::string, std::array<std::uint8_t, 16>> kept;
        // One stream for all chunks, since each depends on those before it.
        InflateStream stream;
        Bytes bytes;
        for (const Bytes& chunk : recorder.chunks) {
            bytes.clear();
            stream.add(chunk, bytes, 32 << 20);
            for (const std::string& ship : recorder.ships) std::copy_n(bytes.begin(), 16, kept[ship].begin());
        }
    };
    // Must run before the next line, as it fills `early` and `late`. The measured playbacks come
    // later and don't affect the growth.
    play();
    // Converted before the subtraction: the sizes are unsigned and would wrap if memory had
    // shrunk.
    double growth = double(viewer->late) - double(viewer->early);
    auto times = Bench::medians(5, {play, follow});
    bench.ratio("10,000 updates of 200 ships", times[0], times[1], 2);
    bench.limit("memory added after the first thousand", growth / 1024, 1, "KiB");
});

}  // namespace
